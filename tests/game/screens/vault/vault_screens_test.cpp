/*
 * Taps through the vault and the shop as a player would and checks both what is on show and what
 * is stored. The vault tests put equal pieces in the bag, open the screen and work on them by
 * place; the shop tests build on the same fixture and open one tab. Stored values are compared
 * after the requests have finished, since a tap may still have one under way.
 */
#include <gmock/gmock.h>

#include "engine/store/preferences.h"
#include "engine/ui/button.h"
#include "engine/ui/image.h"
#include "engine/ui/sight.h"
#include "game/core/preference_keys.h"
#include "game/data/funds.h"
#include "game/data/text_forms.h"
#include "game/framework/atlas_controller.h"
#include "game/player/energy_purchases.h"
#include "tests/game/records/service_fixture.h"
#include "tests/game/support/in_the_hall.h"
#include "tests/play/eyes.h"
#include "tests/play/hand.h"
#include "tests/play/tidy.h"

namespace ember {
namespace {

using namespace UINotifEnum;
using testing::ElementsAre;
using testing::SizeIs;
using testing::UnorderedElementsAre;

constexpr int kRing = 105;

// Takes a pointer to the member, so one helper serves locks and stars alike. Requests are finished
// first, so that the last tap's change is included.
std::vector<int> StoredBag(int PlayerItemData::* field) {
  FinishRequests();
  std::vector<int> values;
  for (const auto& piece : Stored<PlayerItemInfo>().ItemList) values.push_back((*piece).*field);
  return values;
}

void TapSlot(int place) { TapWidget(fmt::format("equip_Content[{}]/have_Image_Button", place)); }

// Whatever lies there.
void TapOver(const Object& widget) {
  TapPoint(SeenBox(widget).Center());
  FinishRequests();
}

struct Vault : testing::Test {
  Vault() {
    EnterHall();
    GivePlayer("1:12:100000|1:11:100000");
  }

  static void OpenWith(size_t count, const std::string& attributes) {
    const auto piece = New(PlayerItemData{.itemid = kRing, .level = 10, .addInfo = attributes});
    Player().UpDataServerPlayerItemDataList(Records<PlayerItemData>(count, piece));
    SendEvent(OPEN_BAOKU_PANEL);
    PlayFrames(3);
  }
  // The tab must come first because the page with the select button belongs to it. The first piece
  // in the list is then put on that page.
  static void Choose(const std::string& tab, const std::string& page) {
    TapWidget(tab);
    TapWidget(page + "/selectbtn_Button");
    TapSlot(1);
  }
};

// The three pieces start out alike, so a change keyed on their contents would hit them all. One
// gets locked, another gets a star, and the third is sold, which leaves one with a star and no
// lock and one with a lock and no star.
TEST_F(Vault, OfEqualPiecesOnlyOneIsLockedRaisedOrSold) {
  OpenWith(3, "1+2+3|50");
  TapSlot(2);
  TapWidget("LockBtn");
  TapWidget("showinfo/closeBtn");
  EXPECT_THAT(StoredBag(&PlayerItemData::lock), UnorderedElementsAre(0, 0, 1));

  Choose("uplevel_Tog", "startuppart");
  TapWidget("startuppart/dazaobtn_Button");
  EXPECT_THAT(StoredBag(&PlayerItemData::startlevel), UnorderedElementsAre(0, 0, 1));

  TapWidget("equip_Tog");
  TapWidget("FenJie_Button");
  TapSlot(3);
  TapWidget("querenBtn");
  LogInAgain();
  std::vector<std::pair<int, int>> starsAndLock;
  for (const auto& piece : Player().ReturePlayerItemList()) starsAndLock.emplace_back(piece->startlevel, piece->lock);
  EXPECT_THAT(starsAndLock, UnorderedElementsAre(std::pair(1, 0), std::pair(0, 1)));
}

// The one-element match checks the number of pieces as well as the star: neither raising nor
// forging may add a second piece. The forge also gives the piece as many attributes as its
// quality.
TEST_F(Vault, APieceWithoutAttributesStaysOnePiece) {
  OpenWith(1, "");
  Choose("uplevel_Tog", "startuppart");
  TapWidget("startuppart/dazaobtn_Button");
  EXPECT_THAT(StoredBag(&PlayerItemData::startlevel), ElementsAre(1));
  Choose("dazao_Tog", "dazaopart");
  TapWidget("dazaopart/dazaobtn_Button");
  EXPECT_THAT(StoredBag(&PlayerItemData::startlevel), ElementsAre(1));
  EXPECT_THAT(AttributeIdsOf(Stored<PlayerItemInfo>().ItemList.at(0)->addInfo),
              SizeIs(Tables().GetItemDataDictByID(kRing)->Quality));
}

TEST_F(Vault, TheForgeKeepsLockedRowsInTheirOrderAndLeavesOneFree) {
  OpenWith(1, "1+2+3|50");
  Choose("dazao_Tog", "dazaopart");
  // The price follows the number of locked rows: 100 with none, 500 with one, 1000 with two.
  // Tapping row 2 again frees it, and the last tap would lock the third row, so it is refused and
  // the price stays.
  for (const auto& [row, gems] : {std::pair{2, 500}, {2, 100}, {3, 500}, {1, 1000}, {2, 1000}}) {
    TapWidget(fmt::format("dazaopart/rows[{}]/gouxuan_Button", row));
    EXPECT_EQ(ReadNumber("dazaopart/gemnum_Text"), gems);
  }
  EXPECT_EQ(ReadText("TipsPanel"), "无法锁定所有的词条");
  for (int click = 0; click < 2; ++click) TapWidget("dazaopart/dazaobtn_Button");
  FinishRequests();
  // Row 3 was locked before row 1, so their attributes lead in that order. Forging twice shows
  // that the locks follow them to their new places.
  EXPECT_THAT(Stored<PlayerItemInfo>().ItemList.at(0)->addInfo, testing::StartsWith("3+1+"));
}

TEST_F(Vault, ABagOverItsLimitShowsAndSellsFifty) {
  OpenWith(53, "1|5");
  EXPECT_EQ(ReadText("beibaonum_Text"), "53/50");
  TapWidget("FenJie_Button");
  TapWidget("equip_Content[1]/have_Image_Button");
  TapWidget("AllChoose_Button");
  // With a choice already made, the first press leaves nothing chosen. The second takes the fifty
  // pieces on show, so three of the 53 remain.
  EXPECT_EQ(ReadText("beibaopart/priceText"), "0");
  TapWidget("AllChoose_Button");
  TapWidget("querenBtn");
  EXPECT_EQ(ReadText("beibaonum_Text"), "3/50");
}

TEST_F(Vault, TheBestQualityHasItsOwnFrameInTheBagToo) {
  // Changed before the vault opens, so the slot is drawn with the new quality.
  Tables().GetItemDataDictByID(kRing)->Quality = 6;
  OpenWith(1, "1|5");
  EXPECT_EQ(WidgetNamed("equip_Content[1]/pinzhi_Image")->Get<Image>()->GetSprite(),
            Atlases().GetSprite(AtlasType::Common, "img_frame6"));
}

TEST_F(Vault, AbsurdTimesFitTheirPlacesAndAPaidRefreshEndsTheWait) {
  Preferences::SetText(PreferenceKey::kTradingArea,
                       R"({"refreshEndTicks":9223372036854775807,"boxEndTicks":[9223372036854775807,-1,0]})");
  OpenWith(1, "1|5");
  EXPECT_THAT(UntidyThings(), testing::IsEmpty());
  TapWidget("RefrshBtn");
  RunSeconds(0.3f);
  TapWidget("refrshBtn1");
  // The endless wait has given way to a new one of fifteen minutes, whose first moments read 14
  // minutes and some seconds.
  SeeText("DaojishiText", "倒计时：0:1*");
}

struct ShopTabs : Vault {
  static void OpenTab(const std::string& tab) {
    SendEvent(OPEN_SHOP_PANEL);
    PlayFrames(3);
    TapWidget(tab);
  }
};

TEST_F(ShopTabs, OnlyAReachedRewardOfAFundPaysAndOnlyOnce) {
  OpenTab("jijin_Tog");
  TapWidget("hero_Toggle");
  int gems = Player().PlayerBaseData->crystal;
  for (int pass = 0; pass < 2; ++pass) {
    for (int row = 0; row < 4; ++row) {
      for (const char* tier : {"free", "45", "128"}) {
        // Taps the place and not a named button, because a reward that is out of reach or already
        // taken must be tried too.
        TapOver(*WidgetNamed(fmt::format("gridcontent[{}]/{}", row + 1, tier)));
        // Two rows in three tiers pay on the first pass, six rewards in all; the other eighteen
        // taps must open nothing.
        const bool pays = pass == 0 && row < 2;
        RunSeconds(0.5f);
        ASSERT_EQ(CanSee("GetAwardPanel"), pays) << row << " " << tier;
        if (pays) TapWidget("GetAwardPanel/maskBtn");
      }
    }
  }
  const Rows<Fundation> milestones = Tables().GetFundationDict(kHeroFund);
  for (const Rec<Fundation>& reached : std::span(milestones).first(2)) {
    const RewardEntry base = ParseRewardList(reached->lv0).at(0);
    // The base reward can be something other than gems and then adds nothing to this sum.
    gems += reached->lv45 + reached->lv128 + (base.id == kGems ? base.count : 0);
  }
  EXPECT_EQ(Stored<PlayerBaseInfo>().Crystal, gems);
  const std::string marks = "1+1+0+0+0+0+0+0+0+0+0";
  EXPECT_EQ(StoredEvent(OneEventEnums::ZhaomuJJData)->eventStr, fmt::format("1&{0}|45&{0}|128&{0}", marks));

  Player().PlayerBaseData->pveMaxLevel = 35;  // two chapters are won
  TapWidget("zhuxian_Toggle");
  EXPECT_TRUE(CanSee("gridcontent[1]/free/claim_Button"));
  EXPECT_FALSE(CanSee("gridcontent[2]/free/claim_Button"));
}

TEST_F(ShopTabs, ARefusedClaimIsNotMarked) {
  OpenTab("jijin_Tog");
  // Emptied after the tab was built, so the claim button is still there but the reward behind it
  // can no longer be found.
  UseTable("Fundation", "[]");
  TapWidget("gridcontent[1]/free/claim_Button");
  RunSeconds(0.5f);
  EXPECT_FALSE(CanSee("GetAwardPanel"));
  EXPECT_FALSE(CanSee("gridcontent[1]/free/yilingqu"));
}

TEST_F(ShopTabs, NothingInTheDisplaysReacts) {
  for (const auto& [tab, list] :
       {std::pair{"zhuanshi_Tog", "zuanshipart/ContentList"}, {"yueka_Tog", "yuekapart"}, {"libao_Tog", "libaolist"}}) {
    OpenTab(tab);
    // The comma finishes the requests from opening the tab before the texts are noted, so they are
    // not taken for a result of the taps.
    const std::string stored = (FinishRequests(), AllStoredTexts());
    Heard().clear();
    EXPECT_FALSE(WidgetNamed(list)->GetBelow<Button>(Hidden::Include));
    for (const Ref<Object>& card : SeenChildren(*WidgetNamed(list))) TapOver(*card);
    EXPECT_THAT(Heard(), testing::IsEmpty());
    EXPECT_EQ(AllStoredTexts(), stored);
  }
}

TEST_F(ShopTabs, TheSixTroopPacksStayForTheDay) {
  // Returns the record by value, so the first choice stays as it was when the later ones are made.
  const auto choice = [] {
    OpenTab("libao_Tog");
    FinishRequests();
    return *StoredEvent(OneEventEnums::ShopBuduiData);
  };
  const auto first = choice();
  EXPECT_THAT(ParseInts(first.eventStr, '|'), SizeIs(6));
  // The day changes between 14 and 15 hours after kNow: the earlier opening keeps the packs and
  // their stamp, the later one gets a higher stamp.
  Player().StartClock(kNow + 14 * kHour);
  EXPECT_EQ(LogText(choice()), LogText(first));
  Player().StartClock(kNow + 15 * kHour);
  EXPECT_GT(choice().extend, first.extend);
}

TEST_F(ShopTabs, TheMonthCardCountsWholeDaysWhileItHasAny) {
  // Sixty hours are two and a half days, and the half is dropped. The second card has no end time
  // and so shows no number.
  Player().GetFindOneEventData(OneEventEnums::YuekaData)->EventStr = fmt::format("0+{}|0+0", kNow + 60 * kHour);
  OpenTab("yueka_Tog");
  EXPECT_EQ(ReadText("monthCard/small_num_Text"), "2天");
  EXPECT_TRUE(CanSee("monthCard/small_num_Text"));
  EXPECT_FALSE(CanSee("tequanCard/small_num_Text"));
}

// One purchase is made outside the shop, so the question speaks of one left. The day's count is
// then cleared while the question is open, and confirming must give 1, counted from the cleared
// record and not from the number shown.
TEST_F(ShopTabs, EnergyIsCountedAtTheReplyAndWithTheCampaignsPurchases) {
  ASSERT_TRUE(Finish(BuyEnergy()));
  OpenTab("ziyuan_Tog");
  TapWidget("ziyuanpart/ContentList[6]/click_Button");
  RunSeconds(0.3f);
  SeeText("CommonPanel", "*今日剩余1次");
  Player().GetFindOneEventData(OneEventEnums::Xunlianchang)->EventStr = "0";  // a new day
  TapWidget("QUEDINGBtn");
  FinishRequests();
  EXPECT_EQ(PurchasesToday(), 1);
}

}  // namespace
}  // namespace ember
