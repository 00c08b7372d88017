// The service's rules, over small tables of the test's own.
#include <limits>

#include "engine/base/text.h"
#include "tests/game/records/service_fixture.h"

namespace ember {
namespace {

using enum ConfigGetAward;
// Used as a quantity whose price doesn't fit an int. The purchase must be refused for lack of
// money and not wrap round to a small or negative price.
constexpr int kMost = std::numeric_limits<int>::max();

// A reward reads "kind:id:count", several are joined with '|', and "0" means none. The parts of a
// BossReward between '#' depend on the pass: for level 11 a repeat pays 1 money, a first pass 10,
// and the 5 crystals come on top when oherID is 1. Some rows are irregular on purpose, such as the
// XunLianChang rows out of order, the repeated skill 7 and the unreadable entry in mission 3.
// Changing a number here changes the expected outcomes below.
constexpr std::pair<const char*, const char*> kTables[] = {
    {"GlobalSet", R"([{"ID":1002,"Value1":3000,"Value2":"1000"}, {"ID":1009,"Value2":"1000|100"},
                      {"ID":1010,"Value2":"600|60"}, {"ID":1014,"Value2":"1:11:1#1:11:2"}, {"ID":1015,"Value1":14},
                      {"ID":1016,"Value2":"601"}])"},
    {"Creature", R"([{"ID":101,"Shop":700,"Skill":"1+1"}, {"ID":102,"Skill":"2+1"}, {"ID":103,"Shop":900,"Skill":"3+1"},
                     {"ID":1001,"Quality":3,"GachaPool":1}, {"ID":2001,"Quality":6,"GachaPool":1}])"},
    {"CreatureUp", R"([{"UpId":1,"Level":1,"Pool":1,"NeedNum2":4,"NeedCoin2":250}])"},
    {"PlayerEXP", R"([{"Level":1,"Exp":100}, {"Level":2,"Exp":200}, {"Level":3,"Exp":300}])"},
    {"EXP", R"([{"Level":1,"Exp":10}, {"Level":2,"Exp":30}, {"Level":3,"Exp":60}, {"Level":4,"Exp":120},
                {"Level":5,"Exp":400}, {"Level":6,"Exp":300}])"},
    {"Item", R"([{"ID":1,"Quality":1}, {"ID":3,"Quality":3}, {"ID":6,"Quality":6}, {"ID":7,"Quality":7}])"},
    {"Mission", R"([{"MissionID":1,"Reward":"1:11:1|1:12:2|1:13:3|1:14:4|1:17:5|1:15:6|5:1:1","ChapterReward":"0"},
                    {"MissionID":2,"Reward":"1:16:350","ChapterReward":"2:101:1"},
                    {"MissionID":3,"Reward":"1:12:5|4:1001:1|2:999:1","ChapterReward":"1:12:5|1:x:1"},
                    {"MissionID":4,"Reward":"1:12:2147483647"}, {"MissionID":5,"Reward":"3:7:1|3:7:1|3:7:1"}])"},
    {"Skills", R"([{"ID":7,"Quality":3}, {"ID":7,"Quality":3}])"},
    {"MissionLeader", R"([{"id":1,"Reward":"1:11:7"}])"},
    {"ActivityStart", R"([{"MissionID":1,"Reward":"1:11:8"}])"},
    {"RmbAward", R"([{"Id":1,"Give":"1:11:9","Troop":"4:1001:1"}])"},
    {"LoginAward", R"([{"Day":1,"Give":"1:12:1"}, {"Day":2,"Give":"1:12:2"}])"},
    {"Activity", R"([{"Type":2,"Give":"1:12:9"}, {"Type":1,"Give":"1:12:3"}])"},
    {"Portrait", R"([{"TouXiangId":4,"Price":300}, {"TouXiangId":5,"Price":-1}])"},
    {"Shop", R"([{"ShopID":201,"Price":50,"Give":2}, {"ShopID":203,"Price":60,"Give":3},
                 {"ShopID":205,"Price":70,"Give":40}, {"ShopID":206,"Price":80}, {"ShopID":301,"Type":3},
                 {"ShopID":302,"Type":3}, {"ShopID":303,"Type":3}])"},
    {"XunLianChang", R"([{"PveId":13,"Money":999}, {"PveId":11,"Money":100,"ExpReward":10,"Gem":1}])"},
    {"Fundation", R"([{"Id":1,"Type":1,"lv0":"1:12:1","lv45":10,"lv128":100}, {"Id":2,"Type":2},
                      {"Id":3,"Type":1,"lv0":"1:12:2","lv45":20,"lv128":200}])"},
    {"Migong", R"([{"MiGongID":11,"NextLevel":12,"BossReward":"1:12:1#1:12:10#1:11:5"},
                   {"MiGongID":12,"NextLevel":13,"BossReward":"1:12:2#1:12:20#0"},
                   {"MiGongID":13,"NextLevel":14,"BossReward":"0#1:12:30#0"},
                   {"MiGongID":19,"NextLevel":0,"BossReward":"0#1:12:40#0"},
                   {"MiGongID":201,"NextLevel":202,"DiffcultId":30,"BossReward":"1:11:7#1:12:10"},
                   {"MiGongID":202,"DiffcultId":30,"BossReward":"0#4:1002:1"},
                   {"MiGongID":501,"NextLevel":502,"LevelType":4,"BossReward":"1:14:6"}])"},
};

// Puts the small tables and a rich role in place for each test, then measures a request by what it
// leaves in the store. Award builds the common award request and hands it to Outcome, which
// compares the base record before and after. Changes in other records don't show in that text, so
// tests about troops, heroes or mail read those themselves.
class Rules : public testing::Test {
 protected:
  Rules() {
    // The tables have to be in place first, because creating the role already reads them.
    for (const auto& [name, rows] : kTables) UseTable(name, rows);
    NewRole();
  }

  // Called again between cases to start over from the same numbers. The 10000 of each currency
  // decide which prices can be paid, and pveMaxLevel 11 makes level 11 the next one to be passed
  // for the first time.
  static void NewRole() {
    Send(C2G_CreateRole{
        .playerBase = New(PlayerBaseDataServer{.playerLevel = 1, .money = 10000, .crystal = 10000, .pveMaxLevel = 11}),
        .oneEventList = {New(PlayerOneEventDataServer{"0", 4})}});
  }

  // What it changed in the base record ("Money+5 Crystal-100"), or the refusal, which must have stored nothing.
  static std::string Award(ConfigGetAward kind, int awardId = 0, int oherID = 0) {
    return Outcome(C2G_GetAwardByConfig{.type = kind, .awardId = awardId, .oherID = oherID});
  }
  // Takes any request, so that tests of other messages can use the same short notation. A success
  // that changes no number in the base record gives an empty text.
  template <class T>
  static std::string Outcome(T request) {
    const auto before = BaseNumbers();
    const std::string texts = AllStoredTexts();
    // A refusal must leave the whole store as it was, not just the base record. If anything was
    // written, the added words make the comparison with the plain message fail.
    if (const auto reply = Send(request); reply->error != 0)
      return reply->message + (AllStoredTexts() == texts ? "" : ", but stored");
    std::vector<std::string> changes;
    // The changes come out in the order in which the record lists its fields, so expected texts
    // must name them in that order.
    for (const auto& [name, value] : BaseNumbers()) {
      if (value != before.at(name)) changes.push_back(fmt::format("{}{:+}", name, value - before.at(name)));
    }
    return Join(changes, " ");
  }

 private:
  // Collects the whole-number fields by name, so a new one is covered without a change here. They
  // are widened to 64 bits, which keeps the subtraction from overflowing when a currency stands at
  // its highest value.
  static OrderedMap<std::string, int64_t> BaseNumbers() {
    OrderedMap<std::string, int64_t> numbers;
    ReadFields(Stored<PlayerBaseInfo>(), [&]<class Field>(std::string_view name, Field& value) {
      if constexpr (std::integral<Field>) numbers[std::string(name)] = value;
    });
    return numbers;
  }
};

// Each row names an award, its two arguments and the expected change. An empty text means accepted
// without effect, which is different from a refusal with its message.
TEST_F(Rules, EachAwardPaysOrTakesWhatItsRowsSay) {
  // Mission 2 gives 350 experience: 100 and 200 are used up by two levels and 50 remain. Its hero
  // 101 is already owned and turns into his shop price of 700. Mission 4 stops at the largest int,
  // so 10000 grows by 2147473647. Floor counts are held to 30: 35 floors at 10 each pay 300, while
  // 4 pay 40. EquipFix 1010 costs 600 and 60 apiece, so 17 would need 10200 money and is refused.
  // Progress fields jump to the row's NextLevel, from 0 to 202 for instance.
  const std::tuple<ConfigGetAward, int, int, const char*> kCases[] = {
      {Renwu, -1, 1, "玩家发送 数据错误"},
      {HuodongTongguan, 0, 0, ""},
      {Renwu, 1, 1, "Money+2 Crystal+1 Energy+3 ExpGoin+5 SkillPoint+4"},
      {Renwu, 1, 2, ""},
      {Renwu, 2, 1, "PlayerLevel+2 PlayerExp+50"},
      {Renwu, 2, 2, "Crystal+700"},
      {Renwu, 3, 1, kDataErrorText},
      {Renwu, 3, 2, kDataErrorText},
      {Renwu, 4, 1, "Money+2147473647"},
      {Renwu, 5, 1, "SkillPoint+30"},
      {Renwu, 9, 1, kDataErrorText},
      {ConfigGetAward::MissionLeader, 1, 0, "Crystal+7"},
      {ConfigGetAward::MissionLeader, 2, 0, "数据错误"},
      {RMBAward, 1, 0, "Crystal+9"},
      {RMBAward, 2, 0, "数据错误"},
      {HuodongRenwu, 1, 1, "Crystal+8"},
      {HuodongRenwu, 1, 2, "Crystal+2"},
      {HuodongRenwu, 2, 2, ""},
      {Sign, 0, 0, kDataErrorText},
      {Mail, kNow, 0, "Money+3000 Crystal+1000 SkillPoint+1000"},
      {Mail, 5, 0, ""},
      {PveTonguan, 11, 1, "PlayerExp+20 Money+10 Crystal+5 Energy-1 pveMaxLevel+1"},
      {PveTonguan, 12, -1, "PlayerExp+20 Money+2 Energy-1"},
      {PveTonguan, 13, 0, "PlayerExp+20 Money+30 Energy-1"},
      {PveTonguan, 19, 0, "PlayerExp+20 Money+40 Energy-1"},
      {PveTonguan, 501, 0, kDataErrorText},
      {OTherTonguan, 501, 0, "SkillPoint+6 BattleSkillMaxLevel+502"},
      {ShenyuanTongguan, 201, 35, "Money+300"},
      {ShenyuanTongguan, 201, -3, ""},
      {ShenyuanTongguan, 201, -2, "Money+300 Crystal+7 WujinPataMaxLevel+202"},
      {WujinShouhu, 201, 4, "Money+40"},
      {WujinShouhu, 201, -1, "Money+300 Crystal+7 WujinShouhuMaxLevel+202"},
      {PassDadiAward, 1, 0, "Crystal+50"},
      {PassDadiAward, 200, 0, "Crystal+250"},
      {PassDadiAward, 201, 0, "Crystal+300"},
      {Gem100, 0, 0, "Crystal-100"},
      {ChouTroop, 3, 1, "Money-8000"},
      {ChouTroop, 2, 2, "Crystal-800"},
      {ChouTroop, 9, 2, "Crystal-500"},
      {ChouTroop, 1, 3, ""},
      {EquipFix, 1009, 4, "Money-1000 Crystal-4000"},
      {EquipFix, 1009, 7, "Money-1000 Crystal-10000"},
      {EquipFix, 1010, 3, "Money-1800 Crystal-180"},
      {EquipFix, 1010, 17, "货币不足"},
      {EquipFix, 1010, kMost, "货币不足"},
      {EquipFix, 1010, -1, kDataErrorText},
      {GlobaSet, 1002, 1, "Money-3000"},
      {GlobaSet, 1002, 2, "Crystal-1000"},
      {HeroUp, 101, 2, "Crystal-2700"},
      {HeroUp, 101, -1, kDataErrorText},
      {BuyKing, 4, 0, "Crystal-300"},
      {BuyKing, 5, 0, kDataErrorText},
      {BuyEnery, 0, 0, "Crystal-100 Energy+3"},
      {ShopBuy, 201, 0, "Money+200 Crystal-50"},
      {ShopBuy, 203, 0, "Crystal-60 ExpGoin+30"},
      {ShopBuy, 205, 0, "Crystal-70 SkillPoint+40"},
      {ShopBuy, 206, 0, "Crystal-80"},
      {BuduiCost, 1001, 0, "部队卡片不足"},
      {BuduiCost, 3001, 0, kDataErrorText},
  };
  for (const auto& [kind, awardId, oherID, outcome] : kCases) {
    // A mail is found by its creation time, so each role must be created at exactly kNow for the
    // mail row to match.
    Clock::DriveByHand(kNow);
    NewRole();
    EXPECT_EQ(Award(kind, awardId, oherID), outcome) << static_cast<int>(kind) << " " << awardId << " " << oherID;
  }
}

TEST_F(Rules, OnlyTheFirstPassOfTheFirstLevelChangesTheFormation) {
  const auto pass = [](int level, int oherID) {
    return Send(C2G_GetAwardByConfig{.type = PveTonguan, .awardId = level, .oherID = oherID})->formationList;
  };
  // With -1 the level isn't counted as passed, so the formations stay and the next call is still
  // the first pass.
  EXPECT_TRUE(pass(11, -1).empty());
  EXPECT_EQ(pass(11, 0).size(), 2);
  // The first pass puts 1002 in the place of 1001 in the first formation only. The second must
  // keep 1001 although both are returned.
  EXPECT_EQ(Stored<PlayerFormationInfo>().FormationList.at(0)->formation, "101+0+0|1002+2001+6001|601");
  EXPECT_EQ(Stored<PlayerFormationInfo>().FormationList.at(1)->formation, "101+0+0|1001+2001+6001|601");
  EXPECT_TRUE(pass(12, 0).empty());
  // Level 11 now lies behind the player's progress, so it pays the repeat part of 1 money and
  // raises nothing.
  EXPECT_EQ(Award(PveTonguan, 11), "PlayerExp+20 Money+1 Energy-1");
}

TEST_F(Rules, TheHardCampaignHasItsOwnProgress) {
  // The progress of the hard campaign is the extend of event 19. Setting it to 11 makes the next
  // call a first pass, and pveMaxLevel must not appear among the changes.
  StoreEvent(19, "0", 11);
  EXPECT_EQ(Award(PveKNTonguan, 11), "PlayerExp+20 Money+10 Energy-1");
  EXPECT_EQ(Award(PveKNTonguan, 11, 1), "PlayerExp+20 Money+1 Crystal+5 Energy-1");
  // Level 19 is not the one the progress has reached, so passing it leaves the 12 as it is.
  Award(PveKNTonguan, 19);
  EXPECT_EQ(StoredEvent(19)->extend, 12);
}

TEST_F(Rules, NoFloorsGiveNoTroop) {
  // The reward per floor is a troop card, and zero floors multiply it to nothing. No record with a
  // count of zero may be added to the three starting troops.
  Award(ShenyuanTongguan, 202, 0);
  EXPECT_EQ(Stored<PlayerBuduiInfo>().BuduiList.size(), 3);
}

TEST_F(Rules, SignInsAreCounted) {
  // Sign is paid from LoginAward, the two festivals from the first Activity row of type 1, which
  // stands second in the table. Each of them counts in an event of its own.
  for (const auto& [kind, id, outcome] :
       {std::tuple(Sign, 10, "Money+1"), {GuoQingAward, 21, "Money+3"}, {ChunjieAward, 22, "Money+3"}}) {
    StoreEvent(id, "0");
    // Claiming a day ahead is refused. Once day 0 is claimed, asking for it again is refused too,
    // and the event keeps the time of the claim.
    EXPECT_EQ(Award(kind, 2), kDataErrorText);
    EXPECT_EQ(Award(kind, 0), outcome);
    EXPECT_EQ(Award(kind, 0), kDataErrorText);
    EXPECT_EQ(StoredEvent(id)->extend, kNow);
  }
}

TEST_F(Rules, TheTrainingGroundPaysByTheHourUpToEleven) {
  EXPECT_EQ(Award(XunlianchangAward), "");
  Clock::Skip(1.5 * kHour);
  // One and a half hours at 100, 1 and 10 an hour make 150, 1.5 and 15; the half crystal is
  // dropped.
  EXPECT_EQ(Award(XunlianchangAward), "Money+150 Crystal+1 ExpGoin+15");
  // Neither level has a row of its own, and both must be paid by the row for 11, though the one
  // for 13 stands first in the table. Of the 30 hours only 11 count, which gives 1100 money.
  for (const int level : {0, 12}) {
    ChangeStored<PlayerBaseInfo>([&](auto& base) { base.pveMaxLevel = level; });
    Clock::Skip(30 * kHour);
    EXPECT_EQ(Award(XunlianchangAward), "Money+1100 Crystal+11 ExpGoin+110");
  }
  StoreEvent(OneEventEnums::Xunlianchang, "0", kNow + 365 * kDay);
  EXPECT_EQ(Award(XunlianchangAward), "") << "where the clock was fast at the last claim";
  EXPECT_EQ(Award(ShopBuy, 201), kDataErrorText);
  // With only the row for 13 left, level 12 has nothing to be paid by. The claim is then refused
  // with a message instead of paying zero.
  UseTable("XunLianChang", R"([{"PveId":13}])");
  EXPECT_EQ(Award(XunlianchangAward), "训练场配置错误");
}

TEST_F(Rules, EachFundStepIsPaidOnce) {
  // The stored text is in a short form with one entry. The claims below must cope with it and
  // write the full form.
  StoreEvent(16, "1&0");
  // Steps count only the Fundation rows of type 1, so step 1 is the row with Id 3. Tracks 1, 301
  // and 302 read its lv0, lv45 and lv128, which here gives 200 crystals.
  EXPECT_EQ(Award(ShopAward, 302, 1), "Crystal+200");
  EXPECT_EQ(Award(ShopAward, 301, 0), "Crystal+10");
  EXPECT_EQ(Award(ShopAward, 1, 1), "Money+2");
  EXPECT_EQ(Award(ShopAward, 1, 1), "");
  // Each track has a 0 or 1 per step: the first and last have step 1 taken, the middle one step 0.
  // These marks are what makes the repeated claim above pay nothing.
  EXPECT_EQ(StoredEvent(16)->eventStr, "1&0+1|45&1+0|128&0+1");
  // There are two rows of type 1, so steps 2 and -1 fall outside them, and 4 and 303 are not
  // tracks of the fund.
  for (const auto& [track, step] : {std::pair(1, 2), {1, -1}, {4, 0}, {303, 0}})
    EXPECT_EQ(Award(ShopAward, track, step), kDataErrorText);
}

TEST_F(Rules, TroopsAndHeroesAreBoughtAndRaised) {
  Send(C2G_UpdateBuduiList{.buduiList = {New(PlayerBuduiData{1001, 1, 5}), New(PlayerBuduiData{2001, 1, 500})}});
  EXPECT_EQ(Award(BuduiCost, 1001), "Money-250");
  // Raising takes 4 of the 5 cards and 250 money, which leaves level 2 with 1 card. Records are
  // compared by their whole text, so a change in another field would show as well.
  EXPECT_EQ(LogText(Stored<PlayerBuduiInfo>().BuduiList.at(0)), LogText(PlayerBuduiData{1001, 2, 1}));
  EXPECT_EQ(Award(BuduiCost, 2001), "部队卡片不足");
  EXPECT_EQ(Award(HeroUp, 103), "Crystal-900");
  // The price is the hero's 900 plus 1000 for the rank. The purchase before it cost the bare 900,
  // and the hero now stands third in the list with rank 1.
  EXPECT_EQ(Award(HeroUp, 103, 1), "Crystal-1900");
  EXPECT_EQ(LogText(Stored<PlayerHeroInfo>().HeroList.at(2)),
            LogText(PlayerHeroData{.heroId = 103, .heroRank = 1, .heroLv = 1, .skills = "3+1"}));
}

TEST_F(Rules, NothingIsGivenAwayForWhatADamagedFamilyCouldNotTake) {
  const std::string kRefusal = "存档数据无法读取，原数据已保留";
  // Gives hero 101 a piece of equipment, so that the last update, which lists none for him,
  // concerns the item record too.
  ChangeStored<PlayerHeroInfo>([](auto& heroes) { heroes.HeroList.at(0)->equipList = {New<PlayerItemData>()}; });
  for (const char* family : {"PlayerBuduiInfo", "PlayerSkillsInfo", "PlayerItemInfo"})
    Preferences::SetText(family, "{");
  // Each refusal goes through Outcome, so nothing may be charged, and the unreadable records must
  // still hold their original text afterwards.
  EXPECT_EQ(Award(ChouTroop, 1, 1), kRefusal);
  EXPECT_EQ(Award(GlobaSet, 1002, 2), kRefusal);
  EXPECT_EQ(Outcome(C2G_ChangeOtherHuoBi{.skillPoint = 500}), kRefusal);
  EXPECT_EQ(Outcome(C2G_AddGoldOrGem{.goldNum = -30}), kRefusal);
  EXPECT_EQ(Outcome(C2G_UpdateHeroList{.heroList = {New(PlayerHeroData{.heroId = 101, .skills = "1+1"})}}), kRefusal);
}

TEST_F(Rules, CurrenciesAreCutAndChecked) {
  // What is added in one request is cut to 1500 gold and 20 gems. Spending isn't cut, as the next
  // line shows with 300.
  EXPECT_EQ(Outcome(C2G_AddGoldOrGem{.goldNum = 2000, .gemNum = 50}), "Money+1500 Crystal+20");
  EXPECT_EQ(Outcome(C2G_AddGoldOrGem{.goldNum = -300}), "Money-300");
  // The sign is the other way round in this message: a positive number takes, a negative one
  // gives.
  EXPECT_EQ(Outcome(C2G_ChangeOtherHuoBi{.skillPoint = -50}), "SkillPoint+50");
  EXPECT_EQ(Outcome(C2G_ChangeOtherHuoBi{.skillPoint = 51, .energy = 1}), "技能点不足");
  // The 50 skill points would suffice, but the energy is 0. Both are checked before either is
  // taken, so the points stay.
  EXPECT_EQ(Outcome(C2G_ChangeOtherHuoBi{.skillPoint = 50, .energy = 1}), "体力不足");
  EXPECT_EQ(Outcome(C2G_ChangeIcon{.portrait = 3, .suiChong = 2}), "Portrait+3 SuiChong+2");
  // The portrait is kept in the arena record as well and has to change with the base record.
  EXPECT_EQ(Stored<PlayerPVPInfo>().PortraitId, 3);
}

TEST_F(Rules, HeroesRiseUpToThePlayersLevel) {
  struct Case {
    int type, playerLevel, heroLevel, currency;
    const char* outcome;  // level, experience, currency
  };
  // The hero brings 10 experience. From level 3 one level costs 60 - 10 = 50, so 500 leaves 450,
  // and 49 is refused for lack of currency even where the level is already full. At player level 5
  // the hero stops after 60 and 120, which leaves 910 - 180 = 730. Type -1 returns what levels 1
  // to 3 cost, 10 + 30 + 60, plus the 10 he brings and the 5 in hand, 115 in all.
  const Case kCases[] = {{0, 7, 3, 500, "6 30 0"},  {0, 5, 3, 900, "5 0 730"},  {1, 7, 3, 500, "4 0 450"},
                         {-1, 7, 4, 5, "0 0 115"},  {0, 3, 3, 500, "等级已满"}, {0, 3, 3, 49, "货币不足"},
                         {0, 9, 6, 600, "7 310 0"}, {1, 9, 7, 600, "等级已满"}};
  for (const Case& c : kCases) {
    // Replaces the whole base record, so currency left over from the case before plays no part.
    DataCacheComponent::Set(PlayerBaseInfo{.PlayerLevel = c.playerLevel, .ExpGoin = c.currency});
    const auto reply = Send(C2G_ChangeExpGoin{.type = c.type, .nowHeroLv = c.heroLevel, .nowHeroExp = 10});
    EXPECT_EQ(reply->error
                  ? reply->message
                  : fmt::format("{} {} {}", reply->upHeroLv, reply->upHeroExp, Stored<PlayerBaseInfo>().ExpGoin),
              c.outcome);
  }
}

TEST_F(Rules, OneInvalidRecordDropsAWholeUpdateSilently) {
  const std::string before = AllStoredTexts();
  // Valid by itself and placed first in each list, so a service that stored records one by one
  // would already have written it before reaching the bad one.
  const auto good = New(PlayerHeroData{.heroId = 101, .heroRank = 2, .heroLv = 1, .skills = "1+1"});
  for (const auto& bad : {PlayerHeroData{.heroId = 102}, PlayerHeroData{.heroId = 102, .heroLv = 2, .skills = "0"}}) {
    // The reply reports no error although nothing is stored. A caller can't learn from it that the
    // update was dropped.
    EXPECT_EQ(Send(C2G_UpdateHeroList{.heroList = {good, New(bad)}})->error, 0);
  }
  EXPECT_EQ(Send(C2G_UpdateOneEvent{
                     .oneEventList = {New(PlayerOneEventDataServer{"1", 5}), New(PlayerOneEventDataServer{"", 10})}})
                ->error,
            0);
  EXPECT_EQ(AllStoredTexts(), before);

  // The same hero goes in once he is sent alone, which shows that his neighbours were the reason
  // above. Removing 102 then leaves him as the only hero.
  Send(C2G_UpdateHeroList{.heroList = {good}});
  Send(C2G_DelHeroList{.heroList = {New(PlayerHeroData{.heroId = 102})}});
  EXPECT_EQ(LogText(Stored<PlayerHeroInfo>().HeroList), LogText(std::vector{good}));
}

TEST_F(Rules, OnlyAStoredTroopIsHeldToTheHighestLevel) {
  // 1001 is already in the store and is held to 12, whereas 3001 is new and enters with its 15
  // unchanged.
  Send(C2G_UpdateBuduiList{.buduiList = {New(PlayerBuduiData{1001, 15}), New(PlayerBuduiData{3001, 15})}});
  EXPECT_EQ(Stored<PlayerBuduiInfo>().BuduiList.front()->buduiLevel, 12);
  EXPECT_EQ(Stored<PlayerBuduiInfo>().BuduiList.back()->buduiLevel, 15);
}

TEST_F(Rules, MailWithNothingToClaimLastsTwoDays) {
  const auto mail = [](const char* title, int age, int state) {
    return New(PlayerMailData{.tittle = title, .createtime = kNow - age, .state = state});
  };
  // State 3 lasts up to and including two days, so "a" stays and "b", one second older, goes.
  // States 2 and 4 stay even after nine days.
  DataCacheComponent::Set(PlayerMailInfo{.MailList = {mail("a", 2 * kDay, 3), mail("b", 2 * kDay + 1, 3),
                                                      mail("c", 9 * kDay, 2), mail("d", 9 * kDay, 4)}});
  EXPECT_EQ(Send(C2G_GetMailList{})->mailList.size(), 3);
  Send(C2G_UpdateMail{.mail = mail("c", 9 * kDay, 3)});
  // "c" and "d" have the same creation time, so that alone can't tell which mail is meant. "d",
  // still in state 4, has to survive.
  Send(C2G_DelMail{.mail = mail("", 9 * kDay, 3)});
  EXPECT_EQ(LogText(Stored<PlayerMailInfo>().MailList),
            LogText(std::vector{mail("a", 2 * kDay, 3), mail("d", 9 * kDay, 4)}));
}

// Written "attributes skill lock": "x-0" has the attributes x, no skill of note, and is not locked.
Rec<PlayerItemData> Piece(std::string text) {
  // The text needs at least three characters, since at() throws on a shorter one. A '-' is stored
  // as the skill just as written.
  return New(PlayerItemData{
      .itemid = 1, .level = 1, .addInfo = text.substr(0, 1), .skill = text.substr(1, 1), .lock = text.at(2) - '0'});
}

// Starts each request from the same four pieces. Two equal ones stand on either side of a locked
// one, so the printed order tells which position was touched.
template <class T>
std::string BagAfter(T request) {
  DataCacheComponent::Set(PlayerItemInfo{.ItemList = {Piece("x-0"), Piece("xs0"), Piece("xs1"), Piece("xs0")}});
  Send(request);
  std::vector<std::string> bag;
  for (const auto& piece : Stored<PlayerItemInfo>().ItemList)
    bag.push_back(fmt::format("{}{}{}", piece->addInfo, piece->skill, piece->lock));
  return Join(bag, " ");
}

TEST_F(Rules, EachListedPieceStandsForTheOneThatFitsBest) {
  // The exact match is taken although a piece differing only in its lock stands before it.
  EXPECT_EQ(BagAfter(C2G_DelItemList{.itemList = {Piece("xs1")}}), "x-0 xs0 xs0");
  // Once the locked piece is gone, the second request for it falls back to an unlocked one. "y"
  // has no piece with its attributes and is passed over.
  EXPECT_EQ(BagAfter(C2G_DelItemList{.itemList = {Piece("xs1"), Piece("xs1"), Piece("y-0")}}), "x-0 xs0");
  // No piece has skill t, so the one without a skill of note is taken before those with a
  // different skill.
  EXPECT_EQ(BagAfter(C2G_DelItemList{.itemList = {Piece("xt0")}}), "xs0 xs1 xs0");
  // A piece marked as never in the bag must not cost the player an equal one that is.
  EXPECT_EQ(BagAfter(C2G_DelItemList{.itemList = {Piece("xs0")}, .isAddgold = true, .neverInBag = true}),
            "x-0 xs0 xs1 xs0");
  EXPECT_EQ(BagAfter(C2G_UpdateItemList{.itemList = {Piece("xs0")}}), "x-0 xs0 xs1 xs0 xs0");
  // An update prefers the piece whose lock differs, as that is what it came to change: here the
  // locked one is opened, and on the next line the first open one is locked.
  EXPECT_EQ(BagAfter(C2G_UpdateItemOne{.itemInfo = Piece("xs0")}), "x-0 xs0 xs0 xs0");
  EXPECT_EQ(BagAfter(C2G_UpdateItemOne{.itemInfo = Piece("xs1")}), "x-0 xs1 xs1 xs0");
  // With the old attributes given, the piece is found under "x" and changed in place. Without
  // them, as on the next line, nothing matches "y" and the piece is added at the end.
  EXPECT_EQ(BagAfter(C2G_UpdateItemOne{.itemInfo = Piece("ys1"), .oldAddInfo = "x"}), "x-0 xs0 ys1 xs0");
  EXPECT_EQ(BagAfter(C2G_UpdateItemOne{.itemInfo = Piece("ys1")}), "x-0 xs0 xs1 xs0 ys1");
  EXPECT_EQ(Outcome(C2G_UpdateItemOne{.itemInfo = New<PlayerItemData>()}), kDataErrorText);
}

// Item 7 has a row, but of quality 7, and item 8 has none. Both sales go through and pay nothing
// instead of being refused.
TEST_F(Rules, ASaleIsPaidByQualityAndLevel) {
  for (const auto& [id, level, outcome] :
       {std::tuple(3, 10, "Money+717"), {1, 1, "Money+9"}, {6, 20, "Money+9641"}, {7, 5, ""}, {8, 5, ""}}) {
    EXPECT_EQ(
        Outcome(C2G_DelItemList{.itemList = {New(PlayerItemData{.itemid = id, .level = level})}, .isAddgold = true}),
        outcome);
  }
  EXPECT_EQ(Send(C2G_DelItemList{.itemList = {Piece("x-0")}})->playerMoney, 0);
}

}  // namespace
}  // namespace ember
