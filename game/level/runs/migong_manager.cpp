/*
 * Keeps the account of a run while it is played: its gold, its power levels, its experience and
 * the units on the field. Gold and power levels live in the run's saved data, and changes to them
 * are passed on at once to the view or to the unit factory. The lists of allies and enemies are
 * kept here and are only as fresh as the last call that asked for a refresh. Skills are read from
 * the hero's skill window, which may not exist yet.
 */
#include "game/level/runs/migong_manager.h"

#include <algorithm>

#include "engine/base/number.h"
#include "engine/object/types.h"
#include "game/combat/ai/ai_friend.h"
#include "game/combat/hero/hero_exp.h"
#include "game/combat/skills/skill_window.h"
#include "game/core/events.h"
#include "game/data/tables/level_rows.h"
#include "game/level/cards/game_manager.h"
#include "game/level/level_parts.h"
#include "game/level/level_view.h"
#include "game/level/runs/land/map_tree_manager.h"
#include "game/level/runs/map_spawner.h"
#include "game/level/runs/temp_data_save.h"
#include "game/level/units/spawn_player.h"
#include "game/player/guide_marks.h"

namespace ember {
namespace {

const RegisterComponent<MiGongManager> kRegistered("MiGongManager");

constexpr float kTipSeconds = 0.8f;
constexpr int kHeroPower = 0, kTroopPower = 1;

constexpr struct {
  // Pairs a level's id with the guide step for its boss: level 15 shows step 83.
  int level, step;
} kBossGuides[] = {{15, 83}, {13, 82}, {23, 84}};

UnitList UnitsTagged(const char* tag) {
  UnitList units;
  for (const Ref<Object>& object : FindTagged(tag)) {
    // An object may bear a team's tag without being a unit; it is left out, so the lists hold no
    // null when they are made.
    if (const Ref<StatusC> unit = object->Get<StatusC>()) units.push_back(unit);
  }
  return units;
}

// The upLevel is added to the level already bought, so a caller can ask about a level ahead
// without changing the run. An unknown extraType throws.
int PowerLevel(int extraType, int upLevel) { return ThisRun().extraAddStrList.at(extraType) + upLevel; }

}  // namespace

// Only income is multiplied by guaiWuUp: 10 gold at a factor of 2 become 20. Costs go straight to
// ChangeStone and stay as they are.
void MiGongManager::AddStone(int amount) { ChangeStone(ClampedProduct(amount, guaiWuUp)); }

void MiGongManager::ChangeStone(int value) {
  int& gold = ThisRun().migongStone;
  // Gold does not fall below 0, and only what was really lost counts as spent: taking 80 from 50
  // leaves 0 and records 50.
  const int before = std::exchange(gold, std::max(ClampedSum(gold, value), 0));
  if (before > gold) Game().RecordThreeStarGoldSpent(before - gold);
  View().ShowGold(gold);
}

bool MiGongManager::CheckEnoughMoney(int cost, bool justCheck) {
  // The tip appears even when justCheck is set; that flag only keeps the gold from being taken.
  if (!ThisRun().CanPay(cost)) {
    View().ShowTipStr("金币不足！", kTipSeconds);
    return false;
  }
  if (!justCheck) ChangeStone(-cost);
  return true;
}

// With UpPower 5 and 3 levels bought, an upLevel of 0 gives 15 and an upLevel of 1 gives 20.
int MiGongManager::GetExtrePower(int extraType, int upLevel) const { return UpPower * PowerLevel(extraType, upLevel); }

int MiGongManager::GetExtrePowerCost(int extraType, int upLevel) const {
  // The price rises with each level: at an upPowerCost of 100 the first costs 100, and after 3
  // levels the next costs 400.
  return upPowerCost * (PowerLevel(extraType, upLevel) + 1);
}

void MiGongManager::AddExtraPower(int addType, int addPower) {
  auto& levels = ThisRun().extraAddStrList;
  if (addType < 0 || addType >= std::ssize(levels)) return;
  levels[addType] += addPower;
  // The factory is given the whole power reached so far, not the part just added. Types other than
  // these two are only noted in the run.
  if (addType == kHeroPower) spawnPlayerC->HeroUpPower(GetExtrePower(addType, 0));
  if (addType == kTroopPower) spawnPlayerC->TroopUpPower(GetExtrePower(addType, 0));
}

UnitList MiGongManager::GetNewestAllys(bool needRefresh) {
  // Without a refresh the list may still hold units that have died since, so callers check isDead
  // themselves.
  if (needRefresh) AllyObjs = UnitsTagged(TagInGame::BlueTeam);
  return AllyObjs;
}

UnitList MiGongManager::GetNewestEnemys(bool needRefresh) {
  if (needRefresh) enemyObjs = UnitsTagged(TagInGame::RedTeam);
  return enemyObjs;
}

OrderedMap<int, int> MiGongManager::GetHeroAllTroops() {
  OrderedMap<int, int> living;
  // Besides counting, this refreshes the list of allies that GetAllDeathNum reads.
  for (const Ref<StatusC>& unit : GetNewestAllys(true)) {
    const Ref<AIfriendC> soldier = unit->Owner().Get<AIfriendC>();
    if (!unit->isDead && soldier) ++living[soldier->baseTroop];
  }
  return living;
}

int MiGongManager::GetAllDeathNum() const {
  // Counts living soldiers raised from the dead, in the list as last refreshed. The null check
  // passes over references that no longer hold a unit.
  return static_cast<int>(std::ranges::count_if(AllyObjs, [](const Ref<StatusC>& unit) {
    return unit && !unit->isDead && unit->summonType == SummonType::DeathTroops;
  }));
}

OrderedMap<int, std::vector<int>> MiGongManager::GetHeroAllSkill() const {
  const Ref<SkillWindowC> book = Battle().playerSkillWindow;
  return book ? book->mySkillDict : OrderedMap<int, std::vector<int>>();
}

OrderedMap<int, std::vector<int>> MiGongManager::GetHeroFetterSkill() const {
  const Ref<SkillWindowC> book = Battle().playerSkillWindow;
  return book ? book->fetterShowDict : OrderedMap<int, std::vector<int>>();
}

void MiGongManager::AddExp(float factor) {
  // The fraction is dropped: a levelExp of 25 at a factor of 0.5 gives 12. Nothing is gained while
  // there is no HeroExp.
  if (spawnPlayerC->heroExpLv) spawnPlayerC->heroExpLv->gainEXP(Truncate(mapSpawner->levelExp * factor));
}

bool MiGongManager::CheckBossYinDao() const {
  // Guides belong to the last floor alone: with three parts in the sequence, that is migongFloor
  // 2.
  if (ThisRun().migongFloor + 1 != std::ssize(Split(ThisLevel()->LevelSequence, '|'))) return false;
  for (const auto [level, step] : kBossGuides) {
    // A step whose mark is set is not shown again. The mark is not set here, so until it is,
    // another call shows the same step.
    if (level != ThisRun().migongId || HasGuideMark(step)) continue;
    SendEvent(UINotifEnum::SHOW_PLAYERGUIDE_STEP, step);
    return true;
  }
  return false;
}

}  // namespace ember
