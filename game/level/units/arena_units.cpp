// Rebuilds a stored board of the arena, cell by cell. The attacker's units are made as if he had played their cards,
// the defender's as enemies who wait on cells.
#include "engine/base/log.h"
#include "engine/base/number.h"
#include "game/combat/skills/skill_window.h"
#include "game/data/tables/all_config_controller.h"
#include "game/data/text_forms.h"
#include "game/level/cards/arena_text.h"
#include "game/level/cards/board.h"
#include "game/level/cards/buildings.h"
#include "game/level/level_parts.h"
#include "game/level/level_view.h"
#include "game/level/units/level_links.h"
#include "game/level/units/spawn_player.h"
#include "game/level/units/unit_manager.h"

namespace ember {
namespace {

// For a defender, made either by MakeBoardHero or by TakeSoldierOnto; both leave the combat values
// to this step. The stored level is written last, so it stands whatever the factory call put
// there.
void MakeDefender(SpawnPlayerC& factory, StatusC& unit, const Rec<Creature>& creature, int level) {
  unit.isPvpDefend = true;
  unit.Owner().SetLocalScale(Board().defenderScale);
  unit.Owner().SetLocalAngles(Board().defenderAngles);
  factory.SetMiGongMonsterData(creature, unit, 1, false, 0, "", false);
  unit.myLevel = level;
}

// Pairs whose id or level is below 1 are left out: (12, 2), (0, 3), (7, 0) gives a list with 12 at
// level 2 alone.
std::string SkillsOf(const PvpGridSnapshot& entry) {
  std::vector<SkillEntry> skills;
  for (const auto [id, level] : entry.SkillLevels) {
    if (id >= 1 && level >= 1) skills.push_back({id, level});
  }
  return SkillListText(skills);
}

// Stored minus own, value by value, so adding the result to the own values gives the stored ones
// back: stored Hp 500 against own Hp 420 gives 80. A negative result is normal and means that the
// unit was weaker when it was stored.
StoredDifference Difference(const BaseHData& stored, const BaseHData& own) {
  return {.Atk = stored.Atk - own.Atk,
          .Ap = stored.Ap - own.Ap,
          .AtkCd = stored.AtkCd - own.AtkCd,
          .Hp = ClampedSum(stored.Hp, -own.Hp),
          .Def = ClampedSum(stored.Def, -own.Def),
          .ApDef = ClampedSum(stored.ApDef, -own.ApDef)};
}

}  // namespace

// The objects go first and the cell's references after them, because the references are the only
// way used here to find the objects. Unregistering also resets the cell's card type, so that it
// counts as empty again.
void UnitManager::ClearPvpGridFormation(bool isAttacker) {
  for (const Ref<MyGrid>& cell : isAttacker ? Board().GetActiveGrids() : Board().GetActiveEnemyGrids()) {
    for (const Ref<StatusC>& unit : cell->Units) {
      if (unit) Destroy(Ref(unit->Owner()));
    }
    if (cell->building) Destroy(Ref(cell->building->Owner()));
    UnregisterSpawnUnit(*cell);
    UnregisterSpawnBuilding(*cell);
  }
}

// Gives back the units of the cell, or an empty list when the tables don't know the creature; the
// cell is then left untouched.
UnitList UnitManager::RestorePvpHero(const PvpGridSnapshot& entry, MyGrid& cell, bool isDefender) {
  const Rec<Creature> creature = Tables().GetBaseCreatureDataByID(entry.CharacterId);
  if (!creature) {
    LogError("PVP 还原英雄失败，找不到配置：{}", entry.CharacterId);
    return {};
  }
  if (isDefender) {
    StatusC& hero = MakeBoardHero(creature, cell, BattleTeam::RedTeam);
    MakeDefender(*spawnPlayerC, hero, creature, entry.Level);
    // PutOnCell also enters a defending hero in SpawnHeros, next to the player's own. Code that
    // reads that list has to compare teams, as ApplyHeroLeaderBonus does.
    PutOnCell(cell, {hero});
  } else {
    SpawnHero(creature, cell);
  }
  return cell.Units;
}

UnitList UnitManager::RestorePvpTroop(const PvpGridSnapshot& entry, MyGrid& cell, bool isDefender) {
  const Rec<Creature> creature = Tables().GetBaseCreatureDataByID(entry.CharacterId);
  if (!creature) {
    LogError("PVP 还原部队失败，找不到配置：{}", entry.CharacterId);
    return {};
  }
  if (isDefender) {
    // Collected first and put down in one go, since PutOnCell picks the places by the number of
    // units on the cell. With a UnitCount of 0 the list stays empty and the cell too, whereas
    // SpawnTroop takes 0 as the creature's usual number.
    UnitList soldiers;
    for (int i = 0; i < entry.UnitCount; ++i) {
      StatusC& unit = TakeSoldierOnto(cell, *creature, BattleTeam::RedTeam);
      MakeDefender(*spawnPlayerC, unit, creature, entry.Level);
      soldiers.push_back(unit);
    }
    PutOnCell(cell, soldiers);
  } else {
    SpawnTroop(creature, cell, entry.UnitCount);
    // Soldiers made on an empty cell start at board level 1, so the stored level is written over
    // it. Only the number changes: nothing grows here as it does in UplevelTroop. The tip was
    // already shown while they were being added, hence once more afterwards.
    for (const Ref<StatusC>& unit : cell.Units) unit->myLevel = entry.Level;
    View().ShowTroopLevelTip(cell);
  }
  return cell.Units;
}

Ref<Building> UnitManager::RestorePvpBuilding(const PvpGridSnapshot& entry, MyGrid& cell) {
  SpawnBuild(entry.CharacterId, cell);
  // Climbs one level at a time through the same path as a merge. It ends when the level is
  // reached, when SpawnBuild made nothing, or when a rise is refused; without that last test a
  // refused rise would loop for ever.
  while (cell.building && cell.building->CurLevel < entry.Level) {
    if (!UplevelBuilding(cell)) break;
  }
  return cell.building;
}

void UnitManager::ApplyPvpSnapshot(StatusC& unit, const PvpGridSnapshot& entry) {
  unit.skillWindow->NewStudySkills.clear();
  unit.skillWindow->InitPlayerSkill(unit, SkillsOf(entry));
  unit.stratagemXiXuePer = entry.StratagemXiXuePer;
}

// As a difference, so that they outlast every buff that comes and goes.
void UnitManager::KeepStoredValues(StatusC& unit, const PvpGridSnapshot& entry) {
  // An older difference must go before the own values are measured. With own Hp 420 and stored Hp
  // 500 the first call keeps 80; a second call without the reset would measure 500 against 500,
  // keep 0 and lose the 80.
  unit.storedDifference.reset();
  unit.CalculateStatus();
  unit.storedDifference = Difference(entry.Attributes, unit.totalHData);
  unit.CalculateStatus();
  // Read after the second calculation, so that the unit starts with the stored health in full.
  unit.curHp = unit.totalHData.Hp;
}

}  // namespace ember
