// Loading, look-ups, draws and equipment, mostly on small tables of the tests' own.
#include <gmock/gmock.h>

#include <map>

#include "game/core/build_settings.h"
#include "game/data/tables/table_set.h"
#include "game/data/text_forms.h"
#include "tests/game/support/tables.h"
#include "tests/support/support.h"

namespace ember {
namespace {

using testing::ElementsAre;
using testing::IsEmpty;

// How often each result comes in so many draws.
std::map<int, int> Tally(int draws, const std::function<int()>& draw) {
  // The map starts a new result at zero and sorts its keys, so expectations list results from the
  // smallest up. A result that never came has no entry, which lets ElementsAre also prove that
  // nothing else was drawn.
  std::map<int, int> counts;
  for (int i = 0; i < draws; ++i) ++counts[draw()];
  return counts;
}

// Both bounds are exclusive: About(2, 500) accepts 401 to 599 draws of the result 2.
auto About(int result, int count) {
  return testing::Pair(result, testing::AllOf(testing::Gt(count * 0.8), testing::Lt(count * 1.2)));
}

TEST(TextForms, RewardListsSkipEmptyPiecesAndRefuseBrokenOnes) {
  // Empty pieces between or beside the bars are dropped, and so is a fourth field: 4:1002:1:9
  // comes back as 4:1002:1.
  EXPECT_EQ(RewardListText(ParseRewardList("|1:11:50||4:1002:1:9|")), "1:11:50|4:1002:1");
  // A missing or empty count reads as 1 here, while 1:11 without its count throws below, so the
  // leading number decides whether a count may be left out.
  EXPECT_EQ(RewardListText(ParseRewardList("3:905|5:301:|2:101:2")), "3:905:1|5:301:1|2:101:2");
  EXPECT_THAT(ParseRewardList("0"), IsEmpty());
  EXPECT_THROW(ParseRewardList("1:11"), Failure);
  EXPECT_THROW(ParseRewardList("1:11:many"), Failure);
  // Groups are parted by # and counted from 0. An index past the last group gives an empty text
  // instead of a failure.
  EXPECT_EQ(RewardGroup("1:12:5#1:11:2", 1), "1:11:2");
  EXPECT_EQ(RewardGroup("1:12:5", 1), "");
}

TEST(TextForms, ASkillListHoldsWhatIsLearntAndItsSlotsKeepTheirPlaces) {
  const LogCatcher log;
  // Entries of level 0 are dropped, a third number is cut off, and a piece that cannot be read is
  // logged and skipped without spoiling the rest.
  EXPECT_EQ(SkillListText(ParseSkillList("501+1|0+0|520+0|x|101+2+7")), "501+1|101+2");
  EXPECT_TRUE(log.Has("技能配置格式错误，已跳过：x"));
  // Here the position of an entry matters, so an unreadable or empty piece becomes 0+0 instead of
  // moving the later slots forward. Entries of level 0 stay as well.
  EXPECT_EQ(SkillListText(ParseSkillSlots("501+1|x|-1+0||520+0")), "501+1|0+0|-1+0|0+0|520+0");
}

TEST(TextForms, AFormationKeepsItsEmptySlotsAndMayLackItsBonds) {
  EXPECT_EQ(FormationText(ParseFormation("101+0+0|0|601+604")), "101+0+0|0|601+604");
  // With the third part missing altogether the text still parses, and its group list is simply
  // empty.
  EXPECT_THAT(ParseFormation("101|1001+0").skillGroups, IsEmpty());
}

TEST(Tables, AreEmptyUntilTheyHaveArrived) {
  Tables().Init();
  EXPECT_FALSE(Tables().HasLoaded());
  // Before loading, a look-up by ID answers null, but a random name has no such way out and
  // throws. Callers of the two kinds must guard themselves differently.
  EXPECT_FALSE(Tables().GetBaseCreatureDataByID(101));
  EXPECT_THROW(Tables().GetRandomName(), MissingRow);
  ASSERT_TRUE(RunUntil([] { return Tables().HasLoaded(); }));
  EXPECT_TRUE(Tables().GetBaseCreatureDataByID(101));
  EXPECT_TRUE(Tables().GetBoxDataDic().contains(Tables().GetEquipShopByShopLv(1)->Box1));
  // Asking for this further table turns HasLoaded back to false at once, so whoever relies on it
  // has to wait again after the call.
  Tables().LoadRougeEvent();
  EXPECT_FALSE(Tables().HasLoaded());
}

TEST(Tables, TheDesktopStoresBuildReadsItsThreeTwins) {
  // This has to be set before LoadTables, because it decides which file a table name stands for.
  TheBuildSettings().isSteam = true;
  const LogCatcher log;
  LoadTables();
  std::vector<std::string_view> twins = TableNames();
  // What remains are the names whose file is a twin, in the order of TableNames, since erase_if
  // keeps the order.
  std::erase_if(twins, [](std::string_view name) { return !TableFile(name).ends_with("-steam.json"); });
  EXPECT_THAT(twins, ElementsAre("Mission", "Migong", "BattleWuJinPaTa"));
  EXPECT_THAT(log.Problems(), IsEmpty());
  EXPECT_TRUE(Tables().GetMigongDataById(11));
}

TEST(Tables, ABrokenOneIsLoggedWithItsRowAndChangesNothing) {
  // The good row also shows the lenient reading of fields: the text "2000" fills a number and the
  // number 0 fills a text, as the last two checks confirm.
  Tables().TakeTable("Creature", R"([{"ID":7,"Shop":"2000","Skill":0}])");
  // The three texts fail on a repeated key, on a value of the wrong kind and on JSON that breaks
  // off. For the last one the expected part is empty and matches any message, so only the table's
  // name is checked there.
  for (const auto& [text, told] : {std::pair(R"([{"ID":1},{"ID":1}])", "row 2: the key 1"),
                                   std::pair(R"([{"ID":1,"HP":"many"}])", "HP"), std::pair("[{", "")}) {
    const LogCatcher log;
    Tables().TakeTable("Creature", text);
    EXPECT_THAT(log.Problems(), ElementsAre(testing::AllOf(testing::HasSubstr("Creature"), testing::HasSubstr(told))));
    // In the first text the row with ID 1 is valid by itself, yet it must not appear: a table is
    // taken whole or not at all, and the earlier rows stay in force.
    EXPECT_FALSE(Tables().GetBaseCreatureDataByID(1));
  }
  EXPECT_EQ(Tables().GetBaseCreatureDataByID(7)->Shop, 2000);
  EXPECT_EQ(Tables().GetBaseCreatureDataByID(7)->Skill, "0");
}

TEST(Tables, ALookUpThatTakesItsRowForGrantedNamesTableAndKey) {
  EXPECT_THAT([] { Tables().GetLanguageByKey("Nowhere"); },
              testing::ThrowsMessage<MissingRow>(testing::ContainsRegex("Language.*Nowhere")));
  EXPECT_THROW(Tables().GetGlobalByID(1005), MissingRow);
  // A group that has no missions at all throws. A known group without the asked level answers null
  // instead, as the test of mission groups shows.
  EXPECT_THROW(Tables().FindLevelFirstTaskData(4, 1), MissingRow);
  EXPECT_THROW(Tables().getEquipRandDataByType(EquipAddType::Dodge), MissingRow);
}

TEST(Tables, MissionsOfAGroupGoByTheirIds) {
  Tables().TakeTable("Mission", R"([{"MissionID":9,"Type":1,"Level":3},{"MissionID":2,"Type":1,"Level":1},
                                    {"MissionID":5,"Type":1,"Level":3}])");
  // Missions 9 and 5 both have level 3, and 9 stands first in the table. The lower ID wins, not
  // the order of the rows.
  EXPECT_EQ(Tables().FindLevelFirstTaskData(1, 3)->MissionID, 5);
  EXPECT_FALSE(Tables().FindLevelFirstTaskData(1, 2));
}

TEST(Tables, LevelsOutsideATableReadAsTheNearest) {
  LoadTables();
  EXPECT_EQ(Tables().GetSkillsLvid(101, 0)->Level, 1);
  EXPECT_EQ(Tables().GetSkillsLvid(101, 9)->Level, 3);
  // Only the level is moved to the nearest one; an unknown skill ID still gives null.
  EXPECT_FALSE(Tables().GetSkillsLvid(-1, 1));
  EXPECT_EQ(Tables().GetExpLv(0)->Level, 1);
  Tables().TakeTable("EquipShop", R"([{"ShopId":1,"ShopLv":20},{"ShopId":2,"ShopLv":5},{"ShopId":3,"ShopLv":10}])");
  // The row found is the highest one not above the asked level, and the lowest row when all lie
  // above it. So 19 gives 10 rather than the closer 20, and 0 gives 5. The rows are unsorted on
  // purpose of the check, as the answer must not depend on their order.
  for (const auto& [asked, found] : {std::pair(0, 5), {10, 10}, {19, 10}, {60, 20}}) {
    EXPECT_EQ(Tables().GetEquipShopByShopLv(asked)->ShopLv, found) << asked;
  }
}

TEST(Tables, BlockedWordsAreFoundInAnyCaseOfTheName) {
  // The answer is true for a name that passes and false for one that contains a blocked word. The
  // empty entry must block nothing, or no name could pass, and the number 64 is read as text.
  Tables().TakeTable("Pingbizi", R"([{"des":""},{"des":"admin"},{"des":"GM"},{"des":64},{"des":"éж"}])");
  EXPECT_FALSE(Tables().IsPingbizi("ÉЖ"));
  EXPECT_FALSE(Tables().IsPingbizi("我是AdMin"));
  EXPECT_FALSE(Tables().IsPingbizi("第64人"));
  EXPECT_TRUE(Tables().IsPingbizi("GM"));
}

TEST(Tables, EvenDrawsKeepToWhatIsAskedFor) {
  LoadTables();
  // The rows 200 and 500 mark the borders: both fit what is asked for but must never be drawn,
  // which leaves 201 as the single match for quality 3 and 499 for the weight 5. Hundreds of
  // repeats make a border that slipped in show up.
  Tables().TakeTable("Creature", R"([{"ID":200,"Quality":3,"Persent":5}, {"ID":201,"Quality":3}, {"ID":499,"Persent":5},
                                     {"ID":500,"Quality":3,"Persent":5}])");
  std::map<int, int> ofQuality;
  for (int draw = 0; draw < 500; ++draw) {
    ASSERT_EQ(Tables().GetBuduiDataByQuality(3)->ID, 201);
    ASSERT_EQ(Tables().GetBuduiDataByPersent(5)->ID, 499);
    ASSERT_EQ(Tables().GetSkillCardsDataQualityProbability(1, 0, 3)->Quality, 3);
    // A last argument of 0 leaves the quality open. Out of 500 draws about 355, or 71%, have
    // quality 2 and about 45, or 9%, have quality 4.
    ++ofQuality[Tables().GetSkillCardsDataQualityProbability(1, 0, 0)->Quality];
  }
  EXPECT_FALSE(Tables().GetBuduiDataByQuality(9));
  EXPECT_NEAR(ofQuality[2], 355, 50);
  EXPECT_NEAR(ofQuality[4], 45, 30);
}

TEST(Tables, TroopsHaveTiersPoolsAndUpgradePrices) {
  LoadTables();
  // Three levels share a tier and each tier adds 100 to the ID: up to level 3 it is 1001, for 4 to
  // 6 it is 1101, and 7 starts 1201. Level 0 counts as the first tier.
  for (const auto& [level, id] : {std::pair(0, 1001), {3, 1001}, {4, 1101}, {6, 1101}, {7, 1201}}) {
    EXPECT_EQ(Tables().GetTrueTroopidByBaseID(1001, level), id);
  }
  const auto pools = Tables().GetMonsPollDict();
  EXPECT_THAT(pools.at(8), ElementsAre(1009, 2009, 3009, 4009, 5009, 6009, 7009));
  EXPECT_THAT(pools.at(2), testing::IsSupersetOf({1002, 1003}));
  const auto troops = Tables().GetBaseCreatureDataListByQuality(5, true);
  // The flag leaves the heroes out, so the two lists differ in length by exactly the number of
  // heroes of that quality.
  EXPECT_EQ(Tables().GetBaseCreatureDataListByQuality(5, false).size() - troops.size(),
            std::ranges::count(Tables().GetHeroDataList(), 5, [](const auto& hero) { return hero->Quality; }));
  EXPECT_EQ(Tables().GetTroopsUpGold(3, 2, 1), Tables().GetCreatureUpData(2, 1)->NeedCoin2);
  // Where no price exists the answer is the marker kNoUpgrade, not an exception, so callers must
  // compare with it before they calculate.
  EXPECT_EQ(Tables().GetTroopsUpNum(2, 12, 1), kNoUpgrade);
  EXPECT_EQ(Tables().GetTroopsUpGold(6, 1, 1), kNoUpgrade);
}

TEST(Tables, ATransformationTellsWhatItBrings) {
  Tables().TakeTable("Skills", R"([{"ID":5,"Name":"撕咬"}])");
  Tables().TakeTable("Creature", R"([{"ID":1,"HP":900,"Atk":99,"Def":50,"Skill":"5+2|6+1"},
                                     {"ID":2,"Atk":10,"Ap":30,"Skill":0}])");
  // This kind shows the full values. Skill 5 appears by its name and level, while 6+1 has no row
  // in Skills and is left out.
  EXPECT_EQ(Tables().GetBianShenDetail(568, 1, 0.5f), "（命900）（攻99）（防50）|撕咬2");
  // Here the values are shares that lose their fraction: 99 * 0.5 = 49.5 reads as 49, and 50 * 0.5
  // as 25.
  EXPECT_EQ(Tables().GetBianShenDetail(301, 1, 0.5f), "（攻+49）（防+25）|撕咬2");
  // A field missing from the row counts as 0 and is still shown, as +0. A skill of 0 adds no bar
  // and no name.
  EXPECT_EQ(Tables().GetBianShenDetail(349, 2, 0.5f), "（攻+5）（防+0）（法强+15）");
  // An unknown kind, and below it an unknown creature, give an empty text.
  EXPECT_EQ(Tables().GetBianShenDetail(350, 1, 0.5f), "");
  EXPECT_EQ(Tables().GetBianShenDetail(306, 9, 0.5f), "");
}

TEST(Tables, LevelsScaleTheirRewardAndAnnounceTheNextTroopOrSkill) {
  Tables().TakeTable("Migong", R"([{"MiGongID":11,"BossReward":"0#1:11:5|4:1002:1"},
    {"MiGongID":12,"BossReward":"0#4:1003:1|1:12:2000000000"},{"MiGongID":13,"BossReward":"3:101:1"},
    {"MiGongID":14,"ChaptersId":1,"BossReward":"0#3:102:1#0"},{"MiGongID":15,"ChaptersId":1}])");
  // The second group is the one that is scaled. The count 1 becomes 3, while 2000000000 * 3 would
  // not fit an int and stops at 2147483647.
  EXPECT_EQ(Tables().GetHuanJingOrShouhuAwardByLevel(12, 3), "4:1003:3|1:12:2147483647");
  // Without a # there is no second group and so nothing to scale.
  EXPECT_EQ(Tables().GetHuanJingOrShouhuAwardByLevel(13, 3), "");
  EXPECT_THAT(Tables().GetDropTipsStr(11), testing::Pair("4:1002:1", 11));
  // The search starts at the asked row and moves on. In row 12 the troop stands before another
  // piece and is not announced, row 13 has no second group, so row 14 answers. When nothing
  // follows, as from 15, the result is an empty text with 0.
  EXPECT_THAT(Tables().GetDropTipsStr(12), testing::Pair("3:102:1", 14));
  EXPECT_THAT(Tables().GetDropTipsStr(15), testing::Pair("", 0));
  EXPECT_EQ(Tables().GetMigongByCHapterId(1, 0)->MiGongID, 15);
}

TEST(Draws, ASkillsQualityIsRolledAndAPoolWithoutItStillGivesOne) {
  LoadTables();
  // The expected shares are 61%, 37% and 2% of 5000 draws.
  EXPECT_THAT(Tally(5000, [] { return Tables().GetSkillCardsDataByQuality(4, false)->Quality; }),
              ElementsAre(About(2, 3050), About(3, 1850), About(4, 100)));
  Tables().TakeTable("Skills", R"([{"ID":1,"Level":1,"PoolKind":1,"Quality":5}])");
  // The only skill of the pool has quality 5, which the roll above never gave, and it is drawn all
  // the same. For 2, a pool without skills, the result is a row with ID 0 and not null.
  EXPECT_EQ(Tables().GetSkillCardsDataByQuality(1, false)->ID, 1);
  EXPECT_EQ(Tables().GetSkillCardsDataByQuality(2, false)->ID, 0);
}

TEST(Draws, ASureSkillIsANewOneThenOneToRaiseThenNone) {
  Tables().TakeTable("Skills", R"([{"ID":1,"Level":1,"Quality":2},{"ID":1,"Level":2,"Quality":2},
                                   {"ID":2,"Level":1,"Quality":4},{"ID":3,"Level":1,"Quality":5}])");
  for (const auto& [book, drawn] : {std::pair(PlayerSkillData{1, 1}, 2), {{2, 1}, 1}, {{1, 2}, 0}}) {
    Player().SetChangerPlayerSkillBookDataDict({New(book)});
    // Twenty draws must agree on a single ID, so the book alone decides the result. Skill 3 never
    // comes although no book lists it, and ID 0 means that no skill was found.
    EXPECT_THAT(Tally(20, [] { return Tables().GetSkillCardsDataByQuality(0, true)->ID; }),
                ElementsAre(testing::Key(drawn)));
  }
}

TEST(Draws, TroopsComeByWeightAndAMissingQualityFallsBackToTheThird) {
  Tables().TakeTable("Creature", R"([{"ID":1001,"IsUse":1,"GachaPool":1,"Quality":2,"Persent":1},
    {"ID":1002,"IsUse":1,"GachaPool":1,"Quality":3,"Persent":3},{"ID":1101,"GachaPool":1,"Persent":9},
    {"ID":1004,"IsUse":1,"GachaPool":2,"Quality":3,"Persent":0}])");
  // The weights 1 and 3 split 2000 draws into 500 and 1500. Row 1101 has the largest weight but no
  // IsUse, and must not come.
  EXPECT_THAT(Tally(2000, [] { return Tables().GetBuduiDataByQuality(1, 0, 0)->ID; }),
              ElementsAre(About(1001, 500), About(1002, 1500)));
  EXPECT_EQ(Tables().GetBuduiDataByQuality(1, 1, 2)->ID, 1001);
  // No row has quality 4, so quality 3 steps in. In the next line the only row of pool 2 has
  // weight 0, and the result is null.
  EXPECT_EQ(Tables().GetBuduiDataByQuality(1, 1, 4)->ID, 1002);
  EXPECT_FALSE(Tables().GetBuduiDataByQuality(1, 2, 0));
}

TEST(Equipment, AnAttributeGrowsWithLevelAndStars) {
  LoadTables();
  Tables().TakeTable("EquipRand", R"([{"RandId":1,"Type":1,"Lv10":46,"Lv20":137,"XiShu":1,"NumValue":10}])");
  // Level 10 still reads Lv10, grown by nine tenths: 46 * 1.9 = 87.4. Level 11 is the first to
  // read Lv20.
  EXPECT_FLOAT_EQ(Tables().getEquipRandData(1, 10, 0), 87.4f);
  EXPECT_FLOAT_EQ(Tables().getEquipRandData(1, 11, 1), 150);
  EXPECT_FLOAT_EQ(Tables().getEquipRandData(1, 1, 7), 69);
  EXPECT_FLOAT_EQ(Tables().getEquipRandData(1, 51, 0), 0.1f);
  // Each of the two attributes brings 46 * 10 = 460, together 920, and the ten stars double that
  // to 1840.
  EXPECT_EQ(Tables().GetEquipQiangdu("1+1", 1, 10, ""), 1840);
  ASSERT_EQ(Tables().GetSkillsLvid(801, 5)->Level, 5);
  // The look-up hands out the table's own row, so this write changes what the next strength is
  // calculated from.
  Tables().GetSkillsLvid(801, 2)->Quality = 5;
  EXPECT_EQ(Tables().GetEquipQiangdu("1", 1, 0, "801+2"), 846);  // 460 * 1.84
  EXPECT_THROW(Tables().GetEquipQiangdu("1+2", 1, 0, ""), MissingRow);
}

TEST(Equipment, ARerollKeepsLockedAttributesAndFallsBackToTheFirstRow) {
  Tables().TakeTable("EquipRand", R"([{"RandId":1,"Type":1,"Lv10":1,"XiShu":1,"NumValue":1},
                                      {"RandId":7,"Type":2,"Lv10":10,"XiShu":1,"NumValue":1}])");
  // Quality 3 asks for three attributes. The locked 1 stays in front, and the other two come from
  // the only row whose Type the limit allows, so an attribute may repeat. The strength behind the
  // bar is 1 + 10 + 10 = 21.
  EXPECT_EQ(Tables().getequipRandAdd({.Quality = 3, .PowerLimit = "2"}, 1, 0, {1}, ""), "1+7+7|21");
  // No row has Type 9, so the free place takes the first row of the table: 10 + 1 = 11.
  EXPECT_EQ(Tables().getequipRandAdd({.Quality = 2, .PowerLimit = "9"}, 1, 0, {7}, ""), "7+1|11");
}

TEST(Equipment, ABoxNeverRollsItsFullSumAndWhatIsMissingGivesNoPiece) {
  LoadTablesAndPlayer();
  // The entries belong to the qualities 1 to 4 and add up to 4, but a roll only reaches 1 to 3.
  // Quality 2 gets one of the three results, quality 3 gets two, and quality 4 never comes in
  // spite of its weight.
  Tables().TakeTable("BoxReward", R"([{"BoxId":1,"EquipPercent":"0|1|2|1","StarPercent":"0|0"}])");
  EXPECT_THAT(Tally(1500,
                    [] {
                      const Rec<PlayerItemData> piece = Tables().CreateOneEquipByBox(1, 3, 12);
                      const Rec<Item> item = Tables().GetItemDataDictByID(piece->itemid);
                      // FieldsAre goes by the order of declaration and needs a matcher for every
                      // field, so a field added to the piece must be added here too.
                      EXPECT_THAT(*piece, testing::FieldsAre(testing::_, 0, 12, testing::_, "", 0));
                      EXPECT_EQ(item->Type, 3);
                      EXPECT_EQ(std::ssize(AttributeIdsOf(piece->addInfo)), item->Quality);
                      return item->Quality;
                    }),
              ElementsAre(About(2, 500), About(3, 1000)));
  const LogCatcher log;
  EXPECT_FALSE(Tables().CreateOneEquipByBox(2, 3, 12));
  EXPECT_FALSE(Tables().CreateOneEquipByBox(1, 7, 12));
  EXPECT_EQ(log.Problems().size(), 2u);
}

TEST(Equipment, TheBestPiecesCarryASkillWhoseLevelFollowsTheCampaign) {
  LoadTablesAndPlayer();
  // A single weight at the sixth place fixes the quality at 6, and one at the third place fixes
  // the stars at 2, since stars count from 0.
  Tables().TakeTable("BoxReward", R"([{"BoxId":1,"EquipPercent":"0|0|0|0|0|9","StarPercent":"0|0|9"}])");
  Tables().TakeTable("Item", R"([{"ID":101,"Type":1,"Quality":6,"PowerLimit":"1","EquipSkill":"801"}])");
  for (const auto& [progress, skill] : {std::pair(11, "801+1"), {71, "801+3"}, {131, "801+5"}}) {
    Player().PlayerBaseData->pveMaxLevel = progress;
    const Rec<PlayerItemData> piece = Tables().CreateOneEquipByBox(1, 1, 50);
    EXPECT_EQ(piece->skill, skill);
    // The strength stored with the piece must equal a fresh calculation that includes the skill.
    EXPECT_EQ(StrengthOf(piece->addInfo), Tables().GetEquipQiangdu(piece->addInfo, 50, 2, skill));
  }
  // At level 10 the skill itself is a matter of chance: false, the result in about 600 of 1000
  // draws, means that the piece has one.
  EXPECT_THAT(Tally(1000, [] { return Tables().CreateOneEquipByBox(1, 1, 10)->skill.empty(); }),
              ElementsAre(About(false, 600), About(true, 400)));
}

TEST(Equipment, ADropsLevelFollowsTheNearestCampaignLevel) {
  LoadTablesAndPlayer();
  Tables().TakeTable("XunLianChang", R"([{"PveId":11,"EquipLevel":3},{"PveId":21,"EquipLevel":45}])");
  // Only 11 and 21 have rows of their own. The levels 5, 20 and 201 must still yield an equipment
  // level instead of failing.
  EXPECT_EQ(Tables().GetEquipLevelByPveLevel(0, 5, 0), 1);
  EXPECT_EQ(Tables().GetEquipLevelByPveLevel(1, 20, 0), 13);
  EXPECT_EQ(Tables().GetEquipLevelByPveLevel(0, 201, 3), 9);
  EXPECT_EQ(Tables().GetEquipLevelByPveLevel(1, 21, 3), 50);
}

}  // namespace
}  // namespace ember
