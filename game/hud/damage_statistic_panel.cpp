/*
 * Collects damage for each kind of the player's units and shows the current round as a ranking.
 * RowOf is the way to a row: it filters the unit, finds the row by creature id or makes it, and
 * marks the display as stale. LateStep then redraws once, however many hits came in that frame.
 * BeginBattleStatistics opens the recording and clears the round, EndBattleStatistics closes it
 * and fixes the order of ties, and the whole-battle totals run on until
 * ResetWholeBattleStatistics.
 */
#include "game/hud/damage_statistic_panel.h"

#include <algorithm>

#include "engine/base/number.h"
#include "engine/object/types.h"
#include "game/combat/battle_scene.h"
#include "game/combat/unit/status.h"
#include "game/data/tables/all_config_controller.h"
#include "game/framework/widgets/copies.h"
#include "game/hud/creature_icon.h"
#include "game/hud/hud_parts.h"
#include "game/hud/main_game_plane.h"
#include "game/level/cards/game_manager.h"
#include "game/level/level_parts.h"
#include "game/level/units/unit_manager.h"

namespace ember {
namespace {

const RegisterComponent<DamageStatisticPanel> kRegistered("DamageStatisticPanel");

bool IsStatisticUnit(const Ref<StatusC>& unit) {
  // Enemies, buildings and units without a positive id get no row.
  return unit && unit->myTeam == BattleTeam::BlueTeam && !unit->isBuild && unit->characterId > 0;
}

std::string NameOf(const StatusC& unit, const Rec<Creature>& creature) {
  if (creature) return creature->Name;
  return unit.characterName.empty() ? std::to_string(unit.characterId) : unit.characterName;
}

// A negative gain counts as zero, so these totals cannot fall: 5 and then -3 leaves 5.
void AddGain(int& total, int gain) { total = ClampedSum(total, std::max(gain, 0)); }

}  // namespace

Ref<DamageStatisticPanel> DamageMeter() { return MiGongUI::Instance ? TopBar().damageStatisticPanel : nullptr; }

void DamageStatisticPanel::BeginBattleStatistics() {
  isCollecting_ = uiDirty_ = true;
  // Units already present get their rows before the first hit, so those that do nothing are listed
  // with zero.
  SyncSpawnedPlayerUnits();
  for (const Ref<DamageProgress>& row : damageProgresses_) row->data.round = {};
}

// Ties of the next fight follow the ranking of this one.
void DamageStatisticPanel::EndBattleStatistics() {
  isCollecting_ = false;
  for (const auto view : {DamageStatisticViewType::Damage, DamageStatisticViewType::BearDamage}) {
    int place = 0;
    for (const Ref<DamageProgress>& row : Ranking(&UnitDamageStatisticData::round, view)) {
      // If A ranks before B in this fight, A gets the lower number, and both at zero in the next
      // fight are still shown as A, B. Each view keeps its own order.
      row->stableOrder[static_cast<size_t>(view)] = place++;
    }
  }
}

void DamageStatisticPanel::RegisterUnit(Ref<StatusC> unit) { RowOf(unit); }

void DamageStatisticPanel::RecordDamage(Ref<StatusC> attacker, int damage, DamageType damageType) {
  // Tested before RowOf, so a hit outside a fight does not even create a row.
  if (!isCollecting_ || damage <= 0) return;
  if (const Ref<DamageProgress> row = RowOf(attacker)) row->AddDamage(damage, damageType);
}

void DamageStatisticPanel::RecordBearDamage(Ref<StatusC> target, int damage) {
  if (!isCollecting_ || damage <= 0) return;
  if (const Ref<DamageProgress> row = RowOf(target)) row->AddBearDamage(damage);
}

Ref<DamageProgress> DamageStatisticPanel::RowOf(Ref<StatusC> unit) {
  if (!IsStatisticUnit(unit)) return {};
  uiDirty_ = true;
  // For a new id this inserts an empty entry, and the reference lets the assignment below fill it.
  // Units with the same id share one row, whose name and icon come from the first of them.
  Ref<DamageProgress>& row = damageProgressByCreatureId_[unit->characterId];
  if (row) return row;

  const Rec<Creature> creature = Tables().GetBaseCreatureDataByID(unit->characterId);
  row = AddCopy(rowTemplate->Owner(), DamageProgressRoot).Get<DamageProgress>();
  row->Initialize({.CreatureId = unit->characterId, .UnitName = NameOf(*unit, creature)},
                  creature ? CreatureIcon(creature->ID, creature->Icon, unit->isHero) : nullptr);
  // Taken before the row is added, so the third row gets 2 and comes after the older ones in a tie
  // until a fight ends.
  row->stableOrder.fill(static_cast<int>(damageProgresses_.size()));
  damageProgresses_.push_back(row);
  return row;
}

void DamageStatisticPanel::SyncSpawnedPlayerUnits() {
  // Without a game manager or its unit manager, only the battle's player is registered. Repeated
  // calls are harmless to the list, since RowOf returns a row that exists.
  if (GameManager::Instance && Game().unitManager) {
    const UnitManager& units = Armies();
    for (const Ref<StatusC>& hero : units.SpawnHeros) RegisterUnit(hero);
    for (const Ref<StatusC>& unit : units.BoardUnits()) RegisterUnit(unit);
  }
  RegisterUnit(Battle().playerStatus);
}

void DamageStatisticPanel::RecordFarmAddTroop(int count) { AddGain(WholeBattleFarmAddTroopCount, count); }
void DamageStatisticPanel::RecordTreasuryAddGold(int count) { AddGain(WholeBattleTreasuryAddGold, count); }
void DamageStatisticPanel::RecordForestAddHp(int count) { AddGain(WholeBattleForestAddHp, count); }
void DamageStatisticPanel::RecordSmithAddAttack(float count) { WholeBattleSmithAddAttack += std::max(count, 0.f); }

std::vector<UnitDamageStatisticData> DamageStatisticPanel::GetWholeBattleStatistics() const {
  std::vector<UnitDamageStatisticData> records;
  // The records are copies in the order in which the rows were made, not ranked.
  for (const Ref<DamageProgress>& row : damageProgresses_) records.push_back(row->data);
  return records;
}

void DamageStatisticPanel::ResetWholeBattleStatistics() {
  // The rows themselves stay, with their names, icons and tie order; only their numbers return to
  // zero.
  for (const Ref<DamageProgress>& row : damageProgresses_) row->data.round = row->data.wholeBattle = {};
  WholeBattleFarmAddTroopCount = WholeBattleTreasuryAddGold = WholeBattleForestAddHp = 0;
  WholeBattleSmithAddAttack = 0;
  uiDirty_ = true;
}

void DamageStatisticPanel::Show() {
  Owner().SetActive(true);
  SyncSpawnedPlayerUnits();
  // Draws at once instead of waiting for LateStep, and clears the mark that the registration has
  // just set.
  RefreshDamageProgresses();
}

void DamageStatisticPanel::LateStep() {
  if (uiDirty_) RefreshDamageProgresses();
}

void DamageStatisticPanel::RefreshDamageProgresses() {
  uiDirty_ = false;
  ShowRanking(&UnitDamageStatisticData::round);
}

}  // namespace ember
