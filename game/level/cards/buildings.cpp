/*
 * Gives buildings their effects on the board. Once a year TrigerYearBuildingEddect runs the yearly
 * types, which train the units beside them, add people to troops or pay gold. Altars and
 * cemeteries instead summon creatures through Summon, with numbers that their Set methods have
 * read per level. SetBuild has to come before the other work, as it sets the effect, the type and
 * the cell from which neighbours are found.
 */
#include "game/level/cards/buildings.h"

#include <algorithm>

#include "engine/object/types.h"
#include "game/combat/unit/status.h"
#include "game/level/cards/board.h"
#include "game/level/cards/board_look.h"
#include "game/level/level_parts.h"
#include "game/level/level_view.h"
#include "game/level/runs/migong_manager.h"
#include "game/level/units/unit_manager.h"
#include "game/level/units/vfx_creater.h"

namespace ember {
namespace {

const RegisterComponent<Building> kBuilding("Building");
const RegisterComponent<AltarBuilding> kAltar("AltarBuilding");
const RegisterComponent<CemeteryBuilding> kCemetery("CemeteryBuilding");

// The buildings that raise a percent of every unit beside them, for good.
struct Training {
  BuildType type;
  int BaseHData::* percent;
  std::string_view text;
  const char* picture;
  bool showsOnBuilding;
  // Tells the meter what one unit has gained.
  void (*record)(const BaseHData& before, const BaseHData& after);
};
// One row for each training building. YearEffect finds the row by type, so another such building
// needs only a row here and a place in kYearlyBuildings.
constexpr Training kTrainings[] = {
    {BuildType::Smithy, &BaseHData::Atk_P, "攻击+{0}%", VfxCreater::SmithVfx, true,
     [](auto& before, auto& after) { View().RecordYield(BuildType::Smithy, std::max(after.Atk - before.Atk, 0.f)); }},
    {BuildType::Forest, &BaseHData::Hp_P, "生命+{0}%", VfxCreater::FarmAddVfx, false,
     [](auto& before, auto& after) { View().RecordYield(BuildType::Forest, std::max(after.Hp - before.Hp, 0)); }},
    {BuildType::FaithTower, &BaseHData::AtkSpeed_P, "攻击速度+{0}%", VfxCreater::FarmAddVfx, false,
     [](auto&, auto&) {}},
};

// `qualifies` is a test of MyGrid, such as HoldsUnits or HoldsTroop, and cells that fail it are
// taken out.
Cells NeighboursOf(const Building& building, bool (MyGrid::*qualifies)() const) {
  Cells cells = Board().GetGroundCells4(building.BelongGrid);
  std::erase_if(cells, [&](const Ref<MyGrid>& cell) { return !(*cell.*qualifies)(); });
  return cells;
}

bool Train(const Building& building, const Training& rule) {
  const Cells cells = NeighboursOf(building, &MyGrid::HoldsUnits);
  for (const Ref<MyGrid>& cell : cells) {
    for (const Ref<StatusC>& unit : cell->Units) {
      const BaseHData before = unit->totalHData;
      // The percent is added to the base values, which is why it lasts, and it is cut to a whole
      // number: an effect of 7.5 adds 7. The totals follow only with CalculateStatus, so `before`
      // has to be copied ahead of it for the meter.
      unit->baseHData.*rule.percent += Truncate(building.effect);
      unit->CalculateStatus();
      rule.record(before, unit->totalHData);
    }
    View().ShowYearText(cell->Owner(), kOverCell, Format(rule.text, building.effect));
    ShowBoardEffect(rule.picture, rule.showsOnBuilding ? building.Owner() : cell->Owner());
  }
  return !cells.empty();
}

// A missing or unreadable entry, and one below `least`, reads as that.
std::array<int, kTopBoardLevel> NumbersByLevel(std::string_view text, char separator, int least) {
  std::vector<std::string> entries = Split(text, separator);
  // The list gets exactly one entry per level: surplus ones are cut off, and missing ones become
  // empty texts that read as `least`. With '|' and a least of 0, "3|x" gives 3 for level 1 and 0
  // for the levels above.
  entries.resize(kTopBoardLevel);
  std::array<int, kTopBoardLevel> numbers;
  for (size_t i = 0; i < numbers.size(); ++i) numbers[i] = std::max(TryParseInt(entries[i]).value_or(least), least);
  return numbers;
}

int OfLevel(const std::array<int, kTopBoardLevel>& numbers, int level) {
  // Levels start at 1 and the array at 0. A level outside the range uses the nearest end.
  return numbers[std::clamp(level, 1, kTopBoardLevel) - 1];
}

bool Summon(Building& building, Ref<StatusC> caster, int creatureId, int count, float strength, std::string_view text) {
  // An id of 0 means that nothing is summoned, and it is also what an altar gets for a level
  // without an entry. The text and the effect are shown only when at least one creature has really
  // appeared.
  if (!caster || creatureId <= 0) return false;
  if (Battle().SummonCreature(*caster, caster->Position(), creatureId, count, strength, 0).empty()) return false;
  ShowBoardText(building.Owner(), kOverBuilding, text);
  ShowBoardEffect(VfxCreater::FarmAddVfx, building.Owner());
  return true;
}

}  // namespace

void Building::SetBuild(float value, int level, BuildType type, Ref<MyGrid> cell) {
  effect = baseEffect = value;
  CurLevel = std::max(level, 1);
  buildType = type;
  // The id is the number of the type. It is what a save stores and later gives to SpawnBuild.
  buildId = static_cast<int>(type);
  BelongGrid = cell;
  SwitchBuildingMode();
}

void Building::SwitchBuildingMode() {
  // Models are listed by level, the first for level 1, and only the one of the current level is
  // shown.
  for (int level = 1; const Ref<Object>& model : BuildingModes) model->SetActive(level++ == CurLevel);
}

bool Building::LebelUp() {
  if (CurLevel >= kTopBoardLevel) return false;
  ++CurLevel;
  // Growth is linear: a base of 5 gives 10 at level 2 and 15 at level 3. At the top level nothing
  // changes and the result is false.
  effect += baseEffect;
  SwitchBuildingMode();
  ShowBoardEffect(VfxCreater::LevelUpVfx, BelongGrid->Owner());
  return true;
}

// The result tells whether the building had anything to work on. Types without a yearly effect
// return false.
bool Building::YearEffect() {
  if (buildType == BuildType::Farm) return FarmEffect();
  if (buildType == BuildType::Treasury) return TreasuryEffect();
  const auto training = std::ranges::find(kTrainings, buildType, &Training::type);
  return training != std::end(kTrainings) && Train(*this, *training);
}

bool Building::FarmEffect() {
  const Cells troops = NeighboursOf(*this, &MyGrid::HoldsTroop);
  for (const Ref<MyGrid>& troop : troops) {
    const int before = std::ssize(troop->Units);
    troop->AddPeople(Truncate(effect), true);
    // The meter counts new soldiers and not the people added: a troop that grows from 2 units to 3
    // records 1.
    View().RecordYield(BuildType::Farm, std::ssize(troop->Units) - before);
  }
  return !troops.empty();
}

bool Building::TreasuryEffect() {
  if (effect <= 0) return false;
  const int gold = Truncate(effect);
  Master().ChangeStone(gold);
  View().RecordYield(BuildType::Treasury, gold);
  View().ShowYearText(Owner(), kOverBuilding, fmt::format("金币+{}", gold));
  ShowBoardEffect(VfxCreater::FarmAddVfx, Owner());
  return true;
}

void AltarBuilding::SetAltarData(float strengthPerDeath, std::string_view summonConfig) {
  permanentStrengthPerDeath = strengthPerDeath;
  summonCreatureIds = NumbersByLevel(summonConfig, '|', 0);
}

bool AltarBuilding::BattleStartEffect() {
  // The stored percent becomes a factor, so 25 gives creatures of 1.25 strength. They appear at
  // the player's own unit.
  const float strength = 1 + permanentStrengthPercent / 100;
  return Summon(*this, Battle().playerStatus, OfLevel(summonCreatureIds, CurLevel), 1, strength, "祭坛召唤");
}

void CemeteryBuilding::SetCemeteryData(int creatureId, std::string_view summonCountConfig) {
  // A missing count reads as 1, so each level of a cemetery summons at least one creature.
  summonCreatureId = creatureId;
  cemeterySummonCounts = NumbersByLevel(summonCountConfig, ':', 1);
}

bool CemeteryBuilding::CemeteryEffect(Ref<StatusC> deadUnit) {
  // The fallen unit is the caster, so the creatures rise where it stood. Without one nothing
  // happens.
  return Summon(*this, deadUnit, summonCreatureId, OfLevel(cemeterySummonCounts, CurLevel), 1, "墓地召唤");
}

bool TrigerYearBuildingEddect() {
  bool hasWorked = false;
  for (const BuildType type : kYearlyBuildings) {
    // `|=` runs each building even after one has worked, where `||` would skip the rest. All
    // buildings of one type come before those of the next in kYearlyBuildings.
    for (const Ref<Building>& building : Armies().GetBuildings(type)) hasWorked |= building->YearEffect();
  }
  return hasWorked;
}

}  // namespace ember
