// From the first start to the next day, without screens; and the client's side of the other requests.
#include "engine/base/files.h"
#include "engine/base/text.h"
#include "game/framework/scene_system.h"
#include "game/records/arena_messages.h"
#include "game/records/player_registry.h"
#include "game/records/service/dispatcher.h"
#include "game/screens/login/login_screen.h"
#include "tests/game/records/service_fixture.h"

namespace ember {
namespace {

using testing::ElementsAre;
using testing::IsEmpty;

// Holds the checks shared by the first run and the run after the restart, so each value must come
// out the same from the fresh role and from the stored one. Money and mail state are left to the
// callers because claiming the mail changes them in between.
void ExpectStartingLists() {
  EXPECT_EQ(Player().GetPlayerBuduiDict().size(), 3);
  EXPECT_EQ(Player().GetPlayerHeroDataByID(102)->skills, Tables().GetBaseCreatureDataByID(102)->Skill);
  EXPECT_EQ(Player().GetPlayerSkillBookDataList().at(130)->level, 1);
  EXPECT_EQ(Player().GetFormationDatasDict().at(2)->formation, "101+0+0|1001+2001+6001|601+604+614");
  EXPECT_EQ(Player().GetFindOneEventData(4)->EventStr, std::to_string(kNow));
  EXPECT_EQ(Player().GetFindOneEventData(5)->Extend, kNow);
  EXPECT_EQ(Player()._PlayerPvpData->suzerain->playerPVPInfo->userId, 0);
  EXPECT_EQ(Scenes().CurrentSceneName, "GameHall");
}

// Runs in a process of its own, so what the parent test sees afterwards can only have come through
// the store. The steps need this order: log in without a role, create it, claim the mail, then
// change the item list and a preference.
void FirstDay() {
  // Drops what was announced before the login. ElementsAre below compares the whole list, so a
  // leftover entry would fail it.
  Heard();
  LogInAgain();
  EXPECT_THAT(Heard(), ElementsAre("OPEN_WAIT_PANEL off", "OPEN_LOGIN_NAME"));
  EXPECT_FALSE(Preferences::Has("PlayerId"));
  // The name holds a quotation mark and characters outside ASCII, so it comes back intact only if
  // stored text is escaped and decoded properly. The parent test compares it after the restart.
  Finish(LoginView::CreateRole("云\"岚"));
  ExpectStartingLists();
  const auto mail = Player().GetPlayerMailList().at(0);
  // A mail is claimed by its creation time, which takes the place of an award id. It pays 3000,
  // which lifts the money from 1000 to 4000.
  EXPECT_TRUE(Finish(PlayerBaseHelper::OnGetAwardByConfigAsync(ConfigGetAward::Mail, mail->createtime, 0)));
  EXPECT_EQ(Player().PlayerBaseData->money, 4000);
  Player().UpDataServerPlayerItemDataList({New(PlayerItemData{.itemid = Tables().GetItemDataDict().begin()->first})});
  Preferences::SetInt("1MigongId", 12);
  // Changes to the model travel to the store as requests. Without this wait the process could end
  // while the item is still on its way, and the parent would not find it.
  FinishRequests();
}

TEST(Login, ANewRoleClaimsItsMailAndIsThereAfterARestart) {
  const LogCatcher log;
  ASSERT_TRUE(RunInOwnProcess(FirstDay));
  Heard();
  LogInAgain();
  // With a stored role the login goes on to the loading and main panels. OPEN_LOGIN_NAME must not
  // appear here, as it did in the first run.
  EXPECT_THAT(Heard(),
              ElementsAre("OPEN_WAIT_PANEL off", "CLOSE_LOGIN_PANEL", "OPEN_LOADING_PANEL", "OPEN_MAIN_PANEL"));
  ExpectStartingLists();
  const PlayerBaseData& base = *Player().PlayerBaseData;
  EXPECT_EQ(base.nickName, "云\"岚");
  // The claimed mail accounts for 3000 of the 4000 money and 1000 of the 1200 crystals. The level
  // progress below it must survive the restart in the same way.
  EXPECT_THAT((std::array{base.money, base.crystal, base.skillPoint, base.energy, base.EquipGoin, base.PlayerLevel}),
              ElementsAre(4000, 1200, 1300, 6, 3000, 5));
  EXPECT_THAT((std::array{base.pveMaxLevel, base.WujinPataMaxLevel, base.WujinShouhuMaxLevel, base.BattleMoneyMaxLevel,
                          base.BattleSkillMaxLevel, base.BattleExpMaxLevel, base.BattleEquipMaxLevel}),
              ElementsAre(11, 201, 301, 401, 501, 601, 701));
  EXPECT_EQ(Player().GetPlayerMailList().at(0)->state, kMailRead);
  EXPECT_EQ(Player().ReturePlayerItemList().size(), 1);
  // Six pieces are expected for each counted Zhangjie and one more at the end, so a count of 10
  // would need 61 pieces. Taking the count from the table keeps the check right when rows are
  // added.
  EXPECT_EQ(Split(Player().GetFindOneEventData(3)->EventStr, '|').size(), 6 * Tables().GetMigongZhangjieCount() + 1);
  EXPECT_EQ(Preferences::GetInt("1MigongId"), 12);
  EXPECT_THAT(log.Problems(), IsEmpty());
}

// Each pass gives 500 gold on top of the starting 1000, lets the process end after some seconds
// and then ruins the main file. After 1 second the surviving copy is older than the gift and holds
// 1000; after 190 seconds it holds 1500.
TEST(Login, AFileThatIsDamagedAfterAKillCostsAFewMinutesAndNeverTheRole) {
  for (const auto& [seconds, gold] : {std::pair(1, 1000), {190, 1500}}) {
    ASSERT_TRUE(RunInOwnProcess([&] {
      LogInNewPlayer();
      RunFrames();
      GivePlayer("1:12:500");
      RunSeconds(seconds);
      // Changes the store once more after the wait, so the main file has moved on from the copy
      // before it is damaged.
      Preferences::SetInt("written after the copy", 1);
      RunFrames();
    }));
    // Overwrites the whole file, so the read on the next line can't be served from it.
    WriteFile(DataFolder() / "preferences.db", std::string(5000, 'x'));
    EXPECT_EQ(Stored<PlayerBaseInfo>().Money, gold);
    // The store has to be closed before its folder is deleted, and the folder has to go so that
    // the second pass starts without a role.
    Preferences::Close();
    std::filesystem::remove_all(DataFolder());
  }
}

TEST(Login, ADamagedPlayerIsNotOfferedANewRole) {
  // A lone brace is a record that exists but can't be parsed. That must lead to the question
  // whether to set the data aside and start over, not to the name panel, which is for players
  // without a record.
  Preferences::SetText("PlayerBaseInfo", "{");
  Heard();
  LogInAgain();
  EXPECT_THAT(Heard(), ElementsAre("OPEN_COMMON_PANEL 存档数据无法读取，原数据已保留", "OPEN_WAIT_PANEL off",
                                   "OPEN_COMMON_PANEL 存档数据无法读取。是否把它另存一份，然后重新开始？"));
}

TEST(Login, ADayIsPaidOnceAlsoIn2040) {
  LogInNewPlayer();
  // This date is about 2.21 billion seconds after 1970, beyond the 2,147,483,647 that a signed
  // 32-bit number holds. A time cut to 32 bits anywhere on the way would spoil the comparison of
  // days.
  Clock::DriveByHand(UtcSeconds({.year = 2040, .month = 3, .day = 9}));
  LogInAgain();
  const int gems = Player().PlayerBaseData->crystal;
  // The second login falls on the same day and must add nothing. The check against 200, the
  // starting amount, makes sure that the first one did pay.
  LogInAgain();
  EXPECT_GT(gems, 200);
  EXPECT_EQ(Player().PlayerBaseData->crystal, gems);
}

TEST(Login, ARoleThatCannotBeMadeWholeIsNotMadeAtAll) {
  // Creating a role needs rows of this table. With none, the request must fail before its first
  // write, so the store is still empty at the end and holds no half of a role.
  UseTable("GlobalSet", "[]");
  Heard();
  LogInNewPlayer();
  EXPECT_THAT(Heard(), ElementsAre("OPEN_WAIT_PANEL on", "OPEN_WAIT_PANEL off", "OPEN_TIPS_PANEL 服务器 数据错误"));
  EXPECT_EQ(Trim(AllStoredTexts()), "");
}

TEST(Login, APlayerWhoLoggedInElsewhereIsTold) {
  Heard();
  LogInAgain();
  // Type 1 passes without a notice and type 2 raises one. The order matters, since a notice from
  // type 2 would hide a wrong one from type 1.
  MessageDispatcherComponent::Handle(G2C_PlayerOffline{.mPlayerOfflineType = 1});
  EXPECT_FALSE(LastNotice());
  MessageDispatcherComponent::Handle(G2C_PlayerOffline{.mPlayerOfflineType = 2});
  EXPECT_TRUE(LastNotice());
}

// The tests begin on a Monday at 9:00.
TEST(DayRefresh, GoesByTheDayOfTheMonthAndResetsWeeklyScores) {
  // Hours count from kNow: lastHour is the refresh time already stored, nowHour is where the clock
  // is put. byLogin chooses whether the login or the poll notices the new day, because the two
  // treat the weekly scores differently.
  struct Case {
    const char* what;
    int lastHour, nowHour;
    bool byLogin, refreshes, guardScoreStays, towerScoreStays;
  };
  // From Monday 9:00, hour 14 is 23:00 and hour 15 is midnight. Hour 744 is 31 days on and has the
  // same day number, so nothing refreshes. The poll clears the guard score when it runs on a
  // Monday, but on a Tuesday it clears nothing however long the gap. The login also looks back
  // over the gap: after weeks it clears both scores. For the tower, whose day is Thursday, a
  // Friday login clears the score after 25 hours but not after 24.
  const Case kCases[] = {
      {"same day", 0, 14, true, false, true, true},
      {"midnight at UTC+8", 14, 15, false, true, true, true},
      {"same day of the next month", 0, 31 * 24, true, false, true, true},
      {"poll on a Monday", -24, 0, false, true, false, true},
      {"poll on a Tuesday after weeks", -20 * 24, 24, false, true, true, true},
      {"login on a Tuesday after weeks", -20 * 24, 24, true, true, false, false},
      {"Friday, 25 hours after Thursday", 3 * 24 - 1, 4 * 24, true, true, true, false},
      {"Friday, 24 hours after Thursday", 3 * 24, 4 * 24, true, true, true, true},
      {"Sunday after Wednesday", 2 * 24, 6 * 24, true, true, true, false},
  };
  LogInNewPlayer();
  // Kept so that each case can put the base record back; otherwise crystals paid in one case would
  // count in the next.
  const auto start = Stored<PlayerBaseInfo>();
  for (const Case& c : kCases) {
    SCOPED_TRACE(c.what);
    Clock::DriveByHand(kNow + c.nowHour * kHour);
    DataCacheComponent::Set(start);
    // Event 4 carries the time of the last refresh as text and a counter in extend. Events 2 and
    // 14 carry the guard and tower scores, and 77 and 88 are told apart easily when one is
    // cleared.
    StoreEvent(4, std::to_string(kNow + c.lastHour * kHour), 2);
    StoreEvent(2, "5", 77);
    StoreEvent(14, "5", 88);
    // Just one of the two requests may be sent per case, since the first to notice the new day
    // also stores it and the other would then find nothing to do.
    EXPECT_EQ(c.byLogin ? Send(C2G_LoginGateGame{})->isKuaTian : Send(C2G_GetResTime{})->isKuaTian, c.refreshes);
    EXPECT_EQ(StoredEvent(4)->extend, c.refreshes ? 11 : 2);
    // A refresh takes the crystals from 200 to 1000 and the counter of event 4 from 2 to 11.
    EXPECT_EQ(Stored<PlayerBaseInfo>().Crystal, c.refreshes ? 1000 : 200);
    EXPECT_EQ(StoredEvent(2)->extend, c.guardScoreStays ? 77 : 0);
    EXPECT_EQ(StoredEvent(14)->extend, c.towerScoreStays ? 88 : 0);
  }
}

TEST(DayRefresh, ALoginOnANewDayReadsABrokenTimeAsZeroAndFreesTheVault) {
  LogInNewPlayer();
  // Text that isn't a number reads as time zero, which lies on another day, so the login refreshes
  // instead of failing. The energy then stands at 15, and the preference set to 3 reads 0 again.
  StoreEvent(4, "soon");
  Preferences::SetInt("baokushangdianshuaxin0", 3);
  LogInAgain();
  EXPECT_EQ(Player().PlayerBaseData->energy, 15);
  EXPECT_EQ(Preferences::GetInt("baokushangdianshuaxin0"), 0);
}

TEST(DayRefresh, ThePollBringsModelAndStoreToTheSameNewDayOnce) {
  LogInNewPlayer();
  Finish(PlayerBaseHelper::OnC2G_AddOrJianshaoSkillAsync(0, 4));
  // Gives events 6 and 18 contents that a new day must replace, so that equal values in model and
  // store below can't simply be untouched ones.
  Player().CreateOneEvent(6, 3, "1+1+1");
  Player().CreateOneEvent(18, 0, "55");
  // The refresh must also get through when the model lacks one of the events. That is why 2 is
  // absent from the ids compared below.
  Player().GetOneEventData().erase(2);
  // Yesterday's values must be in the store before the clock moves, or they would arrive after the
  // refresh.
  FinishRequests();
  Preferences::SetInt("baokushangdianshuaxin0", 3);
  Heard();
  Clock::Skip(kDay);
  RunFrames(3);
  // A single entry means that the main screen is told once, even though several records changed.
  EXPECT_THAT(Heard(), ElementsAre("UPDATE_MAIN_RES"));
  EXPECT_EQ(Preferences::GetInt("baokushangdianshuaxin0"), 0);
  EXPECT_EQ(Player().PlayerBaseData->energy, 15);
  EXPECT_EQ(Player().PlayerBaseData->crystal, 1000);
  // Model and store are compared with each other event by event, since a value right on one side
  // alone would come back wrong at the next push or the next login.
  for (const int id : {4, 5, 6, 14, 18}) {
    EXPECT_EQ(Player().GetFindOneEventData(id)->Extend, StoredEvent(id)->extend) << id;
    EXPECT_EQ(Player().GetFindOneEventData(id)->EventStr, StoredEvent(id)->eventStr) << id;
  }
  EXPECT_EQ(StoredEvent(6)->eventStr, "0");
  EXPECT_EQ(StoredEvent(18)->extend, 10);

  // Pushes the new counter together with yesterday's time. If that time replaced the newer one in
  // the store, a following poll would see a new day again and pay once more; the crystals must
  // stay at 1000.
  Player().CreateOneEvent(4, 20, std::to_string(kNow));
  RunSeconds(31);
  EXPECT_EQ(StoredEvent(4)->extend, 20);
  EXPECT_EQ(Stored<PlayerBaseInfo>().Crystal, 1000);
}

TEST(DayRefresh, APushFromYesterdayThatWaitsBehindThePollDoesNotUndoTheNewDay) {
  LogInNewPlayer();
  Clock::Skip(kDay);
  // Stops as soon as a request is waiting, before it is answered. The two pushes below then queue
  // behind the poll while still carrying yesterday's values.
  ASSERT_TRUE(RunUntil([] { return Session().HasWaitingRequests(); }));
  Player().CreateOneEvent(4, 11, std::to_string(kNow));
  Player().CreateOneEvent(6, 3, "1+1+2");
  FinishRequests();
  // The outdated push says 11, but the new day's 20 must win in both model and store. Event 6
  // likewise ends as "0" and not as the pushed "1+1+2".
  EXPECT_EQ(Player().GetFindOneEventData(4)->Extend, 20);
  EXPECT_EQ(StoredEvent(4)->extend, 20);
  EXPECT_EQ(StoredEvent(6)->eventStr, "0");
}

TEST(DayRefresh, LastWeeksScoreDoesNotComeBackWithTheNextAttempt) {
  LogInNewPlayer();
  Player().CreateOneEvent(2, 77, "3");
  Player().CreateOneEvent(14, 88, "3");
  FinishRequests();
  // Three days after Monday the poll falls on the tower's reset day, so event 14 is cleared while
  // event 2 keeps its 77.
  Clock::Skip(3 * kDay);  // to Thursday
  RunFrames(3);
  // Sends the model's own copies back, as the next attempt would. If the poll had cleared only the
  // store, the old 88 would return here.
  Player().SingerUpDatePlayerOneEventServerDict({Player().GetFindOneEventData(2), Player().GetFindOneEventData(14)});
  FinishRequests();
  EXPECT_EQ(StoredEvent(2)->extend, 77);
  EXPECT_EQ(StoredEvent(14)->extend, 0);
}

TEST(Requests, ARefusalIsShownAndAnErrorWithoutTextCountsAsSuccess) {
  LogInNewPlayer();
  Heard();
  // The starting 200 crystals don't cover this draw. The refusal must both show its text and make
  // the call return false.
  EXPECT_FALSE(Finish(PlayerBaseHelper::OnGetAwardByConfigAsync(ConfigGetAward::ChouTroop, 1, 2, false)));
  EXPECT_THAT(Heard(), ElementsAre("OPEN_WAIT_PANEL on", "OPEN_WAIT_PANEL off", "OPEN_TIPS_PANEL 货币不足"));
  EXPECT_FALSE(Finish(PlayerBaseHelper::OnUpdateExpGoinAsync(1, nullptr)));

  // The reply has an error number but no message, which the client takes as success. It answers
  // portrait 3 to a request for 2, which shows that the model follows the reply.
  MessageDispatcherComponent::ReplaceHandlers<C2G_ChangeIcon>([](const auto&, auto& reply) {
    reply.error = 1;
    reply.playerBase = New(PlayerBaseDataServer{.portrait = 3});
  });
  EXPECT_TRUE(Finish(PlayerBaseHelper::OnC2G_ChangeIconAsync(2, 1)));
  EXPECT_EQ(Player().PlayerBaseData->portrait, 3);
  // The reply's record leaves money at its default of 0, so only the portrait may be taken from
  // it.
  EXPECT_EQ(Player().PlayerBaseData->money, 1000);
}

TEST(Requests, GrantedTroopsHeroesAndSkillsReachTheModel) {
  LogInNewPlayer();
  GivePlayer("4:1002:3|2:103:1|3:124:5");
  // The first card of a troop not yet owned turns into the troop itself, so three cards leave two.
  EXPECT_EQ(Player().GeBuduiDataById(1002)->buduiNum, 2);
  EXPECT_EQ(Player().GetPlayerHeroDataByID(103)->heroLv, 1);
  EXPECT_EQ(Player().GetPlayerSkillBookDataList().at(124)->level, 2);
  FinishRequests();
  const size_t heroes = Stored<PlayerHeroInfo>().HeroList.size();
  Finish(PlayerHeroHelper::OnDeleteHeroAsync({Player().GetPlayerHeroDataByID(103)}));
  EXPECT_EQ(Stored<PlayerHeroInfo>().HeroList.size(), heroes - 1);
}

TEST(Requests, CardsOfOneTroopFromAnAwardAndFromItsCallerAddUp) {
  LogInNewPlayer();
  UseTable("MissionLeader", R"([{"id":1,"Reward":"4:1001:3|4:1002:3|4:2002:3"}])");
  const auto findCard = [](int id) {
    auto troop = Player().GeBuduiDataById(id);
    // The comparison adds 1 only if the troop is already owned. For a new one the lookup returns a
    // record with another id, which then takes this id without counting a card.
    troop->buduiNum += troop->buduiId == id;
    troop->buduiId = id;
    Player().UpDataServerPlayerBuduiDataList({troop});
  };
  // The award is deliberately not awaited, so the next two cards are found while its reply is
  // under way. The third is found after it has arrived.
  const auto award = PlayerBaseHelper::OnGetAwardByConfigAsync(ConfigGetAward::MissionLeader, 1, 0);
  findCard(1001);
  findCard(1002);
  ASSERT_TRUE(RunUntil([&] { return award.IsDone(); }));
  findCard(2002);
  FinishRequests();
  // 1001 is owned from the start and gets 3 + 1 = 4. The other two are new, so one of their four
  // cards becomes the troop and 3 remain, whether the award or the found card came first.
  for (const auto& [id, cards] : {std::pair(1001, 4), {1002, 3}, {2002, 3}}) {
    EXPECT_EQ(Player().GeBuduiDataById(id)->buduiNum, cards) << id;
    EXPECT_EQ(LastWith(Stored<PlayerBuduiInfo>().BuduiList, &PlayerBuduiData::buduiId, id)->buduiNum, cards) << id;
  }
}

TEST(Requests, ASecondPressNeitherPaysForTheSameHeroLevelNorRefundsItAgain) {
  LogInNewPlayer();
  GivePlayer("1:17:1000");
  const auto pressTwice = [](int type) {
    // The first press isn't awaited, so the second meets a request still in progress and must
    // return false without sending a second payment or refund.
    PlayerBaseHelper::OnUpdateExpGoinAsync(type, Player().GetPlayerHeroDataByID(101));
    EXPECT_FALSE(Finish(PlayerBaseHelper::OnUpdateExpGoinAsync(type, Player().GetPlayerHeroDataByID(101))));
    return Stored<PlayerBaseInfo>().ExpGoin;
  };
  EXPECT_EQ(pressTwice(1), 1000 - Tables().GetExpLv(1)->Exp);
  EXPECT_EQ(pressTwice(-1), 1000);
}

TEST(Requests, AListThatIsUnderWayDoesNotUndoALaterChange) {
  LogInNewPlayer();
  PlayerBuduiHelper::OnGetBuduiListAsync();
  // The list was requested before this change, so its reply is older than the model. Taking it
  // over as it stands would put the count of 7 back.
  Player().UpDataServerPlayerBuduiDataList({New(PlayerBuduiData{1001, 1, 7})});
  FinishRequests();
  EXPECT_EQ(Player().GeBuduiDataById(1001)->buduiNum, 7);
}

TEST(Requests, AGiftCodeIsNotedWithItsRewardAndNeverLogged) {
  LogInNewPlayer();
  const LogCatcher log;
  GameCofigComponent::Inst().TakeGiftCodes(
      R"([{"Code":"SECRET01","Award":"1:11:100|1:17:9|4:1001:1"},{"Code":"SECRET02","Award":"0"}])");
  // Codes are matched by exact case, so the lower-case spelling counts as unknown.
  EXPECT_EQ(Send(C2G_GetExchange{.exchangeCode = "secret01"})->message, "兑换码不存在");
  Send(C2G_GetExchange{.exchangeCode = "SECRET01"});
  // The code is noted by the same request that grants its reward. Later codes are joined with '|',
  // and one whose award is "0" is noted too.
  EXPECT_EQ(StoredEvent(13)->eventStr, "SECRET01");
  Send(C2G_GetExchange{.exchangeCode = "SECRET02"});
  EXPECT_EQ(StoredEvent(13)->eventStr, "SECRET01|SECRET02");
  Heard();
  Finish(ExchangeHelper::OnGetExchangeAwardAsync("SECRET01"));
  EXPECT_THAT(Heard(), testing::Contains("OPEN_AWARD_PANEL 1:11:100|1:17:9|4:1001:1"));
  Finish(ExchangeHelper::OnGetExchangeAwardAsync("SECRET02"));
  EXPECT_TRUE(Player().CheckExchanged("SECRET01") && Player().CheckExchanged("SECRET02"));
  EXPECT_EQ(Player().PlayerBaseData->crystal, 400);
  EXPECT_EQ(Stored<PlayerBaseInfo>().ExpGoin, 0);

  // Writes a request and the stored event record to the log on purpose. LogText has to leave the
  // codes out of both for the last check to pass.
  LogMessage("{} {}", LogText(C2G_GetExchange{.exchangeCode = "SECRET01"}), LogText(Stored<PlayerOneEventInfo>()));
  // This list breaks off in its second entry. The whole of it is discarded, so even the complete
  // first code is unknown afterwards, and the complaint about it must not quote the input.
  GameCofigComponent::Inst().TakeGiftCodes(R"([{"Code":"SECRET01","Award":"1:11:100"},{"SECRET02")");
  EXPECT_EQ(Send(C2G_GetExchange{.exchangeCode = "SECRET01"})->message, "兑换码不存在");
  EXPECT_FALSE(log.Has("SECRET"));
}

TEST(Arena, IsClosedButWhatFollowsRunsAndEditsPassesQuietly) {
  LogInNewPlayer();
  Heard();
  const LogCatcher log;
  // These calls stand for what the game sends on its own. Their refusals may show no tip and log
  // no problem, as nobody asked for them.
  PlayerPvpHelper::OnSetPlayerPvpFormationAsync(1);
  PlayerPvpHelper::OnSetPvpFightReslutAsync(5, 1, 0, 1, 0);
  PlayerPvpHelper::OnGetCaptiveInfoAsync();
  PlayerPvpHelper::OnGetHighPlayerListAsync();
  PlayerFightReportHelper::OnGetFightReportListAsync();
  PlayerFightReportHelper::OnUpdateFightReportAsync(New<PlayerFightReportData>());
  PlayerFightReportHelper::OnDeleteFightReportAsync(New<PlayerFightReportData>());
  for (const auto load : {&HighPlayerHelper::OnGetHighPlayerListAsync, &HighPlayerHelper::OnGetJiXieHighPlayerListAsync,
                          &WujinpataHelper::OnGetHighPlayerListAsync})
    load();
  for (const auto send : {&HighPlayerHelper::OnUpdateHighPlayerAsync, &HighPlayerHelper::OnUpdateJixieHighPlayerAsync,
                          &WujinpataHelper::OnUpdateHighPlayerAsync})
    send(New<HighPlayerData>());
  FinishRequests();
  EXPECT_THAT(log.Problems(), IsEmpty());

  EXPECT_FALSE(Finish(PlayerPvpHelper::OnGetSelfPvpInfoAsync(true)));
  EXPECT_FALSE(Finish(PlayerPvpHelper::OnGetPlayerFightInfoAsync(5, 2)));
  Finish(PlayerPvpHelper::OnSheMianFuloAsync(5));
  // Heard() still covers everything since the start of the test, so exactly 3 also proves that the
  // background calls above showed no such tip.
  EXPECT_EQ(std::ranges::count(Heard(), "OPEN_TIPS_PANEL 单机模式下没有其他玩家"), 3);
}

TEST(Arena, JoiningCostsGemsAndSendsTheCard) {
  LogInNewPlayer();
  Heard();
  Rec<PlayerPVPBaseData> card;
  // This error number makes the client ask whether to join. The call itself still returns true,
  // and nothing is sent or paid until the notice is answered with yes.
  MessageDispatcherComponent::ReplaceHandlers<C2G_GetSelfPvpInfo>(
      [](const auto&, auto& reply) { reply.error = 210011; });
  MessageDispatcherComponent::ReplaceHandlers<C2G_SetPlayerPvpFormation>(
      [&](const auto& request, auto&) { card = request.playerPvpInfo; });
  EXPECT_TRUE(Finish(PlayerPvpHelper::OnGetSelfPvpInfoAsync(true)));
  LastNotice()->yes();
  FinishRequests();
  // Joining takes 100 of the 200 starting crystals.
  EXPECT_EQ(Player().PlayerBaseData->crystal, 100);
  EXPECT_EQ(card->nickName, Player().PlayerBaseData->nickName);
  EXPECT_GT(card->power, 0);
}

TEST(Arena, AWinReloadsTheOwnRecordAndSendsTheRankingEntry) {
  LogInNewPlayer();
  Rec<HighPlayerData> entry;
  // Echoes the result, so the fourth argument of the calls below decides between loss and win.
  MessageDispatcherComponent::ReplaceHandlers<C2G_SetPvpFightReslut>(
      [](const auto& request, auto& reply) { reply.winResult = request.winResult; });
  MessageDispatcherComponent::ReplaceHandlers<C2G_GetSelfPvpInfo>([](const auto&, auto& reply) {
    reply.playerPvpInfo = New(PlayerPVPData{New(PlayerPVPBaseData{.power = 900, .rank = 30}), New<CaptiveData>()});
  });
  MessageDispatcherComponent::ReplaceHandlers<C2G_UpPVPHighPlayerData>(
      [&](const auto& request, auto&) { entry = request.playerHighData; });
  Finish(PlayerPvpHelper::OnSetPvpFightReslutAsync(5, 0, 0, 0, 1));
  EXPECT_FALSE(entry);
  Finish(PlayerPvpHelper::OnSetPvpFightReslutAsync(5, 0, 0, 1, 1));
  // Rank 30 and power 900 occur only in the reloaded record, so the entry must have been built
  // after that reload. After the loss above, no entry may be sent at all.
  EXPECT_EQ(entry->levels, 30);
  EXPECT_EQ(entry->playerformation, "900");
}

TEST(Arena, TheOccupierOfAnOpponentsCityIsKeptWithHisBoard) {
  MessageDispatcherComponent::ReplaceHandlers<C2G_GetPlayerFightInfo>([](const auto& request, auto& reply) {
    reply.playerData = New(PlayerFightData{.userId = request.userId});
    // For opponent 5 the occupier's id is 0, which stands for nobody, so one entry is kept. For
    // opponent 7 it is 2, and that fighter's board must be found under 2.
    reply.zLZPlayerData = New(PlayerFightData{.userId = request.userId - 5, .formation3 = "board"});
  });
  EXPECT_TRUE(Finish(PlayerPvpHelper::OnGetPlayerFightInfoAsync(5, 2)));
  EXPECT_EQ(Player().GetLocalPlayerFightDataDict().size(), 1);
  EXPECT_TRUE(Finish(PlayerPvpHelper::OnGetPlayerFightInfoAsync(7, 2)));
  EXPECT_EQ(Player().GetLocalPlayerFightDataDict().at(2)->Formation3, "board");
}

TEST(Arena, TheTowerTakesNoEntriesEarlyOnThursday) {
  for (const auto& [hour, sends] : {std::pair(-1, true), {0, false}, {5, false}, {6, true}}) {
    // kNow plus three days is Thursday 9:00, and the offset moves it to the wanted hour. Hour -1
    // is thus Wednesday 23:00. Entries are held back from 0:00 until before 6:00.
    Player().StartClock(kNow + 3 * kDay + (hour - 9) * kHour);
    WujinpataHelper::OnUpdateHighPlayerAsync(New<HighPlayerData>());
    // Has to be read before FinishRequests empties the queue, which in turn keeps one case from
    // showing up in the next.
    EXPECT_EQ(Session().HasWaitingRequests(), sends) << hour;
    FinishRequests();
  }
}

}  // namespace
}  // namespace ember
