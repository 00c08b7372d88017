// Buildings never fight. Most work once a year, before the fight, on the four cells beside them or on the purse. The
// altar and the cemetery summon in the fight.
#pragma once

#include <algorithm>
#include <array>
#include <string_view>
#include <vector>

#include "engine/object/object.h"
#include "game/level/cards/card_type.h"
#include "game/level/units/troop_rules.h"

namespace ember {

class MyGrid;
class StatusC;

// Those that work once a year, in this order. Their effect grows with their level.
inline constexpr BuildType kYearlyBuildings[] = {BuildType::Farm, BuildType::Smithy, BuildType::Forest,
                                                 BuildType::FaithTower, BuildType::Treasury};
constexpr bool WorksYearly(BuildType type) { return std::ranges::count(kYearlyBuildings, type) > 0; }

class Building : public Component {
 public:
  void SetBuild(float value, int level, BuildType type, Ref<MyGrid> cell);
  // False at the top level.
  bool LebelUp();
  void SwitchBuildingMode();
  // The number in its description.
  virtual float GetDetailEffectValue() const { return effect; }
  // Its year's work. False when there was nobody to work for.
  bool YearEffect();

  EMBER_FIELDS(BuildingModes)

  int CurLevel = 1;
  float effect = 0;      // `baseEffect` times the level
  float baseEffect = 0;  // the card's value
  BuildType buildType = BuildType::Farm;
  int buildId = 0;  // its card
  Ref<MyGrid> BelongGrid;
  std::vector<Ref<Object>> BuildingModes;  // one for each level

 private:
  bool FarmEffect();
  bool TreasuryEffect();
};

// Brings a creature to the hero's side when a fight starts, the stronger the more allies have fallen in this run.
class AltarBuilding : public Building {
 public:
  // `summonConfig`: the creature of each level, "6005|6006|6008".
  void SetAltarData(float strengthPerDeath, std::string_view summonConfig);
  bool BattleStartEffect();
  void OnAllyDeath() { permanentStrengthPercent += permanentStrengthPerDeath; }
  void RestorePermanentStrength(float value) { permanentStrengthPercent = value > 0 ? value : 0; }
  float GetDetailEffectValue() const override { return permanentStrengthPerDeath; }

  std::array<int, kTopBoardLevel> summonCreatureIds{};
  float permanentStrengthPerDeath = 0;
  float permanentStrengthPercent = 0;
};

// Raises creatures where a neighbour has fallen.
class CemeteryBuilding : public Building {
 public:
  // `summonCountConfig`: how many at each level, "1:2:3".
  void SetCemeteryData(int creatureId, std::string_view summonCountConfig);
  bool CemeteryEffect(Ref<StatusC> deadUnit);

  int summonCreatureId = 0;
  std::array<int, kTopBoardLevel> cemeterySummonCounts{1, 1, 1};
};

// Every building on the player's board does its year's work, kind by kind. False when none had any.
bool TrigerYearBuildingEddect();

}  // namespace ember
