/*
 * Drives the mailbox of a running game with taps and scrolls, then compares the rows on screen
 * with the letters in the stored PlayerMailInfo. A test that needs its own letters stores them
 * before it opens the box or fetches, and finishes the waiting requests before it looks. Rows on
 * screen are numbered from 1 in the order shown, while StoredMail() counts from 0 in the order
 * stored, so one letter can have different numbers in the two. Clicks without FinishRequests() in
 * between let a claim or a fetch overlap with further input.
 */
#include <gmock/gmock.h>

#include "engine/ui/label.h"
#include "engine/ui/scroll_view.h"
#include "game/records/service/record_store.h"
#include "game/records/session.h"
#include "tests/game/support/in_the_hall.h"
#include "tests/game/support/new_player.h"
#include "tests/game/support/started_game.h"
#include "tests/play/eyes.h"
#include "tests/play/hand.h"
#include "tests/play/tidy.h"
#include "tests/support/support.h"

namespace ember {
namespace {

using testing::ElementsAre;
using testing::IsEmpty;

Rec<PlayerMailData> Letter(std::string title, int minutesAgo, int state, std::string award = "") {
  // The time is counted back from TimeStamp() in seconds, so 5 for minutesAgo means 300 seconds
  // ago.
  return New(PlayerMailData{title, "内容：" + title, std::move(award), TimeStamp() - minutesAgo * 60, state});
}

// "0" is the newest.
Records<PlayerMailData> UnreadLetters(int count) {
  Records<PlayerMailData> letters;
  for (int i = 0; i < count; ++i) letters.push_back(Letter(std::to_string(i), i, kMailUnread));
  return letters;
}

void StoreMail(Records<PlayerMailData> letters) { DataCacheComponent::Set(PlayerMailInfo{.MailList = letters}); }
Records<PlayerMailData> StoredMail() { return DataCacheComponent::Get<PlayerMailInfo>().MailList; }

// Asks for the list again as the game would, and plays two frames after the answer so that an open
// panel can follow it before a test reads the rows.
void FetchMail() {
  PlayerMailHelper::OnGetMailListAsync();
  FinishRequests();
  PlayFrames(2);
}

void OpenMailbox(Records<PlayerMailData> letters) {
  StoreMail(std::move(letters));
  TapWidget("mailBtn");
  FinishRequests();
}

// Their titles; the one with the marker has a ">" before it.
std::vector<std::string> SeenRows() {
  std::vector<std::string> rows;
  // Rows out of view do not count, so for a long list the result is a window on the mailbox: seven
  // letters in the test with 60.
  for (const Ref<Object>& row : SeenChildren(*WidgetNamed("MailList"))) {
    const std::string marker = row->FindBelow("mail_Slect")->IsActive() ? ">" : "";
    rows.push_back(marker + row->FindBelow("YiTittleText")->Get<Label>()->Text());
  }
  return rows;
}

// 1 is the top of the list and 0 its end.
void ScrollListTo(float position) {
  WidgetNamed("listScroll")->Get<ScrollView>()->SetRelativeY(position);
  PlayFrames(2);
}

TEST(Mail, IsListedByStateAndAgeAndReadingIsStoredOnce) {
  EnterHall();
  OpenMailbox({Letter("kept", 1, kMailReadWithGift, "1:12:5"), Letter("read", 2, kMailRead),
               Letter("old", 9, kMailUnread), Letter("hollow", 4, kMailUnreadWithGift), Letter("new", 5, kMailUnread)});
  // State goes before age: "hollow" is 4 minutes old and "new" 5, yet "hollow" comes later because
  // unread letters with a gift follow the plain unread ones. Within one state the newer is first,
  // so "new" precedes "old".
  EXPECT_THAT(SeenRows(), ElementsAre("new", "old", "hollow", "read", "kept"));
  EXPECT_FALSE(CanSee("MailList[3]/awardgo"));
  EXPECT_TRUE(CanSee("MailList[5]/awardgo"));

  // This is "hollow", in the gift state but with an empty award. There is nothing to claim, so
  // opening it moves it straight on to the read state and offers deletion.
  TapWidget("MailList[3]/mailbtn");
  EXPECT_FALSE(CanSee("getBtn"));
  EXPECT_TRUE(CanSee("delBtn"));
  EXPECT_EQ(StoredMail()[3]->state, kMailReadWithGift);
  TapWidget("MailList[2]/mailbtn");
  EXPECT_EQ(StoredMail()[2]->state, kMailRead);
  // "old" is already read, so opening it once more must not leave a request waiting.
  ClickAtOnce("MailList[2]/mailbtn");
  EXPECT_FALSE(Session().HasWaitingRequests());
}

TEST(Mail, ALongListReusesItsRowsWithoutMovingTheMarkerOrALetter) {
  EnterHall();
  OpenMailbox(UnreadLetters(60));
  EXPECT_LE(WidgetNamed("MailList")->ChildCount(), 10);
  TapWidget("MailList[2]/mailbtn");
  ScrollListTo(0);
  // The last seven of 60. The reused rows must not carry the marker of letter 1 down here, and
  // must show it again back at the top.
  EXPECT_THAT(SeenRows(), ElementsAre("53", "54", "55", "56", "57", "58", "59"));
  ScrollListTo(1);
  EXPECT_THAT(SeenRows(), ElementsAre("0", ">1", "2", "3", "4", "5", "6"));

  // Deletes the chosen letter 1. Those behind it move up, and none is chosen in its place, so the
  // button goes too.
  TapWidget("delBtn");
  EXPECT_THAT(SeenRows(), ElementsAre("0", "2", "3", "4", "5", "6", "7"));
  EXPECT_FALSE(CanSee("delBtn"));
  EXPECT_EQ(StoredMail().size(), 59);
}

TEST(Mail, ThePopupShowsWhatWasClaimedAndTheMarkerFollowsItsLetter) {
  EnterHall();
  OpenMailbox({Letter("gold", 1, kMailUnreadWithGift, "1:12:77"), Letter("gems", 2, kMailUnreadWithGift, "1:11:5")});
  TapWidget("MailList[1]/mailbtn");
  // The claim makes "gold" a read letter at once, so it sinks below "gems" and takes the marker
  // along while the request still waits.
  ClickAtOnce("getBtn");
  EXPECT_THAT(SeenRows(), ElementsAre("gems", ">gold"));
  // Row 1 is now "gems". Choosing it before the answer is in must not change the popup, which
  // belongs to "gold" and its 77, nor pay out the 5 of "gems".
  ClickAtOnce("MailList[1]/mailbtn");
  FinishRequests();
  RunSeconds(0.5f);
  EXPECT_EQ(ReadText("AwardList"), "77");
  EXPECT_EQ(Player().PlayerBaseData->money, 1077);
  EXPECT_EQ(Player().PlayerBaseData->crystal, 200);
}

TEST(Mail, AListThatArrivesLateDoesNotOfferAClaimedGiftAgain) {
  EnterHall();
  ClickAtOnce("mailBtn");
  ASSERT_TRUE(RunUntil([] { return CanSee("MailPanel"); }));
  FinishRequests();
  // This fetch is under way when the gift is claimed, so its answer can still describe the letter
  // as unclaimed. Taking it over must not bring getBtn back.
  PlayerMailHelper::OnGetMailListAsync();
  ClickAtOnce("MailList[1]/mailbtn");
  ClickAtOnce("getBtn");
  FinishRequests();
  RunSeconds(0.3f);
  TapWidget("GetAwardPanel/maskBtn");
  TapWidget("MailList[1]/mailbtn");
  EXPECT_FALSE(CanSee("getBtn"));
  EXPECT_EQ(Player().PlayerBaseData->money, 4000);
  TapWidget("delBtn");
  EXPECT_TRUE(CanSee("wumail"));
  EXPECT_THAT(StoredMail(), IsEmpty());
}

TEST(Mail, FollowsAListThatIsReplacedWhileItIsShown) {
  EnterHall();
  const Records<PlayerMailData> letters = UnreadLetters(30);
  OpenMailbox(letters);
  TapWidget("MailList[1]/mailbtn");
  ScrollListTo(0);

  // Letter 0 was read by the tap above, so the unread 5 comes first although it is older. The list
  // also shrinks from 30 to 2 while it is scrolled to its end.
  StoreMail({letters[0], letters[5]});
  FetchMail();
  RunSeconds(1);
  EXPECT_THAT(SeenRows(), ElementsAre("5", ">0"));
  EXPECT_EQ(ReadText("maiTittle"), "0");

  // With the chosen letter gone, its text must go as well.
  StoreMail({letters[5]});
  FetchMail();
  EXPECT_THAT(SeenRows(), ElementsAre("5"));
  EXPECT_FALSE(CanSee("maiTittle"));

  StoreMail({});
  FetchMail();
  EXPECT_TRUE(CanSee("wumail"));
}

TEST(Mail, ALongLetterWithManyGiftsStaysInItsFrame) {
  for (const int width : {1920, 2340}) {
    EXPECT_TRUE(RunInOwnProcess([&] {
      EnterHall({width, 1080});
      Records<PlayerMailData> letters = UnreadLetters(9);
      letters[0] = Letter("雾关守将来信：北坡有异动", 0, kMailUnreadWithGift, "1:12:50000|4:1002:12|2:102:1");
      // No letter may stay plain unread, or it would sort above letter 0 and row 1 would open the
      // wrong one. Letters 1 and 2 share its state but are older.
      for (int i = 1; i < 9; ++i) letters[i]->state = i < 3 ? kMailUnreadWithGift : kMailRead;
      // Nine more after the three above make twelve awards.
      for (int i = 0; i < 9; ++i) letters[0]->award += "|1:11:120";
      for (int i = 0; i < 40; ++i) letters[0]->content += "雾关以北连日大雪，粮道只剩东侧一条。";
      OpenMailbox(letters);
      TapWidget("MailList[1]/mailbtn");
      EXPECT_THAT(UntidyThings(), IsEmpty());
    }));
  }
}

}  // namespace
}  // namespace ember
