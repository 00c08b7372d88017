// Heroes and troops on the player's cells. A troop has two levels that never mix: the player's upgrade level makes its
// base values, and the board level, raised by merging, makes them grow.
#include <algorithm>

#include "engine/base/number.h"
#include "game/combat/skills/skill_window.h"
#include "game/data/tables/all_config_controller.h"
#include "game/level/cards/board.h"
#include "game/level/cards/game_manager.h"
#include "game/level/level_parts.h"
#include "game/level/level_view.h"
#include "game/level/runs/migong_manager.h"
#include "game/level/runs/temp_data_save.h"
#include "game/level/units/level_links.h"
#include "game/level/units/spawn_player.h"
#include "game/level/units/troop_rules.h"
#include "game/level/units/unit_manager.h"
#include "game/level/units/vfx_creater.h"

namespace ember {
namespace {

bool IsPlayersSoldier(const StatusC& unit) {
  return unit.myTeam == BattleTeam::BlueTeam && !unit.isHero && !unit.isBuild;
}

// Only the upgrade level goes in. The board level is left to the caller, and so is the growth that
// belongs to it.
void ApplyPlayerGridTroopLevel(SpawnPlayerC& factory, const Rec<Creature>& creature, StatusC& unit) {
  factory.JustSetCeBaseData(unit, creature, factory.TroopLevelOf(creature->ID), 1);
}

// By half, and at least by 1. Some passives add to base values, so they are off meanwhile.
void Grow(StatusC& unit) {
  // Rounded down, then lifted to 1: 7 gains 3 and becomes 10, 1 gains 1 and becomes 2, and even 0
  // rises to 1.
  const auto half = [](float value) { return std::max(Truncate(value * 0.5f), 1); };
  unit.skillWindow->RemovePassiveEffects(false);
  BaseHData& base = unit.baseHData;
  base.Hp = ClampedSum(base.Hp, half(base.Hp));
  base.Atk += half(base.Atk);
  base.Def = ClampedSum(base.Def, half(base.Def));
  base.Ap += half(base.Ap);
  unit.skillWindow->ReapplyPassiveEffects();
  // Read after the passives are back, so that the full health includes what they add.
  unit.curHp = unit.totalHData.Hp;
}

void TakeValuesAndSkills(StatusC& newcomer, StatusC& first) {
  newcomer.CopyStatus(first);
  newcomer.skillWindow->CopySkillsFrom(*first.skillWindow);
  // Comes after the copy, so that nothing of the first unit's skill states is carried over to the
  // newcomer.
  newcomer.skillWindow->ResetSkillStates();
}

// Some are a share of the base values, so they follow whatever changes those.
void RenewEventBuffs(const MyGrid& cell) {
  for (const Ref<StatusC>& unit : cell.Units) ApplyEventBuffs(*unit);
}

}  // namespace

void UnitManager::SpawnHero(Rec<Creature> creature, MyGrid& cell) {
  StatusC& hero = MakeBoardHero(creature, cell, BattleTeam::BlueTeam);
  spawnPlayerC->SetMiGongHeroData(creature, hero, MiGongManager::EntourageSkill());
  ApplyEventBuffs(hero);
  spawnPlayerC->InitPlayerMobileControl();
  PutOnCell(cell, {hero});
  // Works only after PutOnCell, which enters the hero in SpawnHeros; earlier, the soldiers on the
  // board would miss the new leader's bonus.
  RefreshPlayerGridLeaderBonus();
  View().ShowTroopLevelTip(cell);
  RefreshBonds();
  View().GiveHealthBar(hero);
}

// Makes the figure for either side but gives it no combat values: SpawnHero adds those for the
// player and MakeDefender those for the arena's enemy.
StatusC& UnitManager::MakeBoardHero(const Rec<Creature>& creature, MyGrid& cell, BattleTeam side) {
  constexpr Vec3 kPlaceOnCell{0, 0, -0.5f};
  const Template figure = TempDataSave::GetGridBattleHeroPrefab(creature);
  StatusC& hero = spawnPlayerC->MakeHeroShell(figure, side, cell.Owner().Position() + kPlaceOnCell, creature->CSize);
  hero.Owner().SetParent(cell.Owner());
  hero.SetBattleFlyingNavMeshEnabled(false);
  hero.AutoReleaseSkill = true;
  // Leaves the hero where he is and only records the spot as the one to come back to.
  StandAt(hero, hero.Owner().LocalPosition());
  return hero;
}

void UnitManager::SpawnTroop(Rec<Creature> creature, MyGrid& cell, int count) {
  // A count of 0 means the creature's own Leader number, and at least one soldier comes: 0 with a
  // Leader of 3 gives 3, 0 with a Leader of 0 gives 1, and 5 gives 5.
  AddSoldiers(creature, cell, std::max(count == 0 ? creature->Leader : count, 1));
  RenewEventBuffs(cell);
  RefreshBonds();
}

// Adds soldiers to a troop that may already have grown. Unlike in SpawnTroop, a count of 0 adds
// nobody.
void UnitManager::FarmSpawnTroop(Rec<Creature> creature, MyGrid& cell, int count) {
  const size_t before = cell.Units.size();
  AddSoldiers(creature, cell, count);
  // Fresh soldiers have the right board level but only the base values of the upgrade level.
  // Copying from the front unit brings them the growth and the skills the troop has gained.
  for (size_t i = before; i < cell.Units.size(); ++i) TakeValuesAndSkills(*cell.Units[i], *cell.Units.front());
  RenewEventBuffs(cell);
}

void UnitManager::AddSoldiers(const Rec<Creature>& creature, MyGrid& cell, int count) {
  UnitList soldiers;
  // None is put on the cell until all are made, so each takes its board level from the units that
  // stood there before, or 1 on an empty cell.
  for (int i = 0; i < count; ++i) soldiers.push_back(MakeBoardSoldier(creature, cell));
  PutOnCell(cell, soldiers);
  View().ShowTroopLevelTip(cell);
}

// Shared by both sides and, like MakeBoardHero, without values. The caller still has to set them
// and put the unit on the cell.
StatusC& UnitManager::TakeSoldierOnto(MyGrid& cell, const Creature& creature, BattleTeam side) {
  StatusC& unit = spawnPlayerC->TakeSoldier(creature, side, cell.Owner().Position());
  unit.Owner().SetParent(cell.Owner());
  unit.SetBattleFlyingNavMeshEnabled(false);
  SpawnPlayerC::LetFight(unit);
  return unit;
}

StatusC& UnitManager::MakeBoardSoldier(const Rec<Creature>& creature, MyGrid& cell) {
  StatusC& unit = TakeSoldierOnto(cell, *creature, BattleTeam::BlueTeam);
  ApplyPlayerGridTroopLevel(*spawnPlayerC, creature, unit);
  unit.myLevel = cell.Units.empty() ? 1 : cell.Units.front()->myLevel;
  unit.skillWindow->InitCreatureSkill(unit, creature->Skill);
  // Comes last, since it recalculates the values from all that was set above and then fills the
  // health up.
  ApplyHeroLeaderBonus(unit, true);
  return unit;
}

void UnitManager::PutOnCell(MyGrid& cell, const UnitList& units) {
  if (units.empty()) return;
  for (const Ref<StatusC>& unit : units) RegisterSpawnUnit(cell, unit);
  // A hero keeps the place he was made at. For a troop the whole cell is laid out again, so
  // soldiers already there may shift to make room.
  units.front()->isHero ? SpawnHeros.push_back(units.front()) : SpreadOverCell(cell);
}

void UnitManager::SpreadOverCell(MyGrid& cell) {
  const int count = std::ssize(cell.Units);
  const std::vector<Vec3> places = Board().GetTroopPosition(TroopSlotCount(cell.Units.front()->quality, count));
  // With more units than places the count wraps round: with 3 places, the fourth and fifth units
  // share the first and second. Without any places all stand in the middle of the cell.
  for (int i = 0; i < count; ++i) StandAt(*cell.Units[i], places.empty() ? Vec3(0) : places[i % places.size()]);
}

// It comes back there after a battle.
void UnitManager::StandAt(StatusC& unit, Vec3 placeOnCell) {
  // Set before the position is read, because the start position is kept in world space and follows
  // from this one.
  unit.Owner().SetLocalPosition(placeOnCell);
  unit.StartPositoin = unit.Position();
  unit.StartAngle = unit.Owner().LocalAngles();
}

// Raises the whole troop by one board level and adds new soldiers. The first unit is the model: it
// alone grows, and the rest copy it, so all end equal. False means that the cell holds no troop or
// that it is at the top level already.
bool UnitManager::UplevelTroop(MyGrid& cell) {
  if (!cell.HoldsTroop() || cell.Units.front()->myLevel >= kTopBoardLevel) return false;
  StatusC& first = *cell.Units.front();
  // Remembers where the old soldiers end, since the two groups are treated differently below.
  const size_t before = cell.Units.size();
  // Raised before the new soldiers are made, because they read their level from this unit.
  ++first.myLevel;
  SpawnTroop(Tables().GetBaseCreatureDataByID(first.characterId), cell);
  // With a base Hp of 100 the first rise gives 150 and the second 225. A soldier added at the
  // second rise is made with 100 and reaches 225 only by the copy below.
  Grow(first);
  for (size_t i = 1; i < cell.Units.size(); ++i) {
    // Soldiers from before keep their own skill windows and take only the values, while newcomers
    // need the skills as well.
    i < before ? cell.Units[i]->CopyStatus(first) : TakeValuesAndSkills(*cell.Units[i], first);
  }
  RenewEventBuffs(cell);
  Game().vfxCreater->GetVfx(VfxCreater::LevelUpVfx, cell.Owner());
  View().ShowTroopLevelTip(cell);
  return true;
}

void UnitManager::ApplyHeroLeaderBonus(StatusC& unit, bool restoreFullHp) {
  // A copy, so that filtering leaves SpawnHeros as it is. The team test matters in the arena,
  // where heroes of both sides are in the list.
  UnitList heroes = SpawnHeros;
  std::erase_if(heroes, [&](Ref<StatusC> hero) { return !hero || hero->myTeam != unit.myTeam; });
  SpawnPlayerC::TakeBestOfLeaders(heroes, unit);
  unit.CalculateStatus();
  if (restoreFullHp) unit.curHp = unit.totalHData.Hp;
}

void UnitManager::RefreshPlayerGridLeaderBonus() {
  for (const Ref<StatusC>& unit : BoardUnits()) {
    // Health isn't filled up here, so a new hero on the board doesn't heal the troops.
    if (IsPlayersSoldier(*unit)) ApplyHeroLeaderBonus(*unit, false);
  }
}

void UnitManager::RefreshPlayerGridBattleUnitAttributeBonus() {
  for (const Ref<StatusC>& unit : BoardUnits()) {
    // Needed because the board's units include heroes and, in the arena, defenders.
    if (!IsPlayersSoldier(*unit)) continue;
    ApplyTeamBonuses(*unit);
    unit->CalculateStatus();
  }
}

void UnitManager::RegisterSpawnUnit(MyGrid& cell, Ref<StatusC> unit) {
  if (!unit) return;
  unit->SetBattleFlyingNavMeshEnabled(false);
  View().RegisterUnit(*unit);
  // The first unit also decides what the cell counts as, which UplevelTroop and the moving of
  // units check later.
  cell.SetUnit({unit}, unit->isHero ? CardType::Hero : CardType::Troop);
}

void UnitManager::UnregisterSpawnUnit(MyGrid& cell, Ref<StatusC> unit) {
  std::erase(cell.Units, unit);
  // The cell is released with its last unit; until then it keeps its card type.
  if (cell.Units.empty()) cell.RemoveUnit();
}

void UnitManager::UnregisterSpawnUnit(MyGrid& cell) { cell.RemoveUnit(); }

// A new list without empty references, so callers may use each unit untested and change cells
// while they walk it.
UnitList UnitManager::BoardUnits() const {
  UnitList all;
  for (const Ref<MyGrid>& cell : FilledCells()) all.insert(all.end(), cell->Units.begin(), cell->Units.end());
  std::erase_if(all, [](Ref<StatusC> unit) { return !unit; });
  return all;
}

}  // namespace ember
