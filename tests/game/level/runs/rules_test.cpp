// The rules of a run that need no scene.
#include <gmock/gmock.h>

#include <set>

#include "game/data/tables/all_config_controller.h"
#include "game/level/runs/army_texts.h"
#include "game/level/runs/boss_rewards.h"
#include "game/level/runs/map_spawner.h"
#include "game/level/runs/migong_manager.h"
#include "game/level/runs/temp_data_save.h"
#include "game/level/runs/waves.h"
#include "game/level/units/spawn_player.h"
#include "tests/game/support/new_player.h"

namespace ember {
namespace {

using namespace testing;

TEST(ArmyTexts, AreReadAndWrittenInTheirStoredForms) {
  for (const char* text : {"101+1+1;0;0|0;0;0", "101+0.75;102;0|1001+5+6;0;2001+1+1"}) {
    // Reading and writing again must give the same text, down to the 0 of an empty slot.
    EXPECT_EQ(RunFormationText(ParseRunFormation(text)), text);
  }
  // Before the bar stand three heroes, the first with his fraction, and after it three troop
  // slots. A 0 leaves a slot empty and does not move the others up.
  EXPECT_EQ(ParseRunFormation("101+0.75;102;0|1001+5+6;0;0"),
            (RunFormation{{101, 102, 0}, 0.75f, {{1001, 5, 6}, {}, {}}}));
  EXPECT_EQ(TroopHpsText({{}, {120, 80, 60}, {}}), ";120+80+60;;");
  EXPECT_THAT(ParseTroopHps(";120+80+60;;").at(1), ElementsAre(120, 80, 60));

  const OtherTroops bought{.bought = {{1003, 2, {90, 75}}}};
  EXPECT_EQ(OtherTroopsText(bought), "1003+2;|90+75;*");
  EXPECT_EQ(ParseOtherTroops("1003+2;|90+75;*"), bought);
  // Nothing is written as a lone star, yet an empty text is read as nothing too, so this form does
  // not always come back as it was.
  EXPECT_EQ(OtherTroopsText({}), "*");
  EXPECT_EQ(ParseOtherTroops(""), OtherTroops());

  // In turn: no text, no troops, a hero who is no number, two heroes instead of three, and a troop
  // with two numbers instead of three. Each must throw, not yield half an army.
  for (const char* damaged : {"", "101+1;0;0", "x+1;0;0|0;0;0", "101+1;0|0;0;0", "101+1;0;0|1001+5;0;0"}) {
    EXPECT_THROW(ParseRunFormation(damaged), Failure) << damaged;
  }
}

TEST(ArmyTexts, EveryTroopFieldsAtLeastOneSoldier) {
  // The quotient is rounded down, so 59 by 10 gives 5, and raised to 1 where it would be 0. A
  // divisor of 0 or below also gives 1.
  EXPECT_THAT((std::array{SoldiersFor(0, 10), SoldiersFor(19, 10), SoldiersFor(59, 10), SoldiersFor(50, 0),
                          SoldiersFor(50, -1)}),
              ElementsAre(1, 1, 5, 1, 1));
}

TEST(Stratagems, TheirValueTakesThePlaceOfEveryPairOfBraces) {
  // What stands between the braces does not matter. The value is cut to two decimals, 1.239 to
  // 1.24, and a brace that is never closed stays as text.
  const std::tuple<const char*, float, const char*> cases[] = {{"每年使相邻部队数量+{2}.", 3, "每年使相邻部队数量+3."},
                                                               {"{a}和{}", 2.5f, "2.5和2.5"},
                                                               {"{0} {1", 1.239f, "1.24 {1"},
                                                               {"", 1, ""}};
  for (const auto& [text, value, shown] : cases)
    EXPECT_EQ(TempDataSave::ReplaceStratagemDetailValue(text, value), shown);
}

TEST(PlayArea, IsARectangleWithoutItsCorners) {
  // The pairs are x and z. A place inside, such as (3, 4), stays put, and near a corner x is drawn
  // in while z may stay: (-30, 30) becomes (-7.88, 30). The height of 7 must pass through
  // unchanged.
  const std::pair<Vec2, Vec2> cases[] = {
      {{40, 0}, {31, 0}},          {{10, 30}, {9.8f, 30}},  {{-30, 30}, {-7.88f, 30}}, {{30, -30}, {8.4875f, -30}},
      {{-30, -30}, {-10.3f, -30}}, {{5, 99}, {-0.76f, 36}}, {{3, 4}, {3, 4}},
  };
  for (const auto& [place, nearest] : cases) {
    const Vec3 found = MiGongManager::CheckInBoundPos({place.x, 7, place.y});
    EXPECT_LT(glm::distance(found, Vec3(nearest.x, 7, nearest.y)), 0.001f) << place.x << " " << place.y;
  }
}

TEST(GuardWar, BeginsWithTwoFightsAndEndsWithTheBoss) {
  EXPECT_THAT(CalWuJinLevelSeq(2), ElementsAre(1, 1, 51));
  // The order is drawn by chance, so many runs are needed before the rules can count as kept.
  for (int run = 0; run < 200; ++run) {
    const std::vector<int> years = CalWuJinLevelSeq(30);
    ASSERT_THAT(years, AllOf(SizeIs(30), testing::Contains(51).Times(1), testing::Contains(6).Times(2),
                             Each(AnyOf(1, 5, 6, 11, 12, 51))));
    EXPECT_THAT((std::array{years[0], years[1], years.back()}), ElementsAre(1, 1, 51));
    EXPECT_THAT(std::span(years).first(7), Not(testing::Contains(6)));
    // Together with the two sixes in the whole run, this puts the second one in year 20 or later.
    EXPECT_THAT(std::span(years).first(19), testing::Contains(6).Times(Le(1)));
  }
}

TEST(EndlessField, AHeroLeadsEveryThirdWaveAndTheGroupsFollowTheirThresholds) {
  LogInNewPlayer();
  // A copy, so the changes below do not touch the table.
  Migong level = *Tables().GetMigongDataById(801);
  level.DiffcultId = 7;
  level.BossLib = "1*0.5";
  level.BossMonster = "2#1#1*0.25|4#2#2*0.25";
  std::vector<std::string> monsters, bosses;
  for (const EndlessWave& wave : CalWuJinStr(level, 2)) {
    monsters.push_back(wave.monsters);
    bosses.push_back(wave.boss);
    EXPECT_EQ(wave.boss.empty(), wave.bossSkills.empty());
  }
  // The first group serves up to its threshold, waves 1 and 2. The last group goes on past its own
  // threshold of 4, to the end of the run.
  EXPECT_THAT(monsters, ElementsAre("7001|7001+5+1", "7001|7001+5+2", "7002|7002+5+4", "7002|7002+5+5", "7002|7002+5+6",
                                    "7002|7002+5+7", "7002|7002+5+8"));
  EXPECT_THAT(bosses, ElementsAre("", "", "", EndsWith("+10"), "", "", EndsWith("+16")));

  std::set<int> heroes;
  // A thousand draws make it all but certain that each of the 19 heroes, 101 to 120 without 115,
  // comes up.
  for (int i = 0; i < 1000; ++i) heroes.insert(GetHeroBossId());
  EXPECT_THAT(heroes, AllOf(SizeIs(19), Each(AllOf(Ge(101), Le(120), Ne(115)))));
}

TEST(BossRewards, AreDrawnByWeight) {
  EXPECT_EQ(getBossRewardLst(""), "");
  for (int i = 0; i < 20; ++i) {
    // The second number is the weight of an entry, so the first one, with 0, is never drawn. In an
    // entry of type 1 the number after the plus is the amount.
    EXPECT_EQ(getBossRewardLst("2:0:3+1|1:5:12+300"), "1:12:300");
    // For type 2 the number after the plus is a weight within the entry: 3 has 0 and 4 has 9, so
    // it is always one piece of 4.
    EXPECT_EQ(getBossRewardLst("2:1:3+0%4+9"), "2:4:1");
    EXPECT_THAT(getBossRewardLst("3:1:2+1"), MatchesRegex("[3-6]:2:1"));
  }
}

TEST(KillGold, GoesByQualityAndBranch) {
  EXPECT_THAT(
      (std::array{SpawnPlayerC::SpRewardStone(5), SpawnPlayerC::SpRewardStone(10), SpawnPlayerC::SpRewardStone(150, 3),
                  SpawnPlayerC::SpRewardStone(305, 3), SpawnPlayerC::SpRewardStone(3005, 2)}),
      ElementsAre(90, 5, 30, 90, 5));
}

TEST(PassedLevels, AreListedOnce) {
  // Whole entries are compared and not parts of the text: "112" contains "12" but does not count
  // as it.
  EXPECT_THAT((std::array{MiGongManager::SetAreadyPass("", 12), MiGongManager::SetAreadyPass("11|12", 12),
                          MiGongManager::SetAreadyPass("112", 12)}),
              ElementsAre("12", "11|12", "112|12"));
}

TEST(MergedSkills, KeepTheirOrderAndTakeTheHigherLevel) {
  const auto skill = [](int id, int level) {
    const auto row = New(Skills{});
    row->ID = id;
    row->Level = level;
    return row;
  };
  std::vector<std::pair<int, int>> merged;
  for (const Rec<Skills>& row :
       MapSpawner::mergeSkill({skill(1, 2), skill(2, 2)}, {skill(3, 1), skill(1, 3), skill(2, 1)})) {
    merged.emplace_back(row->ID, row->Level);
  }
  EXPECT_THAT(merged, ElementsAre(Pair(1, 3), Pair(2, 2), Pair(3, 1)));
}

TEST(StartingSkills, ComeFromTheLeadersSlotsTwoOfEachHelperAndWhatHeWears) {
  LogInNewPlayer();
  const auto hero = [](int id, const char* own, const char* slots) {
    Tables().GetBaseCreatureDataByID(id)->Skill = own;
    const auto record = New(PlayerHeroData{});
    record->heroId = id;
    record->skills = slots;
    return record;
  };
  const char* const nine = "0+1|130+1|0+1|0+0|0+0|0+0|0+0|0+0|0+2";
  const HeroList heroes{hero(121, "301+1|0+0|302+1", "999+2|110+1|302+0"),
                        hero(102, "311+1|0+0|312+1|0+0|0+0|0+0|0+0|0+0|313+1", nine), hero(103, "301+1", "0+5"),
                        hero(104, "331+1", "0+1")};
  for (const char* skill : {"575+3", "", "575+4", "120+1"})
    heroes[0]->equipList.push_back(New(PlayerItemData{.skill = skill}));
  // What the leader wears comes first, and of the two 575 the earlier stays. Skill 301 stands
  // once, at the 5 from the slot of hero 103. Hero 102 gives his first and ninth slot but neither
  // 130 nor 312, the 302 at level 0 is dropped, and the fourth hero adds nothing.
  EXPECT_EQ(TempDataSave::GetLvLimitUseSkill(heroes, TempDataSave::GetHeroEquipSkill(*heroes[0])),
            "575+3|301+5|110+1|311+1|313+2|120+1");
  EXPECT_EQ(TempDataSave::GetLvLimitUseSkill({}, {}), "");
}

TEST(HeroExperience, RaisesLevelsUpToThePlayersCap) {
  LogInNewPlayer();
  PlayerHeroData hero;
  hero.heroLv = 1;
  // Exactly enough for levels 1 and 2 with 3 left over, so the hero must stand at level 3 with 3.
  MiGongManager::CalOneHeroExp(hero, MiGongManager::GetMaxExpByLv(1) + MiGongManager::GetMaxExpByLv(2) + 3);
  EXPECT_THAT(std::pair(hero.heroLv, hero.heroExp), Pair(3, 3));
  // Far more than all levels need, and with the 3 already held more than an int can hold. The hero
  // must stop at the cap with its experience full.
  MiGongManager::CalOneHeroExp(hero, INT_MAX);
  const int cap = MiGongManager::GetHeroMaxLv();
  EXPECT_THAT(std::pair(hero.heroLv, hero.heroExp), Pair(cap, MiGongManager::GetMaxExpByLv(cap)));
}

}  // namespace
}  // namespace ember
