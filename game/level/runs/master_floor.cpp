// When a floor is passed or left, the run takes the army as it stands, and is saved.
#include <algorithm>

#include "engine/base/number.h"
#include "game/combat/ai/ai_friend.h"
#include "game/combat/hero/hero_exp.h"
#include "game/combat/unit/status.h"
#include "game/core/events.h"
#include "game/data/experience.h"
#include "game/data/tables/all_config_controller.h"
#include "game/data/text_forms.h"
#include "game/level/level_parts.h"
#include "game/level/runs/army_texts.h"
#include "game/level/runs/floor/floor.h"
#include "game/level/runs/migong_manager.h"
#include "game/level/runs/temp_data_save.h"
#include "game/level/units/spawn_player.h"
#include "game/player/followers.h"
#include "game/player/player_data_controller.h"

namespace ember {
namespace {

// WriteRunBack forgets the oldest offers beyond this many: of 34 remembered, the first 4 are
// dropped.
constexpr int kOffersRemembered = 30;

using SoldiersById = OrderedMap<int, SoldierHps>;

// A troop of the formation goes by its own id, whatever form it has taken.
SoldiersById SoldiersOf(const UnitList& allies, SummonType type) {
  // Dead units, heroes and units of another summon type are left out, so the length of a list is
  // the number of living soldiers and its entries are their hit points.
  SoldiersById soldiers;
  for (const Ref<StatusC>& unit : allies) {
    if (unit->isDead || unit->isHero || unit->summonType != type) continue;
    const Ref<AIfriendC> soldier = unit->Owner().Get<AIfriendC>();
    // Both a unit without an AIfriendC and one whose baseTroop is 0 end up under their
    // characterId. A soldier with baseTroop 12 and characterId 212 is counted under 12.
    const int troop = soldier ? soldier->baseTroop : 0;
    soldiers[troop != 0 ? troop : unit->characterId].push_back(unit->curHp);
  }
  return soldiers;
}

std::vector<SoldierGroup> GroupsOf(const SoldiersById& soldiers) {
  std::vector<SoldierGroup> groups;
  for (const auto& [id, hps] : soldiers) groups.push_back({id, static_cast<int>(hps.size()), hps});
  return groups;
}

}  // namespace

void MiGongManager::GoToNextLevel(int floors) {
  if (const int follower = Player().PlayerBaseData->SuiChong) AddIntimacy(follower, 1);
  TempDataSave& run = ThisRun();
  // A negative number of floors leads back, but not below the first: from floor 2, a step of -3
  // gives 0. The token and the used cells belong to the floor just left, so they start afresh.
  run.migongFloor = std::max(run.migongFloor + floors, 0);
  run.tokenCell = Floor::kStartCell;
  run.usedCells.clear();
}

void MiGongManager::LevelPassUpdateToServer() {
  TempDataSave& run = ThisRun();
  SendEvent(UINotifEnum::CLOSE_GAME_SMALL, true);
  // The army and the experience go into the run first, so that the reward and the save that follow
  // work on the run as this level left it.
  WriteRunBack();
  if (run.wanfa == WanFaType::HuanJin) run.RewardToServer();
  run.WuJinBattleEndSaveData();
}

void MiGongManager::WriteRunBack() {
  TempDataSave& run = ThisRun();
  BianDuiJiSuan();
  std::vector<int>& offered = run.occurSkillList;
  if (std::ssize(offered) > kOffersRemembered) offered.erase(offered.begin(), offered.end() - kOffersRemembered);
  if (run.wanfa == WanFaType::HuanJin) run.specialPk.clear();
  CalEndLv();
}

// First aid brings a share of each troop back, and heals all.
void MiGongManager::BianDuiJiSuan() {
  TempDataSave& run = ThisRun();
  const Ref<StatusC> hero = Battle().playerStatus;
  // With no hero on the field or no formation to update, the run keeps the army texts it already
  // has.
  if (!hero || run.heroCurFormations.empty()) return;
  const UnitList allies = GetNewestAllys(true);
  const float firstAid = hero->baseSkillAttr.jijiushu;

  RunFormation formation = ParseRunFormation(run.heroCurFormations);
  SoldiersById soldiers = SoldiersOf(allies, SummonType::normalTroops);
  std::vector<SoldierHps> hps;
  for (RunTroop& troop : formation.troops) {
    // One list is pushed for each slot, even an empty slot or a troop with no survivors, so that
    // the lists stay in step with the formation's order.
    hps.push_back(troop.id == 0 ? SoldierHps() : soldiers[troop.id]);
    troop.count = static_cast<int>(hps.back().size());
    // With room for 10, 3 alive and a share of 0.2, the troop returns with 3 + 2 = 5. A share that
    // rounds to nothing still gives a wiped-out troop 1 soldier, and troop.most caps the result.
    if (firstAid != 0) troop.count = std::min(troop.most, std::max(1, troop.count + Round(firstAid * troop.most)));
  }
  // The cast keeps the division from being done in whole numbers, and the lower bound of 1 keeps
  // it from dividing by zero. 150 of 600 hit points give 0.25.
  formation.hpShare = static_cast<float>(hero->curHp) / std::max(hero->totalHData.Hp, 1);

  run.heroCurFormations = RunFormationText(formation);
  // After first aid the counts no longer match the lists of survivors, so no hit points are
  // written down.
  run.troopHps = firstAid == 0 ? TroopHpsText(hps) : "";
  run.otherTroops = OtherTroopsText(
      {GroupsOf(SoldiersOf(allies, SummonType::BuyTroops)), GroupsOf(SoldiersOf(allies, SummonType::DeathTroops))});
}

// The tower goes on in the same scene, so what has been given is not kept for the next floor.
void MiGongManager::CalEndLv() {
  const Ref<HeroExp> experience = spawnPlayerC->heroExpLv;
  if (!experience || experience->zongExp <= 0) return;
  // The sum is emptied as it is taken, so a second call finds 0 and returns before paying the same
  // experience twice.
  const int gained = std::exchange(experience->zongExp, 0);
  const HeroList& heroes = ThisRun().tempHeroDataList;
  // The gain is not divided: with 300 gained, each hero in the list receives 300. The heroes are
  // sent on only after their levels are worked out.
  for (const Rec<PlayerHeroData>& hero : heroes) CalOneHeroExp(*hero, gained);
  Player().AddPlayerHeroDatasServer(heroes);
}

void MiGongManager::CalOneHeroExp(PlayerHeroData& hero, int exp) {
  hero.heroExp = ClampedSum(hero.heroExp, exp);
  RaiseLevel(hero.heroLv, hero.heroExp, Tables().GetEXPList(), GetHeroMaxLv());
  // The cap is looked up for the level the hero has after RaiseLevel. If that level's row says
  // 500, a remainder of 800 becomes 500.
  hero.heroExp = std::min(hero.heroExp, GetMaxExpByLv(hero.heroLv));
}

int MiGongManager::GetMaxExpByLv(int heroLv) { return Tables().GetExpLv(heroLv)->Exp; }
int MiGongManager::GetHeroMaxLv() { return Player().GetHeroMaxlevel(); }

std::string MiGongManager::SetAreadyPass(std::string_view passed, int levelId) {
  // A level is added once: passing 9 turns "5|7" into "5|7|9", while passing 7 leaves it alone.
  std::vector<int> levels = ParseInts(passed, '|');
  if (std::ranges::count(levels, levelId) == 0) levels.push_back(levelId);
  return JoinInts(levels, '|');
}

}  // namespace ember
