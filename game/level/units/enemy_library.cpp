// The troops of all years of a level. Each mode has its own form of `TroopLib`:
//
//   campaign, dungeons   pool level # hundreds added to the ids # spread of the level # 0
//   guard war, tower     segments joined by "|":   bound # pool level # difficulty # what a year or floor adds to it
#include <algorithm>

#include "engine/base/log.h"
#include "engine/base/number.h"
#include "engine/base/random.h"
#include "engine/base/text.h"
#include "game/data/tables/all_config_controller.h"
#include "game/level/units/enemy_formation.h"

namespace ember {
namespace {

// Indexed by the year from 0; years past the end keep the last entry, so year 30 still brings five
// groups of 20. The largest number of groups is five, which leaves free cells on a grid of nine.
constexpr GroupSize kGroupSizes[] = {{1, 5},  {2, 5},  {3, 5},  {3, 5},  {4, 5},  {4, 6},  {4, 8},  {4, 8},
                                     {4, 9},  {4, 9},  {4, 12}, {4, 12}, {4, 12}, {5, 10}, {5, 10}, {5, 10},
                                     {5, 12}, {5, 12}, {5, 15}, {5, 15}, {5, 20}, {5, 20}};
constexpr int kTopPool = 8;
constexpr int kTopPoolOfCampaign = 7;
constexpr float kHarderEachYear = 0.2f;

using Pools = OrderedMap<int, std::vector<int>>;

// Where the groups of a year come from.
struct Source {
  int level = 1;
  int spread = 0;
  int topLevel = kTopPool;
  int idOffset = 0;
};

struct Segment {
  int bound = 0;
  int level = 1;
  float difficulty = 0;
  float step = 0;
};

// A third stay, a third go up by the spread and a third down.
int DrawPoolLevel(const Source& source) {
  // Without a spread the level is returned as it stands, not held to topLevel. With level 7,
  // spread 1 and a top of 7 a draw upwards gives 8 and is cut back to 7, so the results are 7 and
  // 6.
  if (source.spread <= 0 || source.level <= 0) return source.level;
  if (RandomFloat(0, 1) < 0.33f) return std::min(source.level, source.topLevel);
  return std::min(source.level + (RandomFloat(0, 1) < 0.5f ? source.spread : -source.spread), source.topLevel);
}

const std::vector<int>& NearestPool(const Pools& pools, int level) {
  const auto distance = [&](const auto& pool) {
    // An empty pool counts as farthest away, so it loses to one that has creatures. The difference
    // is taken in 64 bits, as two ints far apart would overflow.
    return pool.second.empty() ? INT64_MAX : std::abs(int64_t{pool.first} - level);
  };
  // Needs at least one entry in the map, since the result is dereferenced. On a tie the first in
  // the map's order wins. The returned reference points into pools and lives no longer than they
  // do.
  const auto& [nearest, ids] = *std::ranges::min_element(pools, {}, distance);
  if (nearest != level) LogOnce(fmt::format("[UnitManager] 怪物池不存在或为空：等级={}，改用等级 {}", level, nearest));
  return ids;
}

std::vector<int> DrawCreatures(const Pools& pools, const Source& source, int count) {
  std::vector<int> ids;
  for (int i = 0; i < count; ++i) {
    const std::vector<int>& pool = NearestPool(pools, DrawPoolLevel(source));
    ids.push_back(source.idOffset + pool.at(RandomInt(0, std::ssize(pool))));
  }
  return ids;
}

std::string TroopText(const std::vector<int>& ids, int units) {
  std::vector<std::string> groups;
  for (const int id : ids) groups.push_back(fmt::format("{}+{}", id, units));
  return Join(groups, "|");
}

std::string DrawYear(const Pools& pools, const Source& source, int year) {
  const GroupSize size = GroupSizeOfYear(year);
  return TroopText(DrawCreatures(pools, source, size.groups), size.units);
}

// The last digit of the level's id names the tier of its troops.
Source SourceOf(const Migong& level, int poolLevel) {
  // A level id of 23 ends in 3, which adds 200 to the drawn ids. Above pool level 1 the draw may
  // also go one level up or down.
  return {.level = poolLevel, .spread = poolLevel > 1, .idOffset = (level.MiGongID % 10 - 1) * 100};
}

// Empty when one does not parse.
std::vector<Segment> ParseSegments(std::string_view text) {
  std::vector<Segment> segments;
  for (const std::string& piece : Split(text, '|')) {
    const std::vector<std::string> fields = Split(piece, '#');
    // One bad segment discards them all, as the callers tell failure by an empty list.
    if (fields.size() != 4) return {};
    const auto bound = TryParseInt(fields[0]), level = TryParseInt(fields[1]);
    const auto difficulty = TryParseFloat(fields[2]), step = TryParseFloat(fields[3]);
    if (!bound || !level || !difficulty || !step) return {};
    segments.push_back({*bound, *level, *difficulty, *step});
  }
  return segments;
}

// The first whose bound is not passed, else the last.
const Segment& SegmentFor(const std::vector<Segment>& segments, int number) {
  // The search stops before the last segment, so that one comes back when no earlier bound fits;
  // the list must not be empty. With bounds 5, 10 and 20, number 7 gives the second and 25 the
  // third.
  return *std::find_if(segments.begin(), segments.end() - 1, [&](const Segment& one) { return number <= one.bound; });
}

TroopLibrary NoLibrary(std::string_view text) {
  LogOnce(fmt::format("[UnitManager] TroopLib 无法解析：{}", text));
  return {};
}

}  // namespace

GroupSize GroupSizeOfYear(int year) { return kGroupSizes[std::clamp<int>(year, 0, std::ssize(kGroupSizes) - 1)]; }

TroopLibrary CurMonsStr(std::string_view configTroopLib, int years) {
  const std::vector<std::string> fields = Split(configTroopLib, '#');
  if (fields.size() < 4) return NoLibrary(configTroopLib);
  const auto level = TryParseInt(fields[0]), hundreds = TryParseInt(fields[1]), spread = TryParseInt(fields[2]);
  if (!level || !hundreds || !spread || fields[3] != "0") return NoLibrary(configTroopLib);

  const Pools pools = Tables().GetMonsPollDict();
  TroopLibrary library;
  for (int year = 0; year < years; ++year) {
    // The difficulties stay empty here, so EnemyDifficulty falls through to its formula.
    library.troops.push_back(DrawYear(pools, {*level, *spread, kTopPoolOfCampaign, *hundreds * 100}, year));
  }
  return library;
}

TroopLibrary CurWuJinMonsStr(const Migong& level) {
  const std::vector<Segment> segments = ParseSegments(level.TroopLib);
  if (segments.empty()) return NoLibrary(level.TroopLib);

  const Pools pools = Tables().GetMonsPollDict();
  TroopLibrary library;
  for (int year = 0; year < level.DiffcultId; ++year) {
    // Bounds count years from 1, the loop from 0. The step is multiplied by the year of the level,
    // not of the segment: difficulty 2 and step 0.1 give 2.5 in year 5.
    const Segment& segment = SegmentFor(segments, year + 1);
    library.difficulties.push_back(segment.difficulty + segment.step * year);
    library.troops.push_back(DrawYear(pools, SourceOf(level, segment.level), year));
  }
  return library;
}

float EnemyDifficulty(const TroopLibrary& library, int year, float levelDifficulty, float runFactor) {
  // A difficulty from the library is returned without the level's and the run's factors. Otherwise
  // year 3 with a level difficulty of 1.5 and a run factor of 2 gives 1.6 * 1.5 * 2 = 4.8.
  if (year >= 0 && year < std::ssize(library.difficulties)) return library.difficulties[year];
  return (1 + kHarderEachYear * year) * levelDifficulty * runFactor;
}

std::optional<TowerEnemyConfig> TowerEnemyConfigOf(const Migong& level, int layer) {
  const std::vector<Segment> segments = ParseSegments(level.TroopLib);
  if (segments.empty()) {
    LogError("[UnitManager] 幻境 TroopLib 无法解析：{}", level.TroopLib);
    return std::nullopt;
  }
  layer = std::max(layer, 1);
  const Segment& segment = SegmentFor(segments, layer);
  const float difficulty = segment.difficulty + segment.step * (layer - 1);
  if (difficulty <= 0) return std::nullopt;
  return TowerEnemyConfig{segment.level, difficulty};
}

std::optional<std::string> DrawTowerTroops(const Migong& level, int layer, int monsterLevel) {
  Source source = SourceOf(level, monsterLevel);
  // For a level id that ends in 0 the offset would be -100, which would push the drawn ids below
  // those of the pools.
  source.idOffset = std::max(source.idOffset, 0);
  const GroupSize size = GroupSizeOfYear(layer - 1);
  const std::vector<int> ids = DrawCreatures(Tables().GetMonsPollDict(), source, size.groups);
  for (const int id : ids) {
    // One missing creature refuses the whole floor, so that the caller gets either all groups or
    // none.
    if (Tables().GetBaseCreatureDataByID(id)) continue;
    LogError("[UnitManager] 幻境随机怪物不存在：ID={}，等级池={}", id, monsterLevel);
    return std::nullopt;
  }
  return TroopText(ids, size.units);
}

}  // namespace ember
