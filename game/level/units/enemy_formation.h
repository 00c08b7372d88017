// Who comes against the player, said without a scene: the troops of every year of a level, drawn from the monster
// pools, and one year's groups on the enemy's grid of three by three.
//
// A troop text reads "1001+5|2003+5": creature and count of each group.
#pragma once

#include <optional>
#include <set>
#include <string>
#include <string_view>
#include <vector>

#include "engine/base/fields.h"
#include "engine/base/geometry.h"

namespace ember {

struct Migong;

struct EnemyFormationGroup {
  int UnitId = 0;
  int UnitCount = 0;
  glm::ivec2 GridIndex{0};  // x 0 stands in front, y 2 at the top
  float Dif = 0;            // 0: the difficulty of the year
  bool IsBoss = false;
  std::string BossSkill;

  bool operator==(const EnemyFormationGroup&) const = default;
};
using EnemyFormation = std::vector<EnemyFormationGroup>;

// What random events have promised for the next formation.
struct NextEnemyFormationReplacement {
  std::vector<int> unitIdIncrements;  // one is drawn for each group
  float strengthMultiplier = 1;

  EMBER_FIELDS(unitIdIncrements, strengthMultiplier)
};
struct NextEnemyBossRule {
  int bossId = 0;
  float strengthMultiplier = 1;

  EMBER_FIELDS(bossId, strengthMultiplier)
};

// The troops of a level (enemy_library.cpp). Years are counted from 0.

struct TroopLibrary {
  std::vector<std::string> troops;  // a troop text for each year
  std::vector<float> difficulties;  // only a guard war has its own for each year
};
struct GroupSize {
  int groups = 0, units = 0;
};
GroupSize GroupSizeOfYear(int year);
// From the level's `TroopLib`. One that does not parse is logged, and gives an empty library.
TroopLibrary CurMonsStr(std::string_view configTroopLib, int years);
TroopLibrary CurWuJinMonsStr(const Migong& level);
float EnemyDifficulty(const TroopLibrary& library, int year, float levelDifficulty, float runFactor);

// A floor of the tower, counted from 1. Both log what is wrong with the level, and give none.
struct TowerEnemyConfig {
  int monsterLevel = 0;
  float difficulty = 0;
};
std::optional<TowerEnemyConfig> TowerEnemyConfigOf(const Migong& level, int layer);
std::optional<std::string> DrawTowerTroops(const Migong& level, int layer, int monsterLevel);

// One year's grid (enemy_formation.cpp). What is wrong with a text is logged and left out.

// "2001+1.5": a creature that exists, and its difficulty.
struct BossEntry {
  int id = 0;
  float difficulty = 0;
};
std::optional<BossEntry> ParseBossEntry(std::string_view text);
EnemyFormation BuildEnemyFormation(std::string_view troops, float difficulty);
// The boss in the middle, and around him the groups of "id+units+groups+difficulty|...".
EnemyFormation BuildBossFormation(std::string_view bossLib, std::string_view bossMonster, std::string_view bossSkill);

std::set<int> GetSpawnableRandomMonsterIds();
// The kind `increment` higher, of the same tier: in the creature's own race, or else in the next that has it.
std::optional<int> FindRandomEventEliteUnitId(int id, int increment, const std::set<int>& spawnable);
void ApplyReplacement(EnemyFormation& formation, const NextEnemyFormationReplacement& rule, float yearDifficulty);
// In a boss year the rule's boss takes the place of the year's; in another he joins on a free cell.
void ReplaceBoss(EnemyFormation& formation, const NextEnemyBossRule& rule);
void AddBoss(EnemyFormation& formation, const NextEnemyBossRule& rule, float yearDifficulty, std::string_view skills);

}  // namespace ember
