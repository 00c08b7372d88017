// The rules of troops and enemies that need no scene.
#include <gmock/gmock.h>

#include "engine/base/text.h"
#include "game/data/text_forms.h"
#include "game/level/units/enemy_formation.h"
#include "game/level/units/troop_rules.h"
#include "game/level/units/unit_manager.h"
#include "tests/game/support/tables.h"
#include "tests/support/support.h"

namespace ember {
namespace {

using namespace testing;

// Checks pure rules: how many places a troop gets and where they lie, how text becomes an enemy
// formation, and how level text becomes yearly or tower troops with a difficulty. The first two
// tests need no tables. The EnemyRules tests load them first, because unit ids are looked up
// there, and they watch the log, since bad entries are left out and reported instead of failing
// the call.
TEST(TroopRules, PlacesOnACellAndInRows) {
  const std::array<int, 3> slots[] = {{2, 12, 7}, {3, 12, 5}, {4, 12, 3}, {1, 12, 1}, {5, 12, 1}, {2, 4, 4}, {2, 0, 1}};
  for (const auto [quality, units, places] : slots) EXPECT_EQ(TroopSlotCount(quality, units), places) << quality;
  EXPECT_THAT(RowLengths(40, 15), ElementsAre(15, 15, 10));
  EXPECT_THAT(RowLengths(15, 15), ElementsAre(15));
  EXPECT_THAT(RowLengths(0, 15), IsEmpty());
  // A row is centred on x = 0: the first of three places at spacing 0.5 is (0 - 1) * 0.5 = -0.5,
  // and a lone place stays at 0.
  EXPECT_EQ(PlaceInRow(0, 3, 0.5f, -2), Vec3(-0.5f, 0, -2));
  EXPECT_EQ(PlaceInRow(0, 1, 0.5f, 1), Vec3(0, 0, 1));

  using enum FormationArea;
  const std::pair<float, FormationArea> areas[] = {{-1, Bottom}, {1, Bottom}, {2, Center}, {2.5f, Center}, {7, Top}};
  for (const auto [y, area] : areas) EXPECT_EQ(GetLeftFormationArea({5, y}), area) << y;
}

TEST(TroopRules, SummonsStandInAPatternOrScattered) {
  const Vec3 center(10, 1, 5);
  EXPECT_THAT(CalSumPosList(center, -1), IsEmpty());
  EXPECT_THAT(CalSumPosList(center, 2), ElementsAre(center - 0.35f * kRight, center + 0.35f * kRight));
  for (int count = 1; count <= 8; ++count) {
    // The set drops equal spots, so its size matches the count only if no two summons share one.
    std::set<std::pair<float, float>> different;
    for (const Vec3 place : CalSumPosList(center, count)) {
      different.emplace(place.x, place.z);
      EXPECT_LE(std::max(std::abs(place.x - center.x), std::abs(place.z - center.z)), 1.051f);
    }
    EXPECT_THAT(different, SizeIs(count));
  }
}

class EnemyRules : public Test {
 protected:
  EnemyRules() { LoadTables(); }

  // With x from 0 to 2, y * 3 + x differs for each cell, so (1,1) gives 4. A result equal to the
  // number of groups means that no cell is shared.
  static size_t CellsUsed(const EnemyFormation& formation) {
    std::set<int> cells;
    for (const EnemyFormationGroup& group : formation) cells.insert(group.GridIndex.y * 3 + group.GridIndex.x);
    return cells.size();
  }
  static std::set<int> IdsIn(const std::vector<std::string>& troopTexts) {
    std::set<int> ids;
    for (const std::string& group : Split(Join(troopTexts, "|"), '|')) ids.insert(ParseInts(group, '+').at(0));
    return ids;
  }

  LogCatcher log;
};

TEST_F(EnemyRules, ATroopTextFillsTheGridAndWhatIsWrongIsLeftOut) {
  const struct {
    std::string_view text;
    size_t groups;
    std::string_view logged;
  } cases[] = {
      {" ", 0, ""},
      {"1001+5|2001+0|3001+2", 2, ""},
      {"1001|2001+5", 1, "格式错误：1001"},
      {"77+5|2001+5", 1, "找不到部队配置：77"},
      {"1001+1|1001+2|1001+3|1001+4|1001+5|1001+6|1001+7|1001+8|1001+9|1002+1|x", 9, "未生成：1002+1"},
  };
  for (const auto& [text, groups, logged] : cases) {
    // A fresh catcher for each case keeps the reports of earlier cases out of the count below.
    const LogCatcher own;
    const EnemyFormation formation = BuildEnemyFormation(text, 0);
    EXPECT_THAT(formation, SizeIs(groups)) << text;
    EXPECT_EQ(CellsUsed(formation), groups) << text;
    // The bool serves as a size: exactly one report when a text is expected, otherwise none. A
    // group of zero units, 2001+0, goes silently.
    ASSERT_THAT(own.Problems(), SizeIs(!logged.empty())) << text;
    EXPECT_TRUE(logged.empty() || own.Has(logged)) << text;
  }
}

TEST_F(EnemyRules, ABossStandsInTheMiddleOfAtMostEightGroups) {
  // The boss and six groups of 1001 take seven of the nine cells, so three groups of 1003 cannot
  // all fit; the entry is reported once.
  EnemyFormation formation = BuildBossFormation("2207+1.5", "1001+4+6+0.5|1002+0+1+1|1003+3+3+2", "117+1");
  EXPECT_EQ(formation.at(0), (EnemyFormationGroup{2207, 1, {1, 1}, 1.5f, true, "117+1"}));
  EXPECT_EQ(CellsUsed(formation), 9u);
  EXPECT_THAT(formation.back(), FieldsAre(1003, 3, _, 2, false, ""));
  EXPECT_THAT(log.Problems(), ElementsAre(HasSubstr("未生成：1003+3+3+2")));

  ReplaceBoss(formation, {3208, 2});
  // Factors multiply across replacements, 1.5 * 2 * 3 = 9, while cell and closing text stay.
  ReplaceBoss(formation, {6209, 3});
  EXPECT_EQ(formation.at(0), (EnemyFormationGroup{6209, 1, {1, 1}, 9, true, "117+1"}));
  AddBoss(formation, {3208, 2}, 1, "");
  EXPECT_THAT(formation, SizeIs(9)) << "no cell is free";
  EXPECT_THAT(BuildBossFormation("77+1", "1001+4+1+1", ""), IsEmpty());
}

TEST_F(EnemyRules, AnEliteIsOfTheSameTierAndOfTheNextRaceThatHasOne) {
  // The thousands digit is the race, and the search wraps: after 7 comes 1, before 6. The hundreds
  // digit comes from the unit asked about, so 2201 with 2007 gives 2207.
  EXPECT_EQ(FindRandomEventEliteUnitId(7001, 6, {6007, 1007}), 1007);
  EXPECT_EQ(FindRandomEventEliteUnitId(7001, 6, {6007}), 6007);
  EXPECT_EQ(FindRandomEventEliteUnitId(2201, 6, {2007}), 2207);
  EXPECT_EQ(FindRandomEventEliteUnitId(2001, 6, {2008}), std::nullopt);
  EXPECT_EQ(FindRandomEventEliteUnitId(2001, 0, {2001}), std::nullopt);
}

TEST_F(EnemyRules, TheYearsOfALevelGrowAndKeepToTheirPools) {
  const TroopLibrary library = CurMonsStr("7#2#1#0", 24);
  EXPECT_THAT(library.troops.at(0), MatchesRegex("[0-9]+\\+5"));
  EXPECT_THAT(library.troops.at(23), MatchesRegex("([0-9]+\\+20\\|?){5}"));
  for (const int id : IdsIn(library.troops)) EXPECT_THAT(id % 1000, AnyOf(207, 208)) << "pools 6 and 7, never 8";
  // The last field, 0, adds no yearly growth, which leaves 2 * 1.5 * 2 = 6.
  EXPECT_FLOAT_EQ(EnemyDifficulty(library, 5, 1.5f, 2), 6);

  for (const int id : IdsIn(CurMonsStr("-3#0#0#0", 3).troops)) EXPECT_EQ(id % 1000, 1) << "the nearest pool";
  for (const char* nonsense : {"", "0", "a#0#0#0", "1#0#0#1"}) EXPECT_THAT(CurMonsStr(nonsense, 3).troops, IsEmpty());
}

TEST_F(EnemyRules, GuardWarAndTowerGoBySegments) {
  Migong level;
  level.MiGongID = 303;
  level.DiffcultId = 12;
  level.TroopLib = "5#1#1#0.1|10#2#2#0.2";
  const TroopLibrary war = CurWuJinMonsStr(level);
  // Year 4 is in the first segment, 1 + 0.1 * 4 = 1.4, and year 5 opens the second, 2 + 0.2 * 5 =
  // 3. Year 12 repeats the value of year 7, 3.4.
  for (const auto [year, difficulty] : {std::pair{4, 1.4f}, {5, 3.f}, {11, 4.2f}, {12, 3.4f}}) {
    EXPECT_FLOAT_EQ(EnemyDifficulty(war, year, 1, 1), difficulty) << year;
  }
  // Tower layers count from 1, so layer 3 gives 1 + 0.1 * 2 = 1.2; layer 0 gets the starting
  // value.
  for (const auto [layer, difficulty] : {std::pair{0, 1.f}, {3, 1.2f}, {7, 3.2f}, {12, 4.2f}}) {
    EXPECT_FLOAT_EQ(TowerEnemyConfigOf(level, layer)->difficulty, difficulty) << layer;
  }
  EXPECT_THAT(DrawTowerTroops(level, 2, 1), Optional(MatchesRegex(".201\\+5\\|.201\\+5")));
  level.MiGongID = 300;
  EXPECT_THAT(DrawTowerTroops(level, 0, 1), Optional(MatchesRegex(".001\\+5")));
  EXPECT_THAT(log.Problems(), IsEmpty());

  // A segment needs all four fields; with three, both readers give nothing.
  level.TroopLib = "5#1#1";
  EXPECT_FALSE(TowerEnemyConfigOf(level, 1));
  EXPECT_THAT(CurWuJinMonsStr(level).troops, IsEmpty());
}

}  // namespace
}  // namespace ember
