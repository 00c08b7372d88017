// The queue, the stored form, and what happens when either meets something broken.
#include "engine/app/application.h"
#include "engine/base/files.h"
#include "engine/time/frame.h"
#include "game/records/service/dispatcher.h"
#include "game/records/service/opcode_table.h"
#include "tests/game/records/service_fixture.h"

namespace ember {
namespace {

using testing::ElementsAre;
using testing::IsEmpty;

// Makes moreRequests + 1 calls, each only after the reply to the one before, and notes the frame
// of each reply. The vector belongs to the caller and has to outlive the coroutine.
Task<> NoteReply(std::vector<int>* frames, int moreRequests = 0) {
  for (int i = 0; i <= moreRequests; ++i) {
    co_await Session().Call(New<C2G_HeartBeat>());
    frames->push_back(Clock::Frame());
  }
}

TEST(Session, AnswersOneRequestAFrameAndNoneInTheFrameOfItsCall) {
  Session();
  RunFrames();
  std::vector<int> frames;
  // Posted work runs in the next frame, which is why frameOfCalls is the present frame plus 1.
  Post([&] {
    NoteReply(&frames, 1);
    NoteReply(&frames);
  });
  const int frameOfCalls = Clock::Frame() + 1;
  // With the game time standing still, the replies have to come by frames alone.
  Clock::SetScale(0);
  RunFrames(6);
  // The first caller's second request is made only after its first reply, so it queues behind the
  // second caller. Calls in frame 10 would be answered in 11, 12 and 13.
  EXPECT_THAT(frames, ElementsAre(frameOfCalls + 1, frameOfCalls + 2, frameOfCalls + 3));
  // Numbers start at 0 and the three heartbeats above took 0 to 2.
  EXPECT_EQ(Send(C2G_HeartBeat{})->rpcId, 3);
}

TEST(Session, RequestsThatNobodyCanAnswerGetAnEmptyReplyAndHoldNothingUp) {
  struct Unknown : RequestFor<G2C_GetMailList, 999> {};
  // The handler fills a part of the reply before it fails, so that the check of playerBase below
  // can show that nothing half-made reaches the caller.
  MessageDispatcherComponent::ReplaceHandlers<C2G_AddGoldOrGem>([](const auto&, auto& reply) {
    reply.playerBase = New<PlayerBaseDataServer>();
    Fail("broken");
  });
  const LogCatcher log;
  const auto unknown = Session().Call(New<Unknown>());
  const auto failing = Session().Call(New<C2G_AddGoldOrGem>());
  // Here the caller itself fails after a good reply. That has to end in the log and must not stop
  // the queue.
  []() -> Task<> {
    co_await Session().Call(New<C2G_HeartBeat>());
    Fail("the caller fails");
  }();
  // This request is the last in the queue, so once it is finished the earlier calls have their
  // results.
  EXPECT_EQ(Send(C2G_HeartBeat{})->error, 0);

  EXPECT_EQ(unknown.Result()->error, 210008);
  EXPECT_EQ(failing.Result()->message, kDataErrorText);
  EXPECT_EQ(failing.Result()->rpcId, 1);
  EXPECT_FALSE(failing.Result()->playerBase);
  EXPECT_TRUE(log.Has("消息没有处理: 999 "));
  EXPECT_TRUE(log.Has("call C2G_AddGoldOrGem 服务器 数据错误"));
  EXPECT_TRUE(log.Has("the caller fails"));
}

// The caller asks again after each reply and would need 5001 of them. End answers 1000 and then
// stops, so a caller that never ceases cannot keep the game from quitting; the task stays undone
// and nothing is logged.
TEST(Session, QuittingAnswersAThousandRequestsAndDropsTheCallersThatAreLeft) {
  std::vector<int> frames;
  const Task<> endless = NoteReply(&frames, 5000);
  const LogCatcher log;
  Application::End();
  EXPECT_EQ(frames.size(), 1000);
  EXPECT_FALSE(endless.IsDone());
  EXPECT_THAT(log.Problems(), IsEmpty());
}

TEST(Session, PausingFinishesAnActionBeforeItIsWritten) {
  ASSERT_TRUE(RunInOwnProcess([] {
    LogInNewPlayer();
    GivePlayer("1:17:100");
    PlayerBaseHelper::OnUpdateExpGoinAsync(1, Player().GetPlayerHeroDataByID(101));
    // The pause comes in the same frame as the upgrade, before its request had a frame to be
    // answered in. The store has to show both halves: the 100 spent and the hero at level 2.
    Application::SetPaused(true);
  }));
  EXPECT_EQ(Stored<PlayerBaseInfo>().ExpGoin, 0);
  EXPECT_EQ(Stored<PlayerHeroInfo>().HeroList.at(0)->heroLv, 2);
}

TEST(Session, ASecondPressIsDroppedOnlyForTheSameHero) {
  LogInNewPlayer();
  GivePlayer("1:17:1000");
  // The second call for 101 comes while the first is still open and is dropped; 102 is another
  // hero and goes through. Two upgrades at 100 each leave 800 of the 1000.
  for (const int hero : {101, 101, 102})
    PlayerBaseHelper::OnUpdateExpGoinAsync(1, Player().GetPlayerHeroDataByID(hero));
  FinishRequests();
  for (const int hero : {101, 102}) EXPECT_EQ(Player().GetPlayerHeroDataByID(hero)->heroLv, 2);
  EXPECT_EQ(Stored<PlayerBaseInfo>().ExpGoin, 800);
}

TEST(Session, WhatIsAskedForOnPauseOrQuitIsWrittenToo) {
  ASSERT_TRUE(RunInOwnProcess([] {
    LogInNewPlayer();
    // The request is made inside the pause notice itself, so the queue has to be emptied after the
    // listeners have run and before the save is written.
    Application::PauseNotice().Add([](bool) { PlayerBaseHelper::OnUpdateMoneyOrGemAsync(5, 0); });
    Application::SetPaused(true);
  }));
  ASSERT_TRUE(RunInOwnProcess([] {
    LogInAgain();
    Application::QuitNotice().Add([] { PlayerBaseHelper::OnUpdateMoneyOrGemAsync(70, 0); });
    Application::End();
  }));
  // 1000 at the start, 5 from the pause and 70 from quitting.
  EXPECT_EQ(Stored<PlayerBaseInfo>().Money, 1075);
}

TEST(Dispatcher, AppendsHandlersAndRefusesADoubledOpcode) {
  using Dispatcher = MessageDispatcherComponent;
  EXPECT_EQ(Dispatcher::Opcodes().GetOpcode(typeid(G2C_HeartBeat)), 202);
  EXPECT_EQ(Dispatcher::Opcodes().GetType(106), typeid(PlayerHeroData));
  EXPECT_EQ(Dispatcher::Opcodes().GetOpcode(typeid(int)), 0);
  // Handlers of one message run in the order they were added, on the same reply: 0 * 10 + 1 gives
  // 1, then 1 * 10 + 2 gives 12. The reverse order would give 21.
  for (const int digit : {1, 2}) {
    Dispatcher::RegisterHandler<C2G_HeartBeat>(
        [=](const auto&, auto& reply) { reply.error = reply.error * 10 + digit; });
  }
  EXPECT_EQ(Send(C2G_HeartBeat{})->error, 12);
  // Loading again drops the added handlers, so later tests in this process are not touched by
  // them.
  Dispatcher::Load();
  EXPECT_EQ(Send(C2G_HeartBeat{})->error, 0);

  // Opcode 202 already belongs to G2C_HeartBeat, so a second type with it has to be refused.
  struct Twin : RequestFor<G2C_HeartBeat, 202> {};
  EXPECT_THROW(Dispatcher::RegisterHandler<Twin>(&Accept<Twin>), Failure);
}

TEST(Session, AReplyOfAnotherTypeFailsTheCall) {
  const auto request = New<C2G_GetMailList>();
  auto call = Session().Call(request);
  const auto wrong = New<G2C_HeartBeat>();
  // With the same rpcId the reply finds the waiting call, and only its type is wrong.
  wrong->rpcId = request->rpcId;
  Session().OnResponse(wrong);
  EXPECT_THROW(call.Result(), Failure);
}

TEST(Session, ThePlayerIsToldOnceThatNothingCanBeWritten) {
  // A plain file takes the place of the data folder, so no save can be created there.
  WriteFile(DataFolder(), "a file where the folder should be");
  Heard();
  LogInNewPlayer();
  // Leaves time for further attempts to write, none of which may tell the player again.
  RunSeconds(3);
  EXPECT_EQ(std::ranges::count(Heard(), "OPEN_COMMON_PANEL 存档无法写入：存档的位置不是文件夹"), 1);
}

TEST(StoredForm, IsWrittenExactly) {
  LogInNewPlayer();
  // Compared to the letter, because saves depend on it: the order of the fields, the blanks, and
  // default values that are written out too.
  EXPECT_EQ(Preferences::GetText("PlayerBuduiInfo"),
            R"({ "_t" : "PlayerBuduiInfo", "C" : [], "PlayerId" : NumberLong(0), "BuduiList" : [)"
            R"({ "BuduiId" : 1001, "BuduiLevel" : 1, "BuduiNum" : 0 }, )"
            R"({ "BuduiId" : 2001, "BuduiLevel" : 1, "BuduiNum" : 0 }, )"
            R"({ "BuduiId" : 6001, "BuduiLevel" : 1, "BuduiNum" : 0 }] })");
  EXPECT_THAT(Preferences::GetText("PlayerBaseInfo"), testing::HasSubstr(R"("SuiChong" : 1, "pveMaxLevel" : 11, )"));
  // A 64-bit number beyond the int range is put in quotes, a small one is not. A missing object
  // becomes null and an empty list [].
  EXPECT_EQ(WriteFamily(PlayerPVPInfo{.UserId = 5'000'000'000, .CaptiveList = {New<CaptiveData>()}}),
            R"({ "_t" : "PlayerPVPInfo", "C" : [], "UserId" : NumberLong("5000000000"), "NickName" : null, )"
            R"("CityId" : 0, "PortraitId" : 0, "Power" : 0, "Rank" : 0, "RankLevel" : 0, "SuzerainInfo" : null, )"
            R"("CaptiveList" : [{ "PlayerPVPInfo" : null, "AddGold" : 0, "AddExp" : 0, "PosId" : 0 }], )"
            R"("NeighborList" : [], "SaveFormation" : 0 })");
  // Reading is more lenient than writing: it takes a small number in quotes, does without `_t` and
  // passes over `_id`.
  EXPECT_EQ(ReadFamily<PlayerMailInfo>(R"({"PlayerId":NumberLong("7"),"_id":NumberLong(3)})").PlayerId, 7);
}

TEST(StoredForm, ADamagedFamilyIsKeptCopiedAndToldOfOnce) {
  LogInNewPlayer();
  Heard();
  // In turn: a text cut off, the `_t` of another family, a field Books, a number one above the
  // largest int (2147483647), and a bare null.
  for (const char* text : {R"({ "SkillList" : [{ "SkillId" : 1)", R"({ "_t" : "PlayerMailInfo" })",
                           R"({ "Books" : [] })", R"({ "SkillList" : [{ "Level" : 2147483648 }] })", "null"}) {
    Preferences::SetText("PlayerSkillsInfo", text);
    const auto reply = Send(C2G_UpdateSkillList{.skillList = {New(PlayerSkillData{124, 2})}});
    EXPECT_EQ(reply->message, "存档数据无法读取，原数据已保留") << text;
    // A refused request must leave the damaged text as it is and put the same text beside it under
    // ".damaged", anew for each case.
    EXPECT_EQ(Preferences::GetText("PlayerSkillsInfo"), text);
    EXPECT_EQ(Preferences::GetText("PlayerSkillsInfo.damaged"), text);
  }
  // Five damaged texts in a row, but one notice.
  EXPECT_THAT(Heard(), ElementsAre("OPEN_COMMON_PANEL 存档数据无法读取，原数据已保留"));
}

TEST(StoredForm, WhenOneFamilyOfARequestIsRefusedTheOthersAreTakenBack) {
  LogInNewPlayer();
  const std::string before = AllStoredTexts();
  // The limit is measured from the present text plus 10, not fixed, so it keeps fitting when the
  // stored form grows.
  Preferences::LimitTexts(Preferences::GetText("PlayerBaseInfo").size() + 10);
  const auto reply = Send(C2G_GetAwardByConfig{.type = ConfigGetAward::XunlianchangAward});
  EXPECT_EQ(reply->message, kDataErrorText);
  // An hour later the award is asked for once more. Neither attempt may leave a trace in any
  // family, or the player would lose time or gain goods by a failure.
  Clock::Skip(kHour);
  Send(C2G_GetAwardByConfig{.type = ConfigGetAward::XunlianchangAward});
  EXPECT_EQ(AllStoredTexts(), before);
}

}  // namespace
}  // namespace ember
