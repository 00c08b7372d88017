// A map's events: they are made, get their offers and are kept in a register.
#include <algorithm>

#include "engine/base/number.h"
#include "engine/base/text.h"
#include "engine/object/types.h"
#include "game/combat/pickups/chest_reward.h"
#include "game/combat/unit/status.h"
#include "game/data/tables/all_config_controller.h"
#include "game/data/text_forms.h"
#include "game/level/level_parts.h"
#include "game/level/level_view.h"
#include "game/level/runs/map_spawner.h"
#include "game/level/runs/migong_event.h"
#include "game/level/runs/migong_manager.h"
#include "game/level/runs/mode_rules.h"
#include "game/level/runs/monster_group.h"
#include "game/level/runs/temp_data_save.h"
#include "game/level/units/spawn_player.h"

namespace ember {
namespace {

using enum MiGongEventType;

const RegisterComponent<MapSpawner> kRegistered("MapSpawner");

constexpr int kDuelsOffered = 3;
constexpr int kFirstHighTier = 6;  // a duel brings fewer of these
constexpr float kChestSpacing = 1.8f;
constexpr int kCountdown = 5;

using Spawner = void (*)(MapSpawner& map, Object& point, MiGongEventType kind);

// Turns a method of MapSpawner into a plain function, so that methods with and without a skill
// count fit one table. By<&MapSpawner::SpawnShopEventobj, 3> calls SpawnShopEventobj(point, kind,
// 3).
template <auto spawn, int... skills>
void By(MapSpawner& map, Object& point, MiGongEventType kind) {
  (map.*spawn)(point, kind, skills...);
}

void Chest(MapSpawner& map, Object& point, MiGongEventType kind) {
  map.SpawnChestobj(point.Position(), kind, ThisLevel()->BoxAndMonsterReward);
}

constexpr Spawner kPlain = By<&MapSpawner::SpawnEventobj>;

// The kinds that have a template. Those without a spawner are placed by no floor.
constexpr struct EventRow {
  MiGongEventType kind;
  // Also the file name of the template under "Prefabs/Event/" and the key for EventKindNamed, so
  // renaming one means renaming all.
  std::string_view name;
  Spawner spawn = nullptr;
} kEventKinds[] = {
    {BoxSkill, "BoxSkill", By<&MapSpawner::SpawnShopEventobj, 1>},
    {SkillUpShop, "SkillUpShop", kPlain},
    {JinHuaShenDian, "JinHuaShenDian", kPlain},
    {AllRecover, "AllRecover", kPlain},
    {SingleRecover, "SingleRecover", kPlain},
    {PowerUpShop, "PowerUpShop", kPlain},
    {SkillShop, "SkillShop", By<&MapSpawner::SpawnShopEventobj, 3>},
    {ForgetSkill, "ForgetSkill", kPlain},
    {MpRecover, "MpRecover", kPlain},
    {BuyTroop, "BuyTroop", By<&MapSpawner::SpawnBuyTroopEventObj>},
    {TimeBack, "TimeBack", kPlain},
    {SpecialPk, "SpecialPk", By<&MapSpawner::SpawnSpecialPkEventObj>},
    {MirrorPk, "MirrorPk", kPlain},
    {FuHuoGod, "FuHuoGod", kPlain},
    {BianHuaShop, "BianHuaShop"},
    {TreasureBox, "TreasureBox", Chest},
    {MoreTroop, "MoreTroop", kPlain},
    {MoreSkillShop, "MoreSkillShop", By<&MapSpawner::SpawnAllShopEventobj, 9>},
    {JingYingGuai, "JingYingGuai"},
    {Portal, "Portal"},
};

// A kind without a row comes back with an empty name and no spawner, so callers can test `spawn`
// without a search of their own.
EventRow RowOf(MiGongEventType kind) {
  const EventRow* row = std::ranges::find(kEventKinds, kind, &EventRow::kind);
  return row == std::end(kEventKinds) ? EventRow{kind} : *row;
}

Ref<Object> MakeEventObject(std::string_view name, Vec3 place, Ref<Object> parent) {
  return Instantiate(fmt::format("Prefabs/Event/{}", name), {parent, place, kUnturned});
}

void Offer(MiGongEvent& shop, int skillId) {
  // The shop and the run learn of a skill together; adding to one list alone would leave the other
  // behind.
  shop.tempDateList.push_back(skillId);
  ThisRun().occurSkillList.push_back(skillId);
}

void OfferNewSkills(MiGongEvent& shop, int count) {
  for (int i = 0; i < count; ++i) {
    const int id = Master().GetNewSkill();
    // 0 means that no skill was found. The shop then keeps what it has, which may be fewer than
    // `count` or none.
    if (id == 0) return;
    Offer(shop, id);
  }
}

void OfferSavedSkills(MiGongEvent& shop, const std::vector<std::string>& savedOffers) {
  // The bar belongs to the search text, so that shop 1 does not take the line of shop 12. From
  // "3|101+205" shop 3 gets 101 and 205.
  const std::string own = fmt::format("{}|", shop.onlyId);
  const auto saved = std::ranges::find_if(savedOffers, [&](const std::string& text) { return text.starts_with(own); });
  if (saved == savedOffers.end()) return;
  for (const int id : ParseInts(saved->substr(own.size()), '+')) Offer(shop, id);
}

}  // namespace

MiGongEventType EventKindNamed(std::string_view name) {
  const EventRow* row = std::ranges::find(kEventKinds, name, &EventRow::name);
  if (row == std::end(kEventKinds)) Fail("there is no map event {}", name);
  return row->kind;
}

void MapSpawner::SetMgReward(int exp, std::string_view rewardS) {
  constexpr int kUsualKillGold = 3;
  levelExp = exp;
  factory->levelStone = kUsualKillGold;
  rewardStr = rewardS;
  rewardPrefab = FindTemplate("Prefabs/RewardObj/RewardGenerator");
}

// The groups of monsters come last, so that they stand guard on the events.
void MapSpawner::SpawnHuanJinEvent(std::string_view monsCalStr) {
  const MonsterGroup monsters(monsCalStr);
  // Copied before any shop is made, because new shops add lines to the run's list. If something
  // was saved, the shops below restore their offers instead of drawing.
  std::ranges::copy(ThisRun().mapSkillStrList, std::back_inserter(shopEventSkillStrList));
  Points eventPoints;
  int mixedGroups = 0, plainGroups = 0;
  for (const int number : ParseInts(ThisRun().GetCurHuanJinInfo(), '+')) {
    // Once the free places are used up, the rest of the floor's list is dropped.
    if (Master().GetRandTransCount() == 0) break;
    const auto kind = static_cast<MiGongEventType>(number);
    // Groups of monsters are merely counted here and placed after the loop, when the events'
    // points are known.
    mixedGroups += kind == RandomAllMonster;
    plainGroups += kind == RandomSingleMonster;
    if (kind == JingYingGuai) {
      // This group takes a place of its own at once, with doubled strength, and its point is not
      // kept for guards.
      SpawnSingleMonster(*Master().GetRandTrans(true), monsters.ids, monsters.count, monsters.strength * 2, false,
                         false, true);
    } else if (RowOf(kind).spawn) {
      // The point is remembered as the event is made, so that a group can be set beside it later.
      SpawnEventOfKind(*eventPoints.emplace_back(Master().GetRandTrans(true)), kind);
    }
  }
  for (int i = 0; i < mixedGroups + plainGroups; ++i) {
    // With two events and three groups, groups 0 and 1 guard the events and group 2 gets a fresh
    // place. Mixed groups have the lower numbers, so they are given the events first.
    Object& point = i < std::ssize(eventPoints) ? *eventPoints[i] : *Master().GetRandTrans(true);
    if (i < mixedGroups) {
      SpawnRandomMonster(point, monsters.ids, monsters.count, monsters.strength);
    } else {
      SpawnSingleMonster(point, monsters.ids, monsters.count, monsters.strength, false, false, false);
    }
  }
}

void MapSpawner::SpawnEventOfKind(Object& startTrans, MiGongEventType eventType) {
  // A kind without a spawner is made as a plain event here, whereas the floor's loop passes over
  // it.
  const Spawner spawn = RowOf(eventType).spawn;
  (spawn ? spawn : kPlain)(*this, startTrans, eventType);
}

MiGongEvent& MapSpawner::MakeEvent(Vec3 place, MiGongEventType kind) {
  // The event component is looked for below the template's root, so a template without one cannot
  // be used here.
  MiGongEvent& event = *MakeEventObject(RowOf(kind).name, place, Owner())->GetBelow<MiGongEvent>();
  event.eventId = static_cast<int>(kind);
  MigongEventDictAdd(event);
  return event;
}

void MapSpawner::MigongEventDictAdd(MiGongEvent& event) {
  // Numbers follow the order of making. Saved offers are found by this number, so a restored map
  // has to make its events in the same order.
  event.onlyId = ++onlyEventId;
  allMigongEventDict[event.onlyId] = event;
}

void MapSpawner::SpawnEventobj(Object& startTrans, MiGongEventType eventType) {
  MakeEvent(startTrans.Position(), eventType);
}

void MapSpawner::SpawnShopEventobj(Object& startTrans, MiGongEventType eventType, int skillNum) {
  MiGongEvent& shop = MakeEvent(startTrans.Position(), eventType);
  // A shop without a saved line stays empty, as nothing is drawn in its place. The run holds the
  // saved lines already, so none is added.
  if (!shopEventSkillStrList.empty()) return OfferSavedSkills(shop, shopEventSkillStrList);
  OfferNewSkills(shop, skillNum);
  // Written after the draw, because the text is built from the shop's offers: "3|101+205" for shop
  // 3.
  ThisRun().mapSkillStrList.push_back(fmt::format("{}|{}", shop.onlyId, JoinInts(shop.tempDateList, '+')));
}

void MapSpawner::SpawnAllShopEventobj(Object& startTrans, MiGongEventType eventType, int skillNum) {
  // Comes before the draw. Unlike those of the smaller shops, these offers are not written to
  // `mapSkillStrList`.
  ThisRun().ResetAllMigongSkillList();
  OfferNewSkills(MakeEvent(startTrans.Position(), eventType), skillNum);
}

void MapSpawner::SpawnCastleShopEventobj(Object& spawnevet, int skillNum) {
  // The castle brings its event along, so the steps of MakeEvent are done by hand: kind first,
  // then the register.
  MiGongEvent& shop = *spawnevet.GetBelow<MiGongEvent>();
  shop.eventId = static_cast<int>(MoreSkillShop);
  MigongEventDictAdd(shop);
  ThisRun().ResetAllMigongSkillList();
  OfferNewSkills(shop, skillNum);
}

void MapSpawner::SpawnBuyTroopEventObj(Object& startTrans, MiGongEventType eventType) {
  MakeEvent(startTrans.Position(), eventType).tempDateList = Master().GetNewTroopId();
}

void MapSpawner::SpawnSpecialPkEventObj(Object& startTrans, MiGongEventType eventType) {
  MiGongEvent& duel = MakeEvent(startTrans.Position(), eventType);
  // Whole tens of levels count: levels 1 to 10 give 1, level 11 gives 2 and level 25 gives 3.
  const int level = MiGongManager::GetHeroMaxLv(), size = (level - 1) / 10 + 1;
  for (int i = 0; i < kDuelsOffered; ++i) {
    const int id = duel.tempDateList.emplace_back(Master().GetNewPkId(level));
    // Entry i belongs to duel i of the other list. At size 3, id 107 brings 3 * 2 = 6 and id 104
    // brings 3 * 3 = 9.
    duel.tempDateList2.push_back(size * (id % 100 >= kFirstHighTier ? 2 : 3));
  }
}

void MapSpawner::SpawnJingYingEventObj(std::string_view monStr, Object& startTrans, MiGongEventType eventType) {
  const MonsterGroup group(monStr);
  // The first id of the group decides name and reward; a group without ids makes at() throw.
  const Rec<Creature> creature = Tables().GetBaseCreatureDataByID(ParseInts(group.ids, '|').at(0));
  MiGongEvent& challenge = MakeEvent(startTrans.Position(), eventType);
  // Keeps id, count and the group's plain strength, while the text below names twice that: 1.5 is
  // shown as 3.
  challenge.pkMonsStr = {std::to_string(creature->ID), std::to_string(group.count), ShortestText(group.strength)};
  challenge.pkDetailStr =
      fmt::format("挑战队伍是{}，数量×{}，强度{}", creature->Name, group.count, ShortestText(group.strength * 2));
  challenge.rewardStr =
      RewardListText({{RewardType::Item, kRuneStone, SpawnPlayerC::SpRewardStone(creature->ID, creature->Quality)}});
}

void MapSpawner::SpawnEventStoryobj(Object& startTrans, std::string_view name, int child) {
  // Made without MakeEvent, so it has no number and is missing from GetEventList.
  MakeEventObject(name, startTrans.Position(), Owner())->GetBelow<MiGongEvent>()->childId = child;
}

void MapSpawner::SpawnChestobj(Vec3 pos, MiGongEventType eventType, std::string_view chestRewardStr) {
  const Ref<ChestReward> chest = MakeEventObject(RowOf(eventType).name, pos, nullptr)->Get<ChestReward>();
  chest->rewardStr = chestRewardStr;
  // Chests have a list of their own instead of the event register; DoEndShowEvent goes through it
  // when the floor is done.
  allChestList.push_back(chest);
}

void MapSpawner::BossBoxSpawn(Vec3 bossDeadPos) {
  // Three chests in a row, at x - 1.8, x and x + 1.8, with a random shift in depth. Their contents
  // come from SetMgReward, which must have run before.
  for (const int side : {-1, 0, 1}) {
    SpawnChestobj({bossDeadPos.x + side * kChestSpacing, 0.1f, bossDeadPos.z + RandomFloat(-1, 2)}, TreasureBox,
                  rewardStr);
  }
}

void MapSpawner::SpawnPortal(Vec3 spPos, bool startActive) {
  // The portal is registered like any event. ShowPortal uses this reference unchecked, so a portal
  // must have been spawned first.
  levelPortal = MakeEvent(spPos, Portal).EventObj();
  levelPortal->SetActive(startActive);
}

void MapSpawner::ShowPortal() { levelPortal->SetActive(true); }

std::vector<int> MapSpawner::GetEventList() const {
  std::vector<int> ids;
  for (const auto& [id, event] : allMigongEventDict) ids.push_back(id);
  // Portals go to the end and the rest keep their order: with 1 as the portal, 1, 2, 3 becomes 2,
  // 3, 1.
  std::ranges::stable_partition(ids, [this](int id) { return allMigongEventDict.at(id)->Kind() != Portal; });
  return ids;
}

void MapSpawner::DoEndShow() { StartRoutine(DoEndShowEvent()); }

Routine MapSpawner::DoEndShowEvent() {
  for (const Ref<ChestReward>& chest : allChestList) {
    // A chest may be gone by now, and opening needs a player to receive the contents.
    if (chest && Battle().playerStatus) chest->CleanOpenChest(Battle().playerStatus->Owner());
  }
  // Modes without floors have no portal to wait for and go straight to the story or result.
  if (!Rules().hasFloors) co_return Master().ShowStoryOrResult();
  if (!Master().isEndLevel) {
    ShowPortal();
    co_return View().ShowEventList(GetEventList());
  }
  Master().Win();
  // Counts 5, 4, 3, 2, 1, 0 with a second after each, so the player has six seconds.
  for (int left = kCountdown; left >= 0; --left) {
    View().ShowWinBack(left);
    co_await Seconds(1);
  }
  View().ShowWinBack({});
  // Asked after the wait, since the game may have ended during the countdown; the result must not
  // be opened again then.
  if (!Battle().isGameOver) Master().ShowStoryOrResult();
}

}  // namespace ember
