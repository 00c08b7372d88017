// Buildings on the board, what they do in a fight, and units that change cells.
#include <algorithm>

#include "engine/base/log.h"
#include "engine/base/number.h"
#include "game/combat/unit/status.h"
#include "game/data/tables/all_config_controller.h"
#include "game/level/cards/board.h"
#include "game/level/cards/buildings.h"
#include "game/level/cards/game_manager.h"
#include "game/level/level_parts.h"
#include "game/level/level_view.h"
#include "game/level/runs/temp_data_save.h"
#include "game/level/units/level_links.h"
#include "game/level/units/unit_manager.h"

namespace ember {
namespace {

// Borrowing the farm's model keeps a card without its own template playable. SpawnBuild still
// tests the object made from the result.
Template BuildingTemplate(const std::string& icon) {
  if (const Template own = FindTemplate("Prefabs/Building/" + icon)) return own;
  LogWarning("未找到建筑模型 Prefabs/Building/{}，暂时复用农场模型", icon);
  return FindTemplate("Prefabs/Building/nongchang");
}

// So every template needs only a plain building with its models.
template <class Special>
Special& ReplaceBuildingComponent(Object& object) {
  const Ref<Building> plain = object.Get<Building>();
  Special& special = *object.Add<Special>();
  // The models must be copied before the plain component is destroyed. The object needs a plain
  // Building to begin with, since it is read without a test.
  special.BuildingModes = plain->BuildingModes;
  Destroy(Ref<Component>(plain));
  return special;
}

// The card's value takes one of two ways. A cemetery or an altar passes 0 to SetBuild and gets the
// value through its own setter together with CardValue2; any other building hands it to SetBuild
// directly.
Building& SetUp(Object& object, const Rec<Stratagem>& card, MyGrid& cell) {
  const auto type = static_cast<BuildType>(card->StaId);
  const float value = ThisRun().GetStratagemCardValue(card);
  if (type == BuildType::Cemetery) {
    auto& cemetery = ReplaceBuildingComponent<CemeteryBuilding>(object);
    cemetery.SetBuild(0, 1, type, cell);
    // The cemetery takes a whole number, so a value of 2.7 counts as 2, while the altar keeps the
    // fraction.
    cemetery.SetCemeteryData(Truncate(value), card->CardValue2);
  } else if (type == BuildType::Altar) {
    auto& altar = ReplaceBuildingComponent<AltarBuilding>(object);
    altar.SetBuild(0, 1, type, cell);
    altar.SetAltarData(value, card->CardValue2);
  } else {
    object.Get<Building>()->SetBuild(value, 1, type, cell);
  }
  // Looked up only now, because the component may have been replaced above and a reference taken
  // earlier would point to the destroyed one.
  return *object.Get<Building>();
}

// Having no units isn't enough: a cell with a building has none either, but its card type tells.
bool IsEmpty(const MyGrid& cell) { return cell.CardType == CardType::NUll && cell.Units.empty(); }

}  // namespace

// All checks come before the building is registered, so on a failure the cell holds no new
// building and only the log tells of it. RestorePvpBuilding relies on this when it tests the cell
// afterwards.
void UnitManager::SpawnBuild(int stratagemId, MyGrid& cell) {
  const Rec<Stratagem> card = Tables().GetStratagem(stratagemId);
  if (!card || CardTypeOfKind(card->Kind) != CardType::Building) {
    return LogError("建筑配置不存在或不是建筑卡，StaId:{}", stratagemId);
  }
  const auto type = static_cast<BuildType>(stratagemId);
  // Only the kinds that work yearly, the cemetery and the altar have behaviour here; other
  // building cards are refused before anything is made.
  if (!WorksYearly(type) && type != BuildType::Cemetery && type != BuildType::Altar) {
    return LogError("尚未实现建筑卡，StaId:{}", stratagemId);
  }
  const Ref<Object> object = Instantiate(BuildingTemplate(card->CardIcon), {cell.Owner()});
  if (!object) return LogError("建筑模型加载失败，StaId:{} CardIcon:{}", stratagemId, card->CardIcon);

  // It casts the building's summons. Switched on, it would be a target.
  object->Add<StatusC>()->SetEnabled(false);
  Building& building = SetUp(*object, card, cell);
  RegisterSpawnBuilding(cell, building);
  View().ShowTroopLevelTip(cell);
}

// False means that the level didn't change, either because the cell holds no building or because
// the building refused. RestorePvpBuilding ends its loop on it.
bool UnitManager::UplevelBuilding(MyGrid& cell) {
  if (cell.CardType != CardType::Building) return false;
  const bool rose = cell.building->LebelUp();
  View().ShowTroopLevelTip(cell);
  return rose;
}

void UnitManager::RegisterSpawnBuilding(MyGrid& cell, Ref<Building> building) {
  LogMessage("RegisterSpawnBuilding");
  if (!cell.building) cell.SetBuilding(building);
}

// Clears only the cell's side. The building's object lives on unless the caller destroys it, and
// that has to happen before the reference is lost here.
void UnitManager::UnregisterSpawnBuilding(MyGrid& cell) {
  cell.building = {};
  cell.CardType = CardType::NUll;
}

std::vector<Ref<Building>> UnitManager::GetBuildings(BuildType type) const {
  std::vector<Ref<Building>> found;
  for (const Ref<MyGrid>& cell : FilledCells()) {
    const Ref<Building> building = cell->building;
    // Cells of the enemy are skipped, so a defender's altar in the arena doesn't answer to the
    // player's events.
    if (building && building->buildType == type && !IsEnemyCell(cell)) found.push_back(building);
  }
  return found;
}

void UnitManager::TriggerAltarDeathEffect() {
  // The altar component is used without a test, since SetUp gives one to each building of this
  // type.
  for (const auto& altar : GetBuildings(BuildType::Altar)) altar->Owner().Get<AltarBuilding>()->OnAllyDeath();
}

void UnitManager::TriggerAltarBattleStartEffect() {
  for (const auto& altar : GetBuildings(BuildType::Altar)) altar->Owner().Get<AltarBuilding>()->BattleStartEffect();
}

// Looks from the cell the dead unit belongs to, not from where it fell. A unit without a cell sets
// nothing off, and with two cemeteries next to its cell both take effect.
void UnitManager::TriggerCemeteryEffect(StatusC& dead) {
  const Ref<MyGrid> home = CellOf(dead);
  if (!home) return;
  for (const Ref<MyGrid>& neighbour : Board().GetGroundCells4(home)) {
    const Ref<Building> building = neighbour->building;
    if (const auto cemetery = building ? building->Owner().Get<CemeteryBuilding>() : nullptr) {
      cemetery->CemeteryEffect(dead);
    }
  }
}

bool UnitManager::IsUnitGrid(Ref<MyGrid> cell) { return cell && cell->HoldsUnits(); }

// Moves the units to an empty cell or swaps them with those of another cell. Buildings neither
// move nor give way, and outside the card phase nothing moves. On false nothing has changed.
bool UnitManager::TryMoveGridUnits(Ref<MyGrid> source, Ref<MyGrid> target) {
  if (!IsUnitGrid(source) || !target || source == target || source->building || target->building) return false;
  if (!Game().IsInPhase(GamePhase::CardUsage)) return false;
  if (!IsUnitGrid(target) && !IsEmpty(*target)) return false;

  source->ExchangeUnits(*target);
  for (const Ref<MyGrid>& cell : {source, target}) {
    for (const Ref<StatusC>& unit : cell->Units) {
      // After the exchange each unit still hangs on its old cell. Keeping the local placement
      // gives it the same spot on the new one: a unit at (0, 0, -0.5) stays at (0, 0, -0.5), now
      // measured from the other cell.
      unit->Owner().SetParent(cell->Owner(), Keep::LocalPlacement);
      // The unit doesn't move by this. It renews the stored start position, without which the unit
      // would return to its old cell after a battle.
      StandAt(*unit, unit->Owner().LocalPosition());
    }
  }
  View().MoveTroopLevelTip(*source, *target);
  return true;
}

}  // namespace ember
