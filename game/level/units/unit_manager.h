// Brings units onto the board, and keeps who is fighting. Cards become units and buildings on cells; at a battle's
// start the units march out in rows and the year's enemies line up against them; the fallen are kept for a revival or
// go back to their pools; after the battle the field is cleared. The lists of the two sides are those of `Battle()`.
//
// A unit, cell or building that has been destroyed counts as absent wherever it is still listed.
#pragma once

#include <array>
#include <optional>
#include <string>
#include <string_view>
#include <vector>

#include "engine/base/ordered_map.h"
#include "engine/time/routine.h"
#include "game/combat/battle_scene.h"
#include "game/level/units/enemy_formation.h"

namespace ember {

class Building;
class MyGrid;
class SpawnPlayerC;
enum class BuildType;
struct Creature;
struct PvpGridSnapshot;

// Each side lines up in three areas, from the back of the picture to its front.
enum class FormationArea { Top, Center, Bottom };
inline constexpr std::array kFormationAreas{FormationArea::Top, FormationArea::Center, FormationArea::Bottom};
// Of a cell of the board, either side's.
FormationArea GetLeftFormationArea(Vec2 cellIndex);

struct UnitRow {
  FormationArea area = FormationArea::Center;
  int rowIndex = 0;  // its column times 100, and for the enemy the row's number within the column
  UnitList units;
};

class UnitManager : public Component {
 public:
  // Who is fighting (unit_registry.cpp).
  void RegisterBattleUnit(Ref<StatusC> unit, bool left);
  void RegisterBattleSummon(Ref<StatusC> unit, bool left, bool asBattleUnit);
  // It has died, or its time is up.
  void UnregisterBattleUnit(Ref<StatusC> unit, bool left);
  void RestoreRevivedBattleUnit(Ref<StatusC> unit);
  bool CanReviveBattleTroop(Ref<StatusC> unit, BattleTeam team) const;
  bool HasReviveableBattleTroop(BattleTeam team) const;
  // Answers how many are on their way back.
  int ReviveDeadBattleTroops(BattleTeam team, int amount);
  bool TeamHasResurrectionMagic(BattleTeam team) const;
  int GetAliveLeftSoldierCount() const;
  UnitList& AreaUnits(BattleTeam side, FormationArea area);

  // Units on the board (board_units.cpp). The cells alone tell who stands where.
  void SpawnHero(Rec<Creature> creature, MyGrid& cell);
  // A count of 0 is the creature's `Leader`.
  void SpawnTroop(Rec<Creature> creature, MyGrid& cell, int count = 0);
  // So many more of the troop that stands there: they get its values and skills, and all are laid out anew.
  void FarmSpawnTroop(Rec<Creature> creature, MyGrid& cell, int count);
  // A new group joins, and all grow by half. False at the top level.
  bool UplevelTroop(MyGrid& cell);
  void ApplyHeroLeaderBonus(StatusC& unit, bool restoreFullHp);
  void RefreshPlayerGridLeaderBonus();
  void RefreshPlayerGridBattleUnitAttributeBonus();
  void RegisterSpawnUnit(MyGrid& cell, Ref<StatusC> unit);
  void UnregisterSpawnUnit(MyGrid& cell, Ref<StatusC> unit);
  void UnregisterSpawnUnit(MyGrid& cell);
  // All of both sides that exist, heroes too.
  UnitList BoardUnits() const;

  // Buildings and moves (board_buildings.cpp).
  void SpawnBuild(int stratagemId, MyGrid& cell);
  bool UplevelBuilding(MyGrid& cell);
  void RegisterSpawnBuilding(MyGrid& cell, Ref<Building> building);
  void UnregisterSpawnBuilding(MyGrid& cell);
  // Those on the player's cells.
  std::vector<Ref<Building>> GetBuildings(BuildType type) const;
  // Onto an empty cell, or in exchange for the units of another. Only in the card phase.
  bool TryMoveGridUnits(Ref<MyGrid> source, Ref<MyGrid> target);
  static bool IsUnitGrid(Ref<MyGrid> cell);

  // A stored board of the arena (arena_units.cpp): clear the side, restore the buildings, then heroes and troops, and
  // give each unit its skills. These change the values of others too, so the stored values of all are kept last.
  void ClearPvpGridFormation(bool isAttacker);
  UnitList RestorePvpHero(const PvpGridSnapshot& entry, MyGrid& cell, bool isDefender);
  UnitList RestorePvpTroop(const PvpGridSnapshot& entry, MyGrid& cell, bool isDefender);
  Ref<Building> RestorePvpBuilding(const PvpGridSnapshot& entry, MyGrid& cell);
  void ApplyPvpSnapshot(StatusC& unit, const PvpGridSnapshot& entry);
  static void KeepStoredValues(StatusC& unit, const PvpGridSnapshot& entry);

  // The enemies of the year (enemy_years.cpp).
  bool EnsureBattleConfigLoaded();
  float GetCurrentEnemyDifficulty() const;
  // What a group's difficulty, where 0 is the year's, comes to in this run.
  float StrengthAt(float difficulty) const;
  // Draws once a year. True when somebody comes.
  bool PrepareEnemyFormationForCurrentRound();
  // Both change this year's formation if it is prepared, else the next one. False for values that make no sense.
  bool AddNextEnemyFormationReplacement(std::vector<int> unitIdIncrements, float strengthMultiplier);
  bool AddNextEnemyBossRule(int bossId, float strengthMultiplier);
  const std::vector<NextEnemyFormationReplacement>& QueuedReplacements() const {
    return nextEnemyFormationReplacements_;
  }
  const std::vector<NextEnemyBossRule>& QueuedBossRules() const { return nextEnemyBossRules_; }
  void RefreshEnemyPreview();
  // Those of the tower. Floors are counted from 1; the first two give none outside the tower.
  struct HuanJinEnemy {
    std::string troopData;  // a troop text, or of a boss "id+difficulty"
    float difficulty = 0;
    bool isElite = false;
    bool isBoss = false;
  };
  std::optional<float> TryGetHuanJinEnemyDifficulty(int layer) const;
  std::optional<HuanJinEnemy> TryCreateHuanJinEnemyTroopData(int layer) const;
  bool SetHuanJinEnemyBattleData(std::string troopData, float difficulty, bool isElite, bool isBoss);
  bool IsCurrentHuanJinBossBattle() const { return currentHuanJinEnemy.isBoss; }

  // Units that stand on no cell (enemy_units.cpp). A difficulty of 0 is the year's. The caller lists them.
  StatusC& SpawnTroop(Rec<Creature> creature, bool isEnemy, Vec3 place, float difficulty, bool isBoss = false,
                      std::string_view bossSkill = "");
  StatusC& SpawnHero(Rec<Creature> creature, Vec3 place);
  void ApplyHuanJinEliteMonster(StatusC& monster);

  // Lining up (rows.cpp).
  void SpawnFormation(bool isDefender);
  void SpawnRightFormation(const EnemyFormation& formation);

  // A battle (battle.cpp). When it cannot start, the three flags are set and nobody is listed.
  void BattleSpawn();
  // The result: 1 won, 2 lost, 0 when nobody is left, or while it is not over.
  bool BattleOver(int& result);
  // The units of the board are the caller's to put back.
  void ClearBattleInfo();
  Routine PlayPvpBattleStartVfx();

  EMBER_FIELDS(spawnPlayerC, columnSpacing, defaultRowSpacing, maxUnitsPerRow, spawnLeftCenterPoint,
               spawnRightCenterPoint, LeftSpawnArea_Top, LeftSpawnArea_Center, LeftSpawnArea_Bottom, RightSpawnArea_Top,
               RightSpawnArea_Center, RightSpawnArea_Bottom)

  UnitList SpawnHeros;     // of both sides
  UnitList battleSummons;  // the dead too, until the battle is cleared
  std::vector<UnitRow> unitRows, RightUnitRows;
  bool LeftFormationComplete = false, RightFormationComplete = false;
  bool BattleReadyComplete = false;

  TroopLibrary TroopLib;
  EnemyFormation preparedEnemyFormation;
  HuanJinEnemy currentHuanJinEnemy;

  Ref<SpawnPlayerC> spawnPlayerC;
  float columnSpacing = 0.5f;  // between neighbours in a row
  float defaultRowSpacing = 1;
  int maxUnitsPerRow = 15;
  // The centre points turn all rows of their side, and stand in for a missing area.
  Ref<Object> spawnLeftCenterPoint, spawnRightCenterPoint;
  Ref<Object> LeftSpawnArea_Top, LeftSpawnArea_Center, LeftSpawnArea_Bottom;
  Ref<Object> RightSpawnArea_Top, RightSpawnArea_Center, RightSpawnArea_Bottom;

 private:
  bool IsBattleSummon(Ref<StatusC> unit) const;
  void CacheReviveAreaUnitList(Ref<StatusC> unit);
  void RemoveUnitFromAreaLists(Ref<StatusC> unit);
  Routine ReturnDeadEnemyToPool(Ref<StatusC> unit);

  StatusC& TakeSoldierOnto(MyGrid& cell, const Creature& creature, BattleTeam side);
  StatusC& MakeBoardSoldier(const Rec<Creature>& creature, MyGrid& cell);
  StatusC& MakeBoardHero(const Rec<Creature>& creature, MyGrid& cell, BattleTeam side);
  void AddSoldiers(const Rec<Creature>& creature, MyGrid& cell, int count);
  void PutOnCell(MyGrid& cell, const UnitList& units);
  static void SpreadOverCell(MyGrid& cell);
  static void StandAt(StatusC& unit, Vec3 placeOnCell);
  void TriggerAltarDeathEffect();
  void TriggerAltarBattleStartEffect();
  void TriggerCemeteryEffect(StatusC& dead);

  bool PrepareYear();
  EnemyFormation BuildTowerFormation() const;
  void ApplyPromises();

  std::optional<Placement> AnchorOf(BattleTeam side, FormationArea area) const;
  std::vector<UnitRow> BuildRows(BattleTeam side, FormationArea area) const;
  void ClearSide(BattleTeam side);
  void MarchToRow(StatusC& unit, Vec3 place);
  void Enlist(StatusC& unit, const UnitRow& row);

  Routine BattleReady(bool hasDefenders);
  void ClearBattleSummons();

  std::array<UnitList, 6> areaUnits_;
  OrderedMap<Ref<StatusC>, UnitList*> reviveAreaUnitLists_;  // the fallen, each with the area that it left, if any
  UnitList marchingToRows_;

  std::optional<int> preparedYear_;  // counted from 0
  bool preparedIsBoss_ = false;
  std::vector<NextEnemyFormationReplacement> nextEnemyFormationReplacements_;
  std::vector<NextEnemyBossRule> nextEnemyBossRules_;
};

}  // namespace ember
