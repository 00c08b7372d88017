// The event that the hero visits, and the draws that fill the offers of events.
#include <algorithm>

#include "game/combat/skills/passives.h"
#include "game/combat/skills/skill_window.h"
#include "game/combat/unit/chance.h"
#include "game/core/events.h"
#include "game/data/tables/all_config_controller.h"
#include "game/data/text_forms.h"
#include "game/level/cards/draws.h"
#include "game/level/level_parts.h"
#include "game/level/level_view.h"
#include "game/level/runs/map_spawner.h"
#include "game/level/runs/migong_event.h"
#include "game/level/runs/migong_manager.h"
#include "game/level/runs/temp_data_save.h"
#include "game/level/units/spawn_player.h"
#include "game/player/followers.h"

namespace ember {
namespace {

using enum MiGongEventType;

// Keeps track of the event the hero is at and picks what events offer him: skills, troops and
// opponents for a duel. Visit comes first, as it records the event and its place, on which the
// duels and the removal of the event rely. The draws read and change lists held by the run, so
// what was offered or learned earlier shapes later offers. A skill draw that finds nothing gives
// 0, while a troop draw falls back on repeats.
constexpr int kCamps = 6;
constexpr int kTiersPerOffer = 3, kHighestTier = 9, kLastBranch = 2;
constexpr int kQualityNeverForBonds = 5;
constexpr int kSkillWithoutUpgrade = 201;
constexpr int kLeavesMachinesCold[] = {195, 200};

bool OffersSkills(MiGongEventType kind) {
  return kind == BoxSkill || kind == SkillShop || kind == BianHuaShop || kind == MoreSkillShop;
}

int BondChance(size_t skillsLearned) {
  // The more skills are learned, the likelier a bond skill: 4 give 35, 5 give 45 and 9 give 55. In
  // the tower each is 15 lower, so 4 give 20.
  const int chance = skillsLearned <= 4 ? 35 : skillsLearned <= 8 ? 45 : 55;
  return IsTower() ? chance - 15 : chance;
}

// Some passive skills are read by the rules of the card battle only. Two do nothing to machines, who are nearly all
// that comes to the field, and their texts don't say so.
bool WorksOnAMap(int skillId) {
  // An id without a row for level 1 counts as not working, which lets later code read that row
  // without a test.
  const Rec<Skills> skill = Tables().GetSkillsLvid(skillId, 1);
  return skill && (skill->UseKind != Skills::kPassive || HasPassiveEffect(*skill)) &&
         std::ranges::count(kLeavesMachinesCold, skillId) == 0;
}

bool IsOutOfOffer(int skillId) {
  return ThisRun().HeroOwnSkillDic.contains(skillId) || ThisRun().LearnSkillDic.contains(skillId) ||
         std::ranges::count(ThisRun().occurSkillList, skillId) > 0 || !WorksOnAMap(skillId);
}

// Those out of offer leave the pool for good.
int DrawUnknownSkill(std::vector<int>& pool) {
  std::erase_if(pool, IsOutOfOffer);
  return pool.empty() ? 0 : AnyOf(pool);
}

int DrawBondSkill() {
  const Ref<SkillWindowC> book = Battle().playerSkillWindow;
  if (!Chance(BondChance(ThisRun().LearnSkillDic.size())) || !book) return 0;
  // The loop ends only when a skill fits or the book answers 0. IsOutOfOffer has to be asked
  // first, because it also makes sure that the row whose quality is read exists.
  while (const int id = book->GetNotHaveFetterSkillId()) {
    if (!IsOutOfOffer(id) && Tables().GetSkillsLvid(id, 1)->Quality != kQualityNeverForBonds) return id;
  }
  return 0;
}

// A troop of any camp and of three tiers that has not been offered yet; when all have been, any of them.
int OfferTroop(int lowestTier, int branch, std::vector<int>& offered) {
  std::vector<int> all, unused;
  for (int camp = 1; camp <= kCamps; ++camp) {
    for (int tier = lowestTier; tier < lowestTier + kTiersPerOffer; ++tier) {
      // The id is built from camp, branch and tier: camp 3, branch 1, tier 5 is 3105. Tiers above
      // the highest are brought down to it, so from tier 8 the candidates are 8, 9 and 9, and tier
      // 9 is twice as likely.
      all.push_back(camp * 1000 + branch * 100 + std::min(tier, kHighestTier));
      if (std::ranges::count(offered, all.back()) == 0) unused.push_back(all.back());
    }
  }
  // The pick is noted in the caller's list at once, whether or not the player takes it.
  return offered.emplace_back(AnyOf(unused.empty() ? all : unused));
}

}  // namespace

// The id must belong to an event still in the dictionary. The place is copied, so a duel can be
// set there without going back to the event's object.
MiGongEventType MiGongManager::Visit(int onlyId) {
  tempCurEvent = mapSpawner->allMigongEventDict.at(onlyId);
  visitedPlace_ = tempCurEvent->EventObj()->Position();
  if (OffersSkills(tempCurEvent->Kind())) lastSkillShop = tempCurEvent;
  return tempCurEvent->Kind();
}

// The event becomes the current one even when no message is sent.
void MiGongManager::ShowEndEvent(int onlyId, bool sendMsg) {
  const MiGongEventType kind = Visit(onlyId);
  if (sendMsg) SendEvent(UINotifEnum::OPEN_GAME_FIGHT_EVENT, kind);
}

void MiGongManager::QuickEndEvent(int onlyId) { SendEvent(UINotifEnum::QUICK_GAME_FIGHT_EVENT, Visit(onlyId)); }

void MiGongManager::DestroyTempEventObj() {
  if (!tempCurEvent) return;
  // Taken out before the view asks for the event list, so that the event just left isn't shown
  // again. The object itself goes last, after the listeners have been told.
  mapSpawner->allMigongEventDict.erase(tempCurEvent->onlyId);
  SendEvent(UINotifEnum::LEAVE_GAME_FIGHT_EVENT);
  if (mapSpawner->isClean) View().ShowEventList(mapSpawner->GetEventList());
  Destroy(tempCurEvent->EventObj());
}

void MiGongManager::SpawnBuyTroops(int troopsId, int troopsNum, const std::vector<int>& hps) {
  // Noted here too, so a troop that came by another way than OfferTroop is also kept out of later
  // offers.
  ThisRun().occurBuyTroops.push_back(troopsId);
  spawnPlayerC->SpawnBuyTroops(troopsId, troopsNum, hps);
  GetNewestAllys(true);
}

void MiGongManager::SpawnSpecialPk(int troopsId, int troopsNum) {
  // SpawnSingleMonster wants an object to stand at, so one is made for the moment. It can go right
  // afterwards, since the units take just its position and rotation.
  const Ref<Object> point = Object::Make("Duel");
  point->SetPosition(visitedPlace_);
  // The first flag marks them as special, which doubles the level's difficulty for them. They
  // aren't set to be aggressive.
  mapSpawner->SpawnSingleMonster(*point, std::to_string(troopsId), troopsNum, curLevelDiffcult, true, false, false);
  Destroy(point);
  GetNewestEnemys(true);
}

void MiGongManager::SpawnMirrorPk() {
  spawnPlayerC->SummonPkHuanXiang(visitedPlace_);
  GetNewestEnemys(true);
}

SkillRows MiGongManager::CanSkillUpDic() {
  // Works on a copy, so the hero keeps the skill that is struck out here.
  SkillRows own = ThisRun().HeroOwnSkillDic;
  own.erase(kSkillWithoutUpgrade);
  return Joined(std::move(own), ThisRun().LearnSkillDic);
}

// Looks in the first-skill list, then tries for a bond skill, then the general pool. If all three
// fail, the pool is refilled and the whole draw runs once more, with a new roll for the bond. It
// may still give 0.
int MiGongManager::GetNewSkill() {
  const auto draw = [] {
    if (const int id = DrawUnknownSkill(ThisRun().firstSkillList)) return id;
    if (const int id = DrawBondSkill()) return id;
    return DrawUnknownSkill(ThisRun().allMigongSkillList);
  };
  if (const int id = draw()) return id;
  ThisRun().ResetAllMigongSkillList();
  return draw();
}

std::vector<int> MiGongManager::RefreshMoreSkillShop(int num) {
  std::erase_if(ThisRun().allMigongSkillList, IsOutOfOffer);
  // Drawing from a copy keeps the offer from using up the run's pool. When too few skills are
  // left, the offer is shorter than asked.
  std::vector<int> left = ThisRun().allMigongSkillList, offer;
  while (std::ssize(offer) < num && !left.empty()) offer.push_back(TakeAnyOf(left));
  return offer;
}

std::vector<int> MiGongManager::GetNewTroopId() {
  std::vector<int> offer;
  // Runs with tiers 1, 4 and 7, so the offer holds one troop each from tiers 1 to 3, 4 to 6 and 7
  // to 9.
  for (int tier = 1; tier <= kHighestTier; tier += kTiersPerOffer)
    offer.push_back(OfferTroop(tier, 0, ThisRun().occurBuyTroops));
  return offer;
}

int MiGongManager::GetNewPkId(int heroLv) {
  // Whole-number division makes steps of ten levels: level 25 gives decade 2, so tiers 5 to 7 and
  // branch 8 / 7 = 1. Branch 0 lasts to level 20, branch 1 to level 50, and from 51 on it is 2.
  const int decade = (heroLv - 1) / 10;
  return OfferTroop(decade + 3, std::min((decade + 2) * 2 / 7, kLastBranch), ThisRun().specialPk);
}

std::string MiGongManager::EntourageSkill() {
  const Rec<Entourage> follower = FollowerInUse();
  return follower ? SkillListText({{follower->BuffByLevel, IntimacyOf(follower->SuiChongId).stage}}) : "";
}

void MiGongManager::StartSkillSpawn() {
  // Compares modes by their order in the enum, so where a new mode is inserted decides whether it
  // gets these gifts.
  if (PlayMode() > WanFaType::HuanJin) return;
  const BaseSkillAttribute& hero = Battle().playerStatus->baseSkillAttr;
  if (Chance(hero.xunbaozhe)) {
    mapSpawner->SpawnChestobj(GetRandTrans(true)->Position(), TreasureBox, ThisLevel()->BoxAndMonsterReward);
  }
  // The chest is rolled for at each call, but the stones come on the first floor only.
  if (ThisRun().migongFloor == 0) ChangeStone(hero.caifushu);
}

}  // namespace ember
