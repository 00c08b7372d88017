/*
 * Plays the recruiting screens in a running hall with taps, events and waiting time, and compares
 * the cards on show with what the record service holds. The fixture enters the hall and hands out
 * enough to pay for several draws. Tests then open a screen, press a draw button and interrupt or
 * wait out the effect. The draw is stored apart from its showing, so cards are counted once in the
 * grid and once in the stored records.
 */
#include <gmock/gmock.h>

#include "engine/store/preferences.h"
#include "engine/ui/scroll_view.h"
#include "game/core/preference_keys.h"
#include "tests/game/records/service_fixture.h"
#include "tests/game/support/in_the_hall.h"
#include "tests/game/support/started_game.h"
#include "tests/play/eyes.h"
#include "tests/play/hand.h"

namespace ember {
namespace {

using namespace UINotifEnum;

constexpr int kGuideDraws = 502, kGuideOpensHero = 302;

void OpenCamp(int tier = 0) { Send(OPEN_GUYONGBING_PANEL, tier); }

void OpenAcademy() { Send(OPEN_CHOUKA_PANEL, 0); }

int RevealedCards() { return static_cast<int>(SeenChildren(*WidgetNamed("OrdinaryRecruitingGrid")).size()); }

// A troop's record stands for one card plus its spare ones, so a troop with two spares counts as
// three. Five drawn cards thus add five, whether they are new or repeated.
int StoredTroopCards() {
  int cards = 0;
  for (const auto& troop : Stored<PlayerBuduiInfo>().BuduiList) cards += 1 + troop->buduiNum;
  return cards;
}

// Logs in again before summing, so Player() afterwards holds what was stored. A new skill and a
// raised one both add one level, while a card turned into points adds none.
int StoredSkillLevels() {
  LogInAgain();
  int levels = 0;
  for (const auto& [id, skill] : Player().GetPlayerSkillBookDataList()) levels += skill->level;
  return levels;
}

// Counts the root itself too, so an object without children gives 1.
int CountObjects(const Object& root) {
  int count = 1;
  for (const Ref<Object>& child : root.Children()) count += CountObjects(*child);
  return count;
}

struct Recruiting : testing::Test {
  Recruiting() {
    EnterHall();
    GivePlayer("1:12:100000|1:11:100000|1:14:100000");
  }
};

// By the switch to the short effect.
using QuittingDuringADraw = testing::TestWithParam<int>;
INSTANTIATE_TEST_SUITE_P(, QuittingDuringADraw, testing::Values(0, 1));

// The draw runs in a process of its own that ends before a card is revealed, and this process then
// reads what was kept. The gift of 500 equals the price, so the 300 starting points remain, and
// the five cards lift the skill levels from 2 to 7.
TEST_P(QuittingDuringADraw, KeepsThePriceTheCardsAndTheMission) {
  ASSERT_TRUE(RunInOwnProcess([&] {
    EnterHall();
    GivePlayer("1:14:500");
    Preferences::SetInt(PreferenceKey::kShortSkillDraw, GetParam());
    Player().MissionListStr(kDailyMissions, -1, 0, false);
    // Goes through the preferences because a local variable would not come back from the other
    // process.
    Preferences::SetText("missions before", Player().GetFindOneEventData(OneEventEnums::DeliayTask)->EventStr);
    OpenAcademy();
    TapWidget("OrdinaryRecruiting_Buttonw");
    RunSeconds(0.3f);
    EXPECT_EQ(RevealedCards(), 0);
  }));
  constexpr int kStartingLevels = 2, kStartingPoints = 300;
  // This call must stay ahead of the points check, since it is the one that logs in and loads the
  // player.
  EXPECT_EQ(StoredSkillLevels(), kStartingLevels + 5);
  EXPECT_EQ(Player().PlayerBaseData->skillPoint, kStartingPoints);
  EXPECT_NE(StoredEvent(OneEventEnums::DeliayTask)->eventStr, Preferences::GetText("missions before"));
}

// The camp closes half a second into the video and the cards must stand open at the next visit,
// with the stored count up by five and not ten. The draw after that has to play its video again,
// so nothing is left over from the interrupted one.
TEST_F(Recruiting, CardsWhoseVideoWasCutShortStandRevealedAtTheNextShowing) {
  const int cards = StoredTroopCards();
  OpenCamp();
  TapWidget("putongchouBtn");
  RunSeconds(0.5f);
  SendEvent(CLOSE_GUYONGBING_PANEL);
  RunSeconds(4);
  OpenCamp();
  RunSeconds(0.6f);
  EXPECT_EQ(RevealedCards(), 5);
  EXPECT_EQ(StoredTroopCards(), cards + 5);

  TapWidget("RecruitingMask_Button");
  TapWidget("putongchouBtn");
  RunSeconds(1);
  EXPECT_TRUE(CanSee("RawImage"));
  EXPECT_EQ(RevealedCards(), 0);
}

TEST_F(Recruiting, LeavingWhileThePaymentWaitsOrTheFoxLeapsLosesNoCard) {
  for (const int shortEffect : {0, 1}) {
    Preferences::SetInt(PreferenceKey::kShortSkillDraw, shortEffect);
    OpenAcademy();
    ClickAtOnce("OrdinaryRecruiting_Buttonw");
    // Without the short effect the screen closes straight after the click, with no frames in
    // between. With it, half a second passes first, so the two rounds interrupt different stages
    // of the draw.
    if (shortEffect) RunSeconds(0.5f);
    SendEvent(CLOSE_CHOUKA_PANEL);
    RunSeconds(4);
    OpenAcademy();
    RunSeconds(0.6f);
    EXPECT_EQ(RevealedCards(), 5) << shortEffect;
    // Puts the revealed cards away, so that the next round does not count them as its own.
    TapWidget("RecruitingMask_Button");
  }
}

TEST_F(Recruiting, PressesWithinThreeSecondsPayOnePrice) {
  OpenAcademy();
  // A copy, because the player's own record changes as the draw is paid for.
  const PlayerBaseData before = *Player().PlayerBaseData;
  // Twenty-five rounds of 0.1 seconds press both buttons for 2.5 seconds, inside the three during
  // which further presses are ignored.
  for (int press = 0; press < 25; ++press) {
    for (const char* key : {"OrdinaryRecruiting_Buttonw", "OrdinaryRecruitingMore_Button"}) ClickAtOnce(key);
    RunSeconds(0.1f);
  }
  EXPECT_EQ(Player().PlayerBaseData->skillPoint, before.skillPoint - 500);
  EXPECT_EQ(Player().PlayerBaseData->crystal, before.crystal);
  RunSeconds(1.2f);
  EXPECT_EQ(RevealedCards(), 5);
}

TEST_F(Recruiting, AnEmptyPoolTakesNoPriceAndAStrangePoolIsThatOfAll) {
  Preferences::SetInt(PreferenceKey::kSkillPool, 9);
  OpenAcademy();
  EXPECT_EQ(ReadText("choukatypename"), "全部");
  // Empties the first tier by taking the chance from each of its troops. The camp opened below
  // without a tier shows this one at the new player's progress.
  for (const Rec<Creature>& troop : Tables().GetTroopsDataList(1)) troop->Persent = 0;
  const int gold = Player().PlayerBaseData->money;
  OpenCamp();
  TapWidget("putongchouBtn");
  FinishRequests();
  EXPECT_EQ(ReadText("TipsPanel"), "卡池为空");
  EXPECT_EQ(Player().PlayerBaseData->money, gold);
}

TEST_F(Recruiting, ATierOpensWithTheFirstLevelOfItsChapter) {
  struct Case {
    int progress, tier;
    const char* shown;
  };
  // Tier 2 is still locked at progress 30 and shows its price at 31; tier 3 does the same at 60
  // and 61. Asking for tier 0 at 61 shows tier 3's price of 8000, and asking for 7 at 11 shows
  // 3000.
  const Case kCases[] = {{30, 2, "第3章解锁"}, {31, 2, "5000"}, {60, 3, "第6章解锁"},
                         {61, 3, "8000"},      {61, 0, "8000"}, {11, 7, "3000"}};
  for (const auto& [progress, tier, shown] : kCases) {
    Player().PlayerBaseData->pveMaxLevel = progress;
    OpenCamp(tier);
    EXPECT_EQ(ReadText(CanSee("putongchouBtn") ? "OrdinaryRecruiting_Text" : "unlock_Text"), shown);
  }
}

// The guide event is sent twice, but the one before the camp opens must do nothing, so five cards
// are added and not ten.
TEST_F(Recruiting, TheTutorialsDrawIsFreeAndNeedsTheOpenCamp) {
  const int cards = StoredTroopCards(), gold = Player().PlayerBaseData->money;
  SendEvent(OPEN_GUYONGBING_PLAYERGUIDE, kGuideDraws);
  OpenCamp();
  SendEvent(OPEN_GUYONGBING_PLAYERGUIDE, kGuideDraws);
  FinishRequests();
  EXPECT_EQ(StoredTroopCards(), cards + 5);
  RunSeconds(3.6f);
  EXPECT_EQ(ReadText("OrdinaryRecruitingGrid[1]/Hero_name_Text"), Tables().GetBaseCreatureDataByID(5004)->Name);
  TapWidget("RecruitingMask_Button");
  EXPECT_EQ(Player().PlayerBaseData->money, gold);
}

TEST_F(Recruiting, TheTutorialOpensTheFirstHeroOnceTheTavernHasCards) {
  Send(JIUGUAN_PLAYERGUIDE, kGuideOpensHero);
  EXPECT_FALSE(IsScreenShown("HeroPanel"));
  SendEvent(OPEN_JIUGUAN_PANEL);
  PlayFrames(3);
  Send(JIUGUAN_PLAYERGUIDE, kGuideOpensHero);
  EXPECT_TRUE(IsScreenShown("HeroPanel"));
}

// Every round opens the same five screens, and the count starts at the parent of the shop panel,
// so it takes in whatever hangs beside it. The first round gives the measure, because objects made
// once at a first opening may stay. Later rounds must match it exactly.
TEST_F(Recruiting, DrawsAndOpeningsLeaveNoObjectsBehind) {
  const auto visit = [](std::string_view screen, std::initializer_list<const char*> presses, float secondsEach) {
    Service<IUIModuleSystem>().DispatchEvent(fmt::format("OPEN_{}_PANEL", screen), {});
    PlayFrames(3);
    for (const char* key : presses) {
      TapWidget(key);
      RunSeconds(secondsEach);
    }
    TapWidget("CloseBtn");
  };
  const auto objectsAfterARound = [&] {
    // Hands back the price of the round's two draws, 3000 and 500, so that a hundred rounds do not
    // run out of money.
    GivePlayer("1:12:3000|1:14:500");
    visit("CHOUKA", {"OrdinaryRecruiting_Buttonw", "RecruitingMask_Button"}, 3.2f);
    visit("GUYONGBING", {"putongchouBtn", "RecruitingMask_Button"}, 3.2f);
    visit("JIUGUAN", {"fashi_Toggle"}, 0);
    visit("BAOKU", {"dazao_Tog"}, 0);
    visit("SHOP", {"libao_Tog", "jijin_Tog"}, 0);
    return CountObjects(*ScreenNamed("ShopPanel")->Parent());
  };
  Preferences::SetInt(PreferenceKey::kShortTroopDraw, 1);
  const int first = objectsAfterARound();
  for (int round = IsLongRun() ? 100 : 2; round > 0; --round) ASSERT_EQ(objectsAfterARound(), first);
}

TEST_F(Recruiting, TheTavernStaysWhereItWasScrolledUntilAnotherTab) {
  Player().PlayerBaseData->pveMaxLevel = 131;
  SendEvent(OPEN_JIUGUAN_PANEL);
  PlayFrames(3);
  const Ref<Object> list = WidgetNamed("JiuGuan_Content");
  const Ref<Object> first = list->Child(0), last = list->Child(list->ChildCount() - 1);
  WidgetNamed("heroScroll")->Get<ScrollView>()->SetRelativeY(0);
  PlayFrames(3);
  // Places in a widget path count from 1, so the number of children in sight names the last of
  // them.
  TapWidget(fmt::format("JiuGuan_Content[{}]/buy_Button", SeenChildren(*list).size()));
  RunSeconds(0.3f);
  TapWidget("QUEDINGBtn");
  RunSeconds(0.5f);
  TapWidget("Hero_Button");
  EXPECT_EQ(Stored<PlayerHeroInfo>().HeroList.size(), 3u);
  // Compares the objects themselves: after the purchase the same last child must be in sight, and
  // the new tab must begin at the first child again.
  EXPECT_EQ(SeenChildren(*list).back(), last);
  TapWidget("fashi_Toggle");
  EXPECT_EQ(SeenChildren(*list).front(), first);
}

TEST_F(Recruiting, ATroopAtItsTopNeedsNoMoreCards) {
  // Stands before the screens open, so a problem logged while the troop's row is filled in fails
  // the test.
  const LogCatcher log;
  Player().GeBuduiDataById(2001)->buduiLevel = 12;
  OpenCamp();
  TapWidget("BuduiBook_Button");
  EXPECT_EQ(ReadText("TroopsList[1]/exp_num_Text"), "已满级");
  EXPECT_THAT(log.Problems(), testing::IsEmpty());
}

}  // namespace
}  // namespace ember
