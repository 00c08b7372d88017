// The player model, with the record service behind it: what it sends is what a later login finds.
#include <gmock/gmock.h>

#include "engine/base/text.h"
#include "engine/time/clock.h"
#include "game/core/event_bodies.h"
#include "game/core/events.h"
#include "game/data/text_forms.h"
#include "game/records/service/record_store.h"
#include "game/records/session.h"
#include "tests/game/support/new_player.h"
#include "tests/support/support.h"

namespace ember {
namespace {

using testing::ElementsAre;
using testing::IsEmpty;

// Collects one field of each record in the order of the list, so that a matcher can check contents
// and order at once.
template <class Record, class Field>
std::vector<Field> Column(const Records<Record>& records, Field Record::* field) {
  std::vector<Field> values;
  for (const Rec<Record>& record : records) values.push_back(*record.*field);
  return values;
}

// Starts each test with a fresh account and listens for interface events. The player is a
// reference to the shared model, so a test, the code under test and a restart all work on the same
// object.
class Model : public testing::Test, EventListener {
 protected:
  Model() { LogInNewPlayer(); }

  // Needs the event to exist, as it reads straight through the record. Where an event may be
  // absent, tests look at GetFindOneEventData itself.
  std::string EventText(int id) const { return player.GetFindOneEventData(id)->EventStr; }
  static bool IsSending() { return Session().HasWaitingRequests(); }
  // Plays a new login. Waiting requests must finish first, or changes would be lost with the model
  // that is cleared next. Whatever is seen afterwards came from the store. The model is emptied in
  // place, which keeps the fixture's reference valid, but records fetched earlier no longer belong
  // to it.
  void Restart() {
    FinishRequests();
    player = {};
    LogInAgain();
  }
  // Notes these events in `heard`, each with its body.
  void Hear(std::initializer_list<std::string_view> events) {
    for (const std::string_view event : events) Service<IUIModuleSystem>().RegisterEvent(event, *this);
  }
  // A number is added to the event's name, as in "OPEN_SHENYUAN_PANEL 2", a text replaces the
  // name, and a level rise becomes "5>7". The pointer form of any_cast yields null for a different
  // type, so events with another body or none keep just their name.
  void NotificationHandler(const UINotification& event) override {
    heard.emplace_back(event.Name);
    if (const auto* number = std::any_cast<int>(&event.body)) heard.back() += fmt::format(" {}", *number);
    if (const auto* text = std::any_cast<std::string>(&event.body)) heard.back() = *text;
    if (const auto* up = std::any_cast<LevelUpInfo>(&event.body))
      heard.back() = JoinInts({up->oldlevel, up->newlevel}, '>');
  }

  PlayerDataController& player = Player();
  std::vector<std::string> heard;
};

TEST_F(Model, TheClockGoesOnFromTheLoginAlsoWhilePausedOrAsleep) {
  Clock::Skip(500);
  // The clock has already run for 500 seconds here, and these must not be added to the server's
  // time.
  player.StartClock(static_cast<int64_t>(kTestCalendar));
  // A scale of 0 stands for the pause. The hour skipped next must still reach the server time,
  // which moves from nine to ten o'clock.
  Clock::SetScale(0);
  Clock::Skip(3600);
  EXPECT_EQ(player.NowServerTime(), kTestCalendar + 3600);
  EXPECT_EQ(DateTimeText(player.GetNowDateTime()), "2026/1/5 10:00:00");
}

TEST_F(Model, OldMarksAreFilledUpAndAnEmptyTextStaysAtHome) {
  player.CreateOneEvent(OneEventEnums::PVEKunNan, 11, "3|1");
  player.CreateOneEvent(OneEventEnums::HuodongData, 0, "2|2|2");
  player.huodongkouchishu(1);
  // Places count from 0, so 1 takes one off the middle number, while 3 lies behind the last of the
  // three and changes nothing.
  player.huodongkouchishu(3);
  player.CreateOneEvent(OneEventEnums::ZhucheTime, 5, "");
  Restart();
  EXPECT_THAT(EventText(OneEventEnums::PVEKunNan), testing::StartsWith("3|1|0|"));
  EXPECT_EQ(Split(EventText(OneEventEnums::PVEKunNan), '|').size(), 72u);
  EXPECT_EQ(EventText(OneEventEnums::HuodongData), "2|1|2");
  EXPECT_FALSE(player.GetFindOneEventData(OneEventEnums::ZhucheTime));
}

TEST_F(Model, RedeemedCodesAreRememberedOnce) {
  for (const char* code : {"AAAA1111", "BBBB2222", "AAAA1111"}) player.AddExchanged(code);
  Restart();
  EXPECT_THAT(EventText(OneEventEnums::ExchangeCode), testing::EndsWith("AAAA1111|BBBB2222"));
  EXPECT_TRUE(player.CheckExchanged("AAAA1111"));
  // The beginning of a stored code is not a match; codes are compared as a whole.
  EXPECT_FALSE(player.CheckExchanged("AAAA"));
}

TEST_F(Model, AHeroIsStoredWithinHisLimits) {
  const Rec<PlayerHeroData> hero = player.GetPlayerHeroDataByID(101);
  // Values outside the limits are put straight into the record. After the restart 120 and 150 have
  // become 100, and -3 has become 0.
  hero->atkup = 120, hero->defup = -3, hero->upNum = 150, hero->skills = "";
  player.GetExpPlayerHeroData(hero, 10'000);
  // The empty skill list stays empty in the running model. After the restart the hero has the list
  // from the creature table instead.
  EXPECT_EQ(hero->skills, "");
  int spent = 0;
  // The hero climbs from level 1 to 5, the player's own level, and stops there. The four steps are
  // paid for, and the remaining experience is kept.
  for (int level = 1; level < 5; ++level) spent += Tables().GetExpLv(level)->Exp;
  player.ChangerPlayerSkillStr(player.GetPlayerHeroDataByID(102), 1, 124, 1);
  Restart();
  EXPECT_THAT(*player.PlayerMaxHeroData(), testing::FieldsAre(101, testing::_, 5, 10'000 - spent, 100, 0, 0, 0, 100,
                                                              IsEmpty(), Tables().GetBaseCreatureDataByID(101)->Skill));
  EXPECT_EQ(ParseSkillSlots(player.GetPlayerHeroDataByID(102)->skills).at(1), (SkillEntry{124, 1}));
  // Book 124 now sits in a hero's slot and is no longer listed as free, which leaves 130.
  EXPECT_THAT(Column(player.GetPlayerSkillBookDataOutHave(), &PlayerSkillData::skillId), ElementsAre(130));
}

TEST_F(Model, WhatIsNotOwnedReadsAsEmptyAndStaysUnowned) {
  EXPECT_EQ(player.GetPlayerHeroDataByID(110)->heroId, 0);
  EXPECT_EQ(player.GeBuduiDataById(3001)->buduiLevel, 1);
  // Asking for the missing hero and troop must not have added them: the account still has its two
  // heroes and three troops.
  EXPECT_EQ(player.GetIPlayerHeroDict().size() + player.GetPlayerBuduiDict().size(), 2u + 3);
  // Hero 101 is already owned, so the level stays 1 whatever numbers are passed in.
  EXPECT_EQ(player.CreatePlayerHeroData(101, 3, 9, 0, "")->heroLv, 1);
}

// A newer version of the game has stored them.
TEST_F(Model, AHeroAndATroopThatTheTablesLackAreLeftOutAndStayStored) {
  player.AddPlayerHeroDatasServer({New(PlayerHeroData{.heroId = 999, .heroLv = 1, .skills = "0"})});
  player.UpDataServerPlayerBuduiDataList({New(PlayerBuduiData{9999, 1, 5})});
  Restart();
  EXPECT_EQ(player.GetIPlayerHeroDict().size() + player.GetPlayerBuduiDict().size(), 2u + 3);
  // Writes from a model that does not know the two foreign entries. If the store took the model's
  // view as complete, they would vanish here.
  player.AddPlayerHeroDatasServer({player.GetPlayerHeroDataByID(101)});
  player.UpDataServerPlayerBuduiDataList({player.GeBuduiDataById(1001)});
  FinishRequests();
  // One more than the model shows in each list: the entries 999 and 9999 are still there.
  EXPECT_EQ(DataCacheComponent::Get<PlayerHeroInfo>().HeroList.size(), 3u);
  EXPECT_EQ(DataCacheComponent::Get<PlayerBuduiInfo>().BuduiList.size(), 4u);
}

TEST_F(Model, WhoeverHoldsATroopSeesItsUpgradeAndBooksStopAtTheirLastLevel) {
  // Fetched before the update on purpose. The new values have to be written into this same record,
  // because a swapped record would leave its holders with old numbers.
  const Rec<PlayerBuduiData> held = player.GeBuduiDataById(1001);
  player.UpDataServerPlayerBuduiDataList({New(PlayerBuduiData{1001, 4, 9})});
  EXPECT_THAT(*held, testing::FieldsAre(1001, 4, 9));
  // Book 101 has three levels, so 9 is cut to 3. Skill 77 is not in the tables, which gives no
  // limit to cut to, and it is listed last among the free books.
  player.SetChangerPlayerSkillBookDataDict({New(PlayerSkillData{101, 9}), New(PlayerSkillData{77, 9})});
  EXPECT_EQ(player.GetPlayerSkillBookDataList().at(101)->level, 3);
  EXPECT_EQ(player.GetPlayerSkillBookDataList().at(77)->level, 9);
  EXPECT_EQ(player.GetPlayerSkillBookDataOutHave().back()->skillId, 77);
}

TEST_F(Model, EachChapterOpensTheTwoBestFurtherBonds) {
  // Of these five, 601 is open from the start and 603 is not in use. That leaves 606 with quality
  // 4, then 602 and 605 with quality 3, where 602 comes first.
  Tables().TakeTable("SkillGroup", R"([{"ID":1,"IsUse":1,"DoSkill":602,"Quality":3},
    {"ID":2,"IsUse":1,"DoSkill":601,"Quality":5},{"ID":3,"IsUse":0,"DoSkill":603,"Quality":5},
    {"ID":4,"IsUse":1,"DoSkill":605,"Quality":3},{"ID":5,"IsUse":1,"DoSkill":606,"Quality":4}])");
  EXPECT_THAT(player.GetUnlockSkillList(), ElementsAre(601, 604, 614));
  player.PlayerBaseData->pveMaxLevel = 21;
  // One further chapter puts two bonds in front of the three starting ones, the better first. The
  // starting bonds 604 and 614 stay although the replaced table lacks them.
  EXPECT_THAT(player.GetUnlockSkillList(), ElementsAre(606, 602, 601, 604, 614));
}

TEST_F(Model, ARewardThatRaisesThePlayerIsAnnouncedBeforeItIsPaid) {
  Hear({UINotifEnum::OPEN_LEVELUP_PANEL});
  const int twoLevels = Tables().GetPlayerExpByLv(5)->Exp + Tables().GetPlayerExpByLv(6)->Exp;
  // Neither entry is player experience, which needs both 1 and 16 in front, so nothing is
  // announced.
  player.ShowPlayerLevelUPByAward("1:17:9000|4:16:9000");
  // Two entries that reach level 7 just when added together, so the amounts must be summed before
  // the level is worked out.
  player.ShowPlayerLevelUPByAward(fmt::format("1:16:1|1:16:{}", twoLevels - 1));
  // The amount passed separately counts instead of the 9000 in the text. It is one point short of
  // the second level, hence "5>6".
  player.ShowPlayerLevelUPByAward("1:16:9000", twoLevels - 1);
  EXPECT_THAT(heard, ElementsAre("5>7", "5>6"));
  EXPECT_EQ(player.PlayerBaseData->PlayerLevel, 5);
}

TEST_F(Model, EditorsChangeOneSlotAndMendOldStrings) {
  using Editor = void (PlayerDataController::*)(int, int, int);
  // Pointers to the three editors, so that one table of cases can drive them all.
  constexpr Editor kHero = &PlayerDataController::AddFormationDataPlayerHeroServer;
  constexpr Editor kTroop = &PlayerDataController::AddFormationDataTroopsServer;
  constexpr Editor kBond = &PlayerDataController::AddFormationDataSkillGroupServer;
  // Each case gives the editor, the slot counted from 0, the stored text and the text expected
  // after writing 9. A troop part grows with zeros until it reaches the slot, as in "1+2+3+0+9",
  // whereas a slot beyond the heroes or bonds changes nothing. Missing parts are filled in, empty
  // pieces between plus signs drop out, and "x", which is no number, becomes 0.
  const std::tuple<Editor, int, const char*, const char*> cases[] = {
      {kHero, 1, "", "0+9+0|0+0+0|601+604+614"},
      {kHero, 3, "101|5+0+0", "101+0+0|5+0+0|601+604+614"},
      {kTroop, 4, "101+0+0|1+2+3|601", "101+0+0|1+2+3+0+9|601"},
      {kTroop, 0, "101|1++3|601", "101|9+3|601"},
      {kTroop, 1, "101||601", "101|0+9+0|601"},
      {kTroop, 0, "101|1", "101|9|0+0+0"},
      {kTroop, 0, "101|x+y+3|601", "101|9+0+3|601"},
      {kBond, 1, "101|1|601", "101|1|601"},
      {kBond, 2, "101|1", "101|1|0+0+9"},
  };
  for (const auto& [edit, slot, before, after] : cases) {
    player.CreateFormationData(kMainFormation, before);
    (player.*edit)(slot, kMainFormation, 9);
    // The comparison is made after a new login, so it covers the text that was sent, not just the
    // one in memory.
    Restart();
    EXPECT_EQ(player.GetFormationDatasDict().at(kMainFormation)->formation, after);
  }
}

TEST_F(Model, ASlotIsOfferedWhatStandsNowhereElse) {
  player.SetPlayerBuduiDataServerDict({New(PlayerBuduiData{1001, 3, 1}), New(PlayerBuduiData{1003, 1, 1})});
  // Slot 1 is being edited and holds 1001, so that troop is still offered. 2001 stands in slot 3
  // and is left out, as is hero 102 in the second check.
  player.CreateFormationData(kMainFormation, "0+102+0|0+1001+0+2001|601");
  EXPECT_THAT(Column(player.GetCanUpBuduiList(kMainFormation, 1), &PlayerBuduiData::buduiId),
              ElementsAre(1003, 6001, 1001));
  EXPECT_THAT(Column(player.GetPlayerHeroWithoutFormationList(kMainFormation), &PlayerHeroData::heroId),
              ElementsAre(101));
}

// Works with rings that are equal in everything but the lock, the case in which the model and the
// store could pick different pieces.
class Bag : public Model {
 protected:
  // Makes a new record on each call. Passing one to the model therefore tests that pieces are
  // found by their contents, not by identity.
  static Rec<PlayerItemData> Ring(int lock = 0) { return New(PlayerItemData{101, 0, 5, "1|104", "", lock}); }
  Records<PlayerItemData> Pieces() const { return player.ReturePlayerItemList(); }
  // The model and the store agree on these.
  void ExpectLocks(const std::vector<int>& locks) {
    // Order does not matter here, just how many pieces are locked, before and after a new login.
    EXPECT_THAT(Column(Pieces(), &PlayerItemData::lock), testing::UnorderedElementsAreArray(locks));
    Restart();
    EXPECT_THAT(Column(Pieces(), &PlayerItemData::lock), testing::UnorderedElementsAreArray(locks));
  }
};

TEST_F(Bag, OfEqualPiecesOnlyOneIsLockedOrSold) {
  player.UpDataServerPlayerItemDataList({Ring(), Ring(), Ring(), Ring()});
  Pieces()[2]->lock = 1;
  player.UpDataServerPlayerItemDataOne(Pieces()[2], "");
  ExpectLocks({0, 0, 0, 1});
  // This record is not in the bag itself. It matches a ring that is still unlocked, so a second
  // one gets the lock.
  player.UpDataServerPlayerItemDataOne(Ring(1), "");
  ExpectLocks({0, 0, 1, 1});
  // Asks for an unlocked ring, and one of the two unlocked ones goes. Both locks stay.
  player.DeleteChangPlayerItemData(true, {Ring()});
  ExpectLocks({0, 1, 1});
  // With the last argument set, the same call takes nothing away.
  player.DeleteChangPlayerItemData(true, {Ring()}, true);
  ExpectLocks({0, 1, 1});
}

TEST_F(Bag, ALockPassesToTheTwinOfAPieceThatIsSoldButNotOfOneThatIsWorn) {
  player.UpDataServerPlayerItemDataList({Ring(1), Ring()});
  const Rec<PlayerItemData> worn = Pieces()[0];
  // The false marks a piece that is put on, not sold. It takes its lock along, and the ring left
  // in the bag stays unlocked.
  player.DeleteChangPlayerItemData(false, {worn});
  EXPECT_EQ(worn->lock, 1);
  ExpectLocks({0});

  player.UpDataServerPlayerItemDataList({Ring(1)});
  const Rec<PlayerItemData> twin = Pieces()[0], sold = Pieces()[1];
  player.DeleteChangPlayerItemData(true, {sold});
  // Checks the record itself: the other ring has to remain, and it must be the locked one
  // afterwards.
  EXPECT_THAT(Pieces(), ElementsAre(twin));
  ExpectLocks({1});
}

TEST_F(Bag, IsSortedBySlotLevelAndQualityAndFullAtFiftyOne) {
  for (const auto& [id, level] : {std::pair(101, 9), {301, 1}, {102, 2}, {121, 2}, {111, 9}}) {
    player.UpDatePlayerItemDataLoacl(New(PlayerItemData{.itemid = id, .level = level}));
  }
  // The slot comes first, highest in front, then the level. 111 and 101 tie on both, as do 121 and
  // 102, and quality decides.
  EXPECT_THAT(Column(Pieces(), &PlayerItemData::itemid), ElementsAre(301, 111, 101, 121, 102));
  // Replaces the five pieces from before: were the 50 added to them, the bag would hold 55 and
  // count as full.
  player.GetServerPlayerItemData(Records<PlayerItemData>(50, Ring()));
  EXPECT_FALSE(player.isMaxPlayItemData());
  player.UpDataServerPlayerItemDataOne(New(PlayerItemData{.itemid = 102}), "");
  EXPECT_TRUE(player.isMaxPlayItemData());
}

// Replaces the mission table with six rows, so that the expected texts depend on neither the real
// missions nor their order. Kind 4 occurs in both types, which shows whether a report leaks from
// one into the other.
class Missions : public Model {
 protected:
  Missions() {
    Tables().TakeTable("Mission", R"([
      {"MissionID":1,"Type":1,"Level":1,"SubType":4,"UseId":0,"UseNum":2},
      {"MissionID":2,"Type":1,"Level":1,"SubType":42,"UseId":0,"UseNum":6},
      {"MissionID":3,"Type":1,"Level":2,"SubType":7,"UseId":0,"UseNum":2},
      {"MissionID":7,"Type":3,"Level":1,"SubType":4,"UseId":0,"UseNum":1},
      {"MissionID":8,"Type":3,"Level":1,"SubType":29,"UseId":0,"UseNum":1},
      {"MissionID":9,"Type":3,"Level":1,"SubType":13,"UseId":0,"UseNum":1}])");
  }
  // Asks for the list without reporting any progress.
  std::vector<std::string> List(int type) { return player.MissionListStr(type, -1, 0, true); }
};

TEST_F(Missions, AReportCountsForItsTypeAndKindAloneAndAClaimLasts) {
  for (const int kind : {4, 29, 29, 13}) player.MissionListStr(kDailyMissions, kind, 1, false);
  player.ChangTaskOneEvent(7, kMissionClaimed);
  // Comes after the claim: the count of mission 7 still rises to 2, but its state stays claimed.
  player.MissionListStr(kDailyMissions, 4, 1, false);
  // Each entry reads ID, progress, amount needed, state. A finished mission comes first and a
  // claimed one last. Mission 9 stays at 0, since kind 13 does not move by a report.
  EXPECT_THAT(List(kDailyMissions), ElementsAre("8+2+1+1", "9+0+1+0", "7+2+1+2"));
  EXPECT_THAT(List(kChapterMissions), ElementsAre("1+0+2+0", "2+5+6+0"));
  Restart();
  // The stored form leaves out the amount needed and keeps the table's order, unlike the list on
  // the screen.
  EXPECT_EQ(EventText(OneEventEnums::DeliayTask), "7+2+2|8+2+1|9+0+0");
}

TEST_F(Missions, ProgressNeverFallsAndTheLastGroupStays) {
  player.PlayerBaseData->PlayerLevel = 6;
  List(kChapterMissions);
  // Clears the waiting requests, so that the last check speaks of the steps after this one.
  FinishRequests();
  player.PlayerBaseData->PlayerLevel = 5;
  // Mission 2 follows the player's level but keeps the 6 it had reached, although the level is 5
  // again.
  EXPECT_THAT(List(kChapterMissions), ElementsAre("2+6+6+1", "1+0+2+0"));
  // The table has groups 1 and 2. Asked for a third, the list falls back to the last one, and
  // showing it sends nothing.
  player.GetFindOneEventData(OneEventEnums::CommonTask)->Extend = 3;
  EXPECT_THAT(List(kChapterMissions), ElementsAre("3+2+2+1"));
  EXPECT_FALSE(IsSending());
}

TEST_F(Missions, AClaimDropsDamagedEntriesAndThoseWithoutARow) {
  // One sound entry, followed by an unreadable number, an ID without a mission, an empty piece and
  // one with too few fields.
  player.CreateOneEvent(OneEventEnums::CommonTask, 1, "1+2+1|2+x+0|55+1+1||3");
  player.CreateOneEvent(OneEventEnums::DeliayTask, 0, "");
  player.ChangTaskOneEvent(1, kMissionClaimed);
  EXPECT_EQ(EventText(OneEventEnums::CommonTask), "1+2+2");
  EXPECT_EQ(EventText(OneEventEnums::DeliayTask), "0");
}

TEST_F(Missions, ProgressIsReadFromThePlayer) {
  PlayerBaseData& base = *player.PlayerBaseData;
  base.pveMaxLevel = 31, base.WujinShouhuMaxLevel = 303, base.BattleSkillMaxLevel = 504, base.WujinPataMaxLevel = 202;
  *player.GetPlayerHeroDataByID(102) = {.heroId = 102, .heroRank = 2, .heroLv = 4, .skills = "502+3|x|524+3"};
  player.SetPlayerBuduiDataServerDict({New(PlayerBuduiData{1004, 6, 1})});
  // Kind 38 reads an event that does not exist yet and must give 0. Below, it takes the event's
  // number, 120, while kind 39 takes its text, 7.
  EXPECT_EQ(player.MissionCompete(38, 0), 0);
  player.CreateOneEvent(OneEventEnums::killRewnuData, 120, "7");
  // Each case is kind, UseId and expected value. With progress at 31, stage 26 counts as done, but
  // 31 itself does not. Kind 42 gives the player's level.
  const std::array<int, 3> cases[] = {{1, 26, 1}, {1, 31, 0}, {2, 4, 1},  {3, 3, 1},    {6, 2, 1},  {7, 0, 2},
                                      {9, 0, 2},  {11, 3, 6}, {11, 4, 0}, {12, 0, 4},   {14, 0, 2}, {16, 0, 1},
                                      {17, 0, 0}, {18, 0, 0}, {19, 0, 3}, {21, 0, 1},   {22, 0, 0}, {29, 0, 0},
                                      {36, 0, 0}, {39, 0, 7}, {42, 0, 5}, {38, 0, 120}, {43, 0, 0}};
  for (const auto& [kind, useId, value] : cases) EXPECT_EQ(player.MissionCompete(kind, useId), value) << kind;
  const int quality = Tables().GetBaseCreatureDataByID(102)->Quality;
  EXPECT_GT(player.HuoDeHeroQualityNum({.UseId = std::to_string(quality)}), 0);
  EXPECT_EQ(player.HuoDeHeroQualityNum({.UseId = "9"}), 0);

  // Both skills are noted at level 1 in the hero's text. The book's own level, 3, has to count, or
  // the result would be 0.
  player.GetPlayerHeroDataByID(102)->skills = "502+1|124+1";
  player.SetChangerPlayerSkillBookDataDict({New(PlayerSkillData{124, 3})});
  EXPECT_EQ(player.MissionCompete(3, 3), 1) << "the book that he carries has risen";
}

TEST_F(Missions, TheGoButtonLeadsWhereTheMissionIsDone) {
  using namespace UINotifEnum;
  Hear({OPEN_SHENYUAN_PANEL, OPEN_WANFA_PANEL, OPEN_WANFA_PLAYERGUIDE, OPEN_TIPS_PANEL});
  // Sets the progress, forgets earlier events and presses the button. The result is a copy, so the
  // next call cannot change it.
  const auto go = [&](int progress, int kind, int useId = 0) {
    player.PlayerBaseData->pveMaxLevel = progress;
    heard.clear();
    player.RefureCommonTaskTypeOneEvet(kind, useId);
    return heard;
  };
  EXPECT_THAT(go(11, 1, 21), ElementsAre("OPEN_SHENYUAN_PANEL 2"));
  // At 16 the player gets a hint naming the chapter that is needed; at 21 the same mission opens
  // its panel and the guide.
  EXPECT_THAT(go(16, 18), ElementsAre("第2章解锁"));
  EXPECT_THAT(go(21, 18), ElementsAre("OPEN_WANFA_PANEL", "OPEN_WANFA_PLAYERGUIDE 1"));
  EXPECT_THAT(go(26, 37), ElementsAre("第3章解锁"));
  EXPECT_THAT(go(31, 42), ElementsAre("OPEN_SHENYUAN_PANEL"));
  // Two seconds before six in the morning, while the arena is still closed.
  player.StartClock(static_cast<int64_t>(kTestCalendar) - 3 * 3600 - 2);
  EXPECT_THAT(go(31, 37), ElementsAre("竞技场维护中"));
  // Without this, a request left over from earlier steps could make the last check pass. The three
  // seconds that follow then carry the clock past six.
  FinishRequests();
  Clock::Skip(3);
  // Now the button asks the server instead of raising an event, so the waiting request is the one
  // visible result.
  EXPECT_THAT(go(31, 37), IsEmpty());
  EXPECT_TRUE(IsSending());
}

// Only hit points have a weight, and every hero has 1000 of them.
class Power : public Model {
 protected:
  Power() {
    Tables().TakeTable("EquipRand", R"([{"RandId":1,"Type":1,"Lv10":10,"XiShu":1,"NumValue":1}])");
    Tables().TakeTable("Creature",
                       R"([{"ID":101,"HP":1000,"UpHP":100},{"ID":102,"HP":1000},{"ID":1001,"Persent":10}])");
    // Ranks raise the power, so they are set to 0 to give the heroes the same starting value.
    for (const auto& [id, owned] : player.GetIPlayerHeroDict()) owned->heroRank = 0;
  }
  Rec<PlayerHeroData> hero = player.GetPlayerHeroDataByID(101);
};

TEST_F(Power, OfAHeroGoesByRankSixPiecesAndAtMostThePlayersLevel) {
  // The player is at level 5, so just four steps of 100 count: 1000 + 400 = 1400. Rank 5 makes
  // that 1.5 times as much.
  hero->heroLv = 9;
  hero->heroRank = 5;
  // One piece more than is counted. Each lists attribute 1 twice, worth 10 a time, so six pieces
  // bring 120.
  hero->equipList.assign(7, New(PlayerItemData{.level = 1, .addInfo = "1+1|20"}));
  EXPECT_FLOAT_EQ(player.CalculateHeroPower(*hero), 1400 * 1.5f + 6 * 20);
  EXPECT_FLOAT_EQ(player.SetCretureSingleCalculatedValue(50, 9, 0, 3, 6), 53);
  // Attributes that the tables lack, or that cannot be read, give nothing.
  hero->equipList = {New(PlayerItemData{.level = 1, .addInfo = "1+999+q|20"})};
  EXPECT_FLOAT_EQ(player.CalculateHeroPower(*hero), 1400 * 1.5f + 10);
}

TEST_F(Power, OfAFormationIsThatOfItsHeroesTimesItsTroops) {
  // Hero 110 is not owned and adds nothing. One hero of 1000 gives 100, and the second raises it
  // to 130.
  EXPECT_EQ(player.CalculatePlayerPVPPower("101+102+110|0+0|601"), 130);
  EXPECT_EQ(player.CalculatePlayerPVPPower("101|0+1001"), 133);
  Tables().GetBaseCreatureDataByID(101)->HP = 600'009;
  EXPECT_EQ(player.CalculatePlayerPVPPower("101|0"), 60'000);
  // Two billion is close to the limit of an int. The result has to stay between 58,000 and 60,000
  // instead of wrapping round.
  Tables().GetBaseCreatureDataByID(101)->HP = 2'000'000'000;
  EXPECT_NEAR(player.CalculatePlayerPVPPower("101|1001"), 59'000, 1000);
}

TEST_F(Power, OfASnapshotSkipsWhatItCannotRead) {
  // In the PVPV2 case just the first entry counts: the second has seven numbers behind the #
  // instead of eight, and the third has a 0 as its last number before it.
  const std::pair<const char*, int> cases[] = {
      {"", 0},
      {"PVPV1|2+1001+0+1#10+0+0+0+0+0+0+1", 0},
      {"PVPV2|2+1001+0+1#5+0+0+0+0+0+0+1|2+1001+0+1#90+0+0+0+0+0+0|2+1001+0+0#90+0+0+0+0+0+0+1", 2},
      {"PVPV3|2+1001+0+4#100+0+0+0+0+0+0+1", 348},
      {"PVPV3|2+1001+0+100#100+0+0+0+0+0+0+1", 15'000},
      {"PVPV3|1+101+0+1#7+0+0+0+0+0+0+1|1+102+0+1#7+0+0+0+0+0+0+1|3+1+0+1#7+0+0+0+0+0+0+1", 780},
  };
  for (const auto& [snapshot, power] : cases) EXPECT_EQ(player.NewCalculatePlayerPVPPower(snapshot), power) << snapshot;
}

TEST_F(Power, OfTheArenaCardFollowsTheArenaFormation) {
  player.CreateFormationData(kMainFormation, "101+0+0|0+0+0|601");
  const Rec<PlayerPVPBaseData> card = player.CrateNewPlayerPvpData()->playerPVPInfo;
  EXPECT_EQ(card->power, 100);
  player.AddFormationDataPlayerHeroServer(1, kMainFormation, 102);
  // The main formation has changed, but the card describes the arena, so its power stays.
  EXPECT_EQ(card->power, 100);
  player.AddFormationDataPlayerHeroServer(2, kArenaFormation, 102);
  // The card fetched at the start shows the new value, so the edit must have updated that same
  // record.
  EXPECT_EQ(card->power, 130);
}

Records<HighPlayerData> Ranked(int firstId, int count) {
  Records<HighPlayerData> entries;
  // Places run backwards, the worst first: Ranked(1, 150) gives player 1 place 150 and player 150
  // place 1. A list in the right order therefore proves that the model sorted it.
  for (int i = 0; i < count; ++i) entries.push_back(New(HighPlayerData{.rankLv = count - i, .playerId = firstId + i}));
  return entries;
}

TEST_F(Model, TheGuardRankingKeepsItsFirstHundredAndTheTowersIsReplaced) {
  // Player 1005 appears in the second reply alone, at place 15.
  player.PlayerBaseData->userid = 1005;
  player.CreateOneEvent(OneEventEnums::ShouhuModelTongGuo, 700, "0");
  for (const auto& reply : {Ranked(1, 150), Ranked(1000, 20)}) {
    player.SetHighPlayerDataListDict(reply);
    player.SetWujinpataHighPlayerDataListDict(reply);
  }
  EXPECT_EQ(player.GetShouHuPlayerDataList().size(), 100u);
  // The first hundred that arrived are players 1 to 100. Of these, player 100 has the best place,
  // 51, and leads after sorting. The second reply finds the list full.
  EXPECT_EQ(player.GetShouHuPlayerDataList()[0]->playerId, 100);
  // Adding an entry that is already listed must not make it appear twice.
  player.SetHighPlayerDataDict(player.GetShouHuPlayerDataList()[0]);
  EXPECT_EQ(player.GetShouHuPlayerDataList().size(), 100u);
  // The player is not in the guard ranking, so the place is -1 and the levels come from the event
  // stored above.
  EXPECT_EQ(player._highPlayerData->rankLv, -1);
  EXPECT_EQ(player._highPlayerData->levels, 700);
  EXPECT_EQ(player.GetPataPlayerDataList().size(), 20u);
  // The second reply has replaced the first. Place 15 is index 14, and it is the player's own
  // entry, to which the model gives his name.
  EXPECT_EQ(player._wujinpatahighPlayerData, player.GetPataPlayerDataList()[14]);
  EXPECT_EQ(player._wujinpatahighPlayerData->playerName, player.PlayerBaseData->nickName);
}

TEST_F(Model, AResultIsCappedAndNeedsNoRankingBeforeIt) {
  player.AddHighPlayerDataServer(6500, "101");
  player.AddWujinpataDataServer(6000, "102");
  const PlayerBaseData& base = *player.PlayerBaseData;
  // 6500 is cut to 6000 here, and the tower below stops at 5800. Without a ranking the place is
  // -1.
  EXPECT_THAT(*player._highPlayerData, testing::FieldsAre(base.nickName, base.portrait, 6000, -1, base.userid, "101"));
  EXPECT_EQ(player._wujinpatahighPlayerData->levels, 5800);
}

TEST_F(Model, OnlyTheOlderFormOfAFormationBindsAHero) {
  const auto free = [&] { return Column(player.GetPlayerHeroDataJueXingList(), &PlayerHeroData::heroId); };
  // The older form separates heroes by semicolons. 102 opens the second group and is bound; 101
  // does not occur and stays free.
  player.GetFormationDatasDict()[kMainFormation]->formation = "7+0+0;102+1+1";
  player.GetFormationDatasDict()[kArenaFormation]->formation = "";
  EXPECT_THAT(free(), ElementsAre(101));
}

}  // namespace
}  // namespace ember
