/*
 * Turns the troop and boss texts of a level into groups on the enemy's grid, and changes a built
 * formation for random events. Both builders take cells from the back of one shuffled list, so two
 * groups do not land on the same cell; a boss is set down before that list is made, which keeps
 * the middle out of it. A bad entry among the troops or the escort costs that entry, while a full
 * grid ends the text. The changes work in place on the caller's formation, guided by the IsBoss
 * mark of its groups.
 */
#include "game/level/units/enemy_formation.h"

#include <algorithm>

#include "engine/base/log.h"
#include "engine/base/number.h"
#include "engine/base/random.h"
#include "engine/base/text.h"
#include "game/data/tables/all_config_controller.h"
#include "game/data/text_forms.h"

namespace ember {
namespace {

constexpr int kGridSide = 3;
constexpr glm::ivec2 kMiddle{1, 1};
constexpr int kRaces = 7;

using GridCells = std::vector<glm::ivec2>;

bool Exists(int creatureId) { return static_cast<bool>(Tables().GetBaseCreatureDataByID(creatureId)); }

GridCells FreeCells(const EnemyFormation& formation) {
  GridCells cells;
  for (int y = 0; y < kGridSide; ++y) {
    for (int x = 0; x < kGridSide; ++x) cells.emplace_back(x, y);
  }
  for (const EnemyFormationGroup& group : formation) std::erase(cells, group.GridIndex);
  return cells;
}

// To be taken from the back.
GridCells ShuffledFreeCells(const EnemyFormation& formation) {
  GridCells cells = FreeCells(formation);
  for (int n = std::ssize(cells); n > 1; --n) std::swap(cells[n - 1], cells[RandomInt(0, n)]);
  std::ranges::reverse(cells);
  return cells;
}

// On the next of the cells. False when none is left.
bool Place(EnemyFormation& formation, GridCells& cells, int id, int count, float difficulty) {
  if (cells.empty()) return false;
  formation.push_back({id, count, cells.back(), difficulty});
  cells.pop_back();
  return true;
}

// An entry with too few or too many fields gives so many empty ones, of which none parses.
std::vector<std::string> Fields(std::string_view entry, size_t count) {
  std::vector<std::string> fields = Split(entry, '+');
  return fields.size() == count ? fields : std::vector<std::string>(count);
}

// The cells are listed once, so with the boss in the middle eight are left for all entries
// together. An entry "1001+5+3+1.5" asks for three groups of five, each on its own cell. When the
// cells run out halfway, the groups already placed stay and the rest of the text is dropped.
void AddEscort(EnemyFormation& formation, std::string_view bossMonster) {
  GridCells cells = ShuffledFreeCells(formation);
  for (const std::string& entry : Split(bossMonster, '|')) {
    const std::vector<std::string> fields = Fields(entry, 4);
    const auto id = TryParseInt(fields[0]), units = TryParseInt(fields[1]), groups = TryParseInt(fields[2]);
    const auto difficulty = TryParseFloat(fields[3]);
    if (!id || !units || !groups || !difficulty) {
      LogError("[UnitManager] BossMonster 格式错误：{}", entry);
      continue;
    }
    if (*units <= 0 || *groups <= 0) continue;
    if (!Exists(*id)) {
      LogError("[UnitManager] BossMonster 找不到部队配置：{}", *id);
      continue;
    }
    for (int i = 0; i < *groups; ++i) {
      if (!Place(formation, cells, *id, *units, *difficulty)) {
        return LogWarning("[UnitManager] BOSS回合队伍超过九宫格剩余位置，未生成：{}", entry);
      }
    }
  }
}

}  // namespace

std::optional<BossEntry> ParseBossEntry(std::string_view text) {
  const std::vector<std::string> fields = Fields(text, 2);
  const auto id = TryParseInt(fields[0]);
  const auto difficulty = TryParseFloat(fields[1]);
  if (!id || !difficulty || !Exists(*id)) return std::nullopt;
  return BossEntry{*id, *difficulty};
}

EnemyFormation BuildEnemyFormation(std::string_view troops, float difficulty) {
  EnemyFormation formation;
  if (Trim(troops).empty()) return formation;
  GridCells cells = ShuffledFreeCells(formation);
  for (const std::string& entry : Split(troops, '|')) {
    const std::vector<std::string> fields = Fields(entry, 2);
    const auto id = TryParseInt(fields[0]), count = TryParseInt(fields[1]);
    if (!id || !count) {
      LogError("[UnitManager] TroopLib 敌方部队格式错误：{}", entry);
    } else if (*count <= 0) {
      // A count of 0 or less is passed over without a log and takes no cell.
      continue;
    } else if (!Exists(*id)) {
      LogError("[UnitManager] TroopLib 找不到部队配置：{}", *id);
    } else if (!Place(formation, cells, *id, *count, difficulty)) {
      LogWarning("[UnitManager] 当前回合敌方部队组超过九宫格上限，未生成：{}", entry);
      // The tenth group to be placed finds no cell, and later entries would fare no better.
      break;
    }
  }
  return formation;
}

EnemyFormation BuildBossFormation(std::string_view bossLib, std::string_view bossMonster, std::string_view bossSkill) {
  const std::optional<BossEntry> boss = ParseBossEntry(bossLib);
  if (!boss) {
    LogError("[UnitManager] BossLib 格式错误或找不到BOSS配置：{}", bossLib);
    return {};
  }
  EnemyFormation formation{{boss->id, 1, kMiddle, boss->difficulty, true, std::string(bossSkill)}};
  if (!IsEmptyList(Trim(bossMonster))) AddEscort(formation, bossMonster);
  return formation;
}

std::set<int> GetSpawnableRandomMonsterIds() {
  std::set<int> ids;
  for (const auto& [level, pool] : Tables().GetMonsPollDict()) ids.insert(pool.begin(), pool.end());
  return ids;
}

// The pools hold only the lowest tier.
std::optional<int> FindRandomEventEliteUnitId(int id, int increment, const std::set<int>& spawnable) {
  if (increment <= 0) return std::nullopt;
  // The hundreds digit is the tier, taken off for the search and put back at the end. With id 2103
  // and increment 2 the tier is 100 and the first candidate 2005; if a pool has 2005 and creature
  // 2105 exists, the answer is 2105.
  const int tier = id / 100 % 10 * 100;
  int candidate = ClampedSum(id - tier, increment);
  for (int tries = 0; tries < kRaces; ++tries, candidate += 1000) {
    // The thousands stand for the race and run from 1 to 7, so 8005 becomes 1005. Starting from
    // 6005 the seven tries are 6005, 7005, 1005 and so on to 5005, each race once.
    if (candidate >= (kRaces + 1) * 1000) candidate = candidate % 1000 + 1000;
    if (spawnable.contains(candidate) && Exists(candidate + tier)) return candidate + tier;
  }
  return std::nullopt;
}

void ApplyReplacement(EnemyFormation& formation, const NextEnemyFormationReplacement& rule, float yearDifficulty) {
  // This is true for an empty formation too, so the rule then has no effect.
  if (std::ranges::all_of(formation, &EnemyFormationGroup::IsBoss)) {
    return LogMessage("[UnitManager] 下一波没有可替换的普通怪物格子，已跳过随机事件替换效果。");
  }
  const std::set<int> spawnable = GetSpawnableRandomMonsterIds();
  for (EnemyFormationGroup& group : formation) {
    if (group.IsBoss) continue;
    const int increment = rule.unitIdIncrements[RandomInt(0, std::ssize(rule.unitIdIncrements))];
    if (const auto elite = FindRandomEventEliteUnitId(group.UnitId, increment, spawnable)) {
      group.UnitId = *elite;
      // A Dif of 0 stands for the year's difficulty, and multiplying it would lose the rule, so
      // the year's value is put in first. With 1.4 for the year and a multiplier of 1.5 the group
      // gets 2.1, and a second rule builds on that.
      group.Dif = (group.Dif > 0 ? group.Dif : yearDifficulty) * rule.strengthMultiplier;
    } else {
      LogMessage("[UnitManager] 未找到可生成的精英怪：原怪物 ID={}，ID 增量={}。", group.UnitId, increment);
    }
  }
}

void ReplaceBoss(EnemyFormation& formation, const NextEnemyBossRule& rule) {
  // The cell, the skills and the IsBoss mark stay those of the old boss. With two rules the last
  // id wins, while both multipliers count.
  const auto boss = std::ranges::find_if(formation, &EnemyFormationGroup::IsBoss);
  if (boss == formation.end()) return LogWarning("[UnitManager] BOSS回合未找到原 BOSS，已跳过随机事件 BOSS 替换效果。");
  boss->UnitId = rule.bossId;
  boss->Dif *= rule.strengthMultiplier;
}

void AddBoss(EnemyFormation& formation, const NextEnemyBossRule& rule, float yearDifficulty, std::string_view skills) {
  const GridCells cells = FreeCells(formation);
  if (cells.empty()) return LogMessage("[UnitManager] 下一波敌方九宫格没有空位，已跳过随机事件额外 BOSS 生成。");
  const glm::ivec2 cell = cells[RandomInt(0, std::ssize(cells))];
  formation.push_back({rule.bossId, 1, cell, yearDifficulty * rule.strengthMultiplier, true, std::string(skills)});
}

}  // namespace ember
