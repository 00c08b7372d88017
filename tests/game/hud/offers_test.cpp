// The hand, the offers and the events.
#include <map>

#include "engine/ui/canvas.h"
#include "engine/ui/label.h"
#include "engine/ui/sight.h"
#include "game/data/tables/all_config_controller.h"
#include "game/hud/battle_card_ui.h"
#include "game/hud/card_item.h"
#include "game/hud/event_panel.h"
#include "game/hud/migong_ui.h"
#include "game/hud/shop_ui.h"
#include "game/hud/turn_card_ui.h"
#include "game/level/cards/random_events.h"
#include "game/player/player_data_controller.h"
#include "tests/game/level/cards/at_the_board.h"
#include "tests/play/eyes.h"
#include "tests/play/hand.h"
#include "tests/play/tidy.h"

namespace ember {
namespace {

using testing::ElementsAre;
using testing::IsEmpty;

// Cards are written as kind+id and separated by bars: here a building, a skill and a troop, one of
// each, so that the hand tells which of them has arrived.
constexpr std::string_view kThreeCards = "3+1|2+124|1+2001";

class HudOffers : public AtTheBoard {
 protected:
  static void Tap(Ref<CardItem> card) { TapPoint(SeenBox(card->Owner()).Center()); }
  // Plays one fight to reach the reward phase, then replaces both the hand and the offer with
  // known cards. The two frames give the new cards their places, which a tap needs.
  static void AwaitReward() {
    SitDown();
    BeginFight();
    EndFight();
    AwaitPhase(GamePhase::RewardCard);
    Hand().ShowBattleCard("1+1001|1+1001");
    Hud().turnCardUI->ShowBattleRewardCard(kThreeCards);
    RunFrames(2);
  }
  // Opens the choice with the present hand and waits until it can be tapped. The callback adds to
  // the counter of the fixture, so a test can tell a choice that ended once from one that ended
  // twice or not at all.
  void AskFor(std::string_view cards, int count, bool discards) {
    Hud().EventCardUi->ShowEventCardSelection(cards, count, discards, Hand().Cards(), [this] { ++endings; });
    RunSeconds(0.5f);
  }

  int endings = 0;
};

// The middle is at 530. Three cards are 280 apart: 530 - 280 = 250. Six are 190 apart: 530 - 2.5 *
// 190 = 55. From there they close up to 64 and no further: fourteen start at 530 - 6.5 * 64 = 114.
// Twenty would start at -78, so the hand begins at 0 instead.
TEST_F(HudOffers, TheHandIsCentredAndCloserTheLongerItIs) {
  SitDown();
  const auto placesOf = [](int cards) {
    Hand().ShowBattleCard("");
    for (int i = 0; i < cards; ++i) Hand().AddCard(1001, CardType::Troop);
    const auto x = [](int i) { return Hand().Cards()[i]->Owner().Get<Rect>()->AnchoredPosition().x; };
    return std::array{x(0), x(1)};
  };
  EXPECT_THAT(placesOf(3), ElementsAre(250, 530));
  EXPECT_THAT(placesOf(6), ElementsAre(55, 245));
  EXPECT_THAT(placesOf(14), ElementsAre(114, 178));
  EXPECT_THAT(placesOf(20), ElementsAre(0, 64));
}

// The player's book for this skill is at level 3, so the card must give the text of that level.
// The book is set before the card is dealt.
TEST_F(HudOffers, ASkillCardTellsWhatItTeaches) {
  SitDown();
  Player().SetChangerPlayerSkillBookDataDict({New(PlayerSkillData{101, 3})});
  Hand().ShowBattleCard("2+101");
  EXPECT_EQ(Hand().Cards()[0]->infoText->Text(), Tables().GetSkillsLvid(101, 3)->Detail);
}

// The skill card is chosen and then sold, which leaves its widget spare. The building that comes
// next must stand last in the list and in front of its neighbours, and must not keep the icon of
// the skill group.
TEST_F(HudOffers, ASpareWidgetJoinsTheHandAtItsEndAndOnTop) {
  SitDown();
  Hand().ShowBattleCard("0+101|1+1001|2+124|3+1|4+3");
  EXPECT_EQ(HandNow(), "0+101|1+1001|2+124|3+1|4+3");
  Tap(Hand().Cards()[2]);
  SellFromHand(*Hand().Cards()[2]);
  Hand().AddCard(2, CardType::Building);
  EXPECT_EQ(HandNow(), "0+101|1+1001|3+1|4+3|3+2");
  EXPECT_EQ(Hand().cardItemList.size(), 5u);
  EXPECT_GT(Hand().Cards()[4]->Owner().SiblingIndex(), Hand().Cards()[3]->Owner().SiblingIndex());
  EXPECT_FALSE(Hand().Cards().back()->SkillGroupIcon->Owner().IsActiveInScene());
}

// The second tap comes before the first card has gone to the hand, so it changes the choice
// instead of adding to it.
TEST_F(HudOffers, OfTwoRewardsTappedQuicklyOnlyTheSecondArrives) {
  AwaitReward();
  const auto cards = Hud().turnCardUI->Cards();
  Tap(cards[0]);
  Tap(cards[2]);
  AwaitPhase(GamePhase::CardUsage);
  RunSeconds(1);
  EXPECT_EQ(HandNow(), "1+1001|1+1001|1+2001");
}

TEST_F(HudOffers, ASecondTapTakesTheRewardBack) {
  AwaitReward();
  const Ref<CardItem> card = Hud().turnCardUI->Cards()[0];
  Tap(card);
  EXPECT_FALSE(CanSee("RewardFrame") || CanSee("HideBtn"));
  Tap(card);
  RunSeconds(1);
  EXPECT_TRUE(CanSee("RewardFrame") && CanSee("HideBtn"));
  EXPECT_EQ(HandNow(), "1+1001|1+1001");
}

// The first roll takes the last ten gold. The second is refused with a notice, and the offer must
// still be the same as before.
TEST_F(HudOffers, ANewRewardNeedsTenGold) {
  AwaitReward();
  Gold() = 10;
  TapWidget("RollNewCard");
  EXPECT_EQ(Gold(), 0);
  const std::string offer = ReadText("RewardCards");
  RunSeconds(0.5f);
  TapWidget("RollNewCard");
  SeeText("Notices", "金币不足！");
  EXPECT_EQ(ReadText("RewardCards"), offer);
}

TEST_F(HudOffers, AShopTakesNoGoldForTheCardsThatItShows) {
  SitDown();
  // With both pools empty the shop has no other cards to draw, so a new roll is refused and costs
  // nothing. Once a card is bought it is no longer on show and can be drawn again, so the same
  // button now takes ten gold.
  Game().pools.battleSkillTs = Game().pools.AllSkills = {};
  Hud().shopUi->Show();
  RunFrames(2);
  Gold() = 100;
  TapWidget("ReRandom_Btn");
  SeeText("Notices", "没有别的卡牌可选了");
  EXPECT_EQ(Gold(), 100);
  TapWidget("ShopCards[1]/BuyButton");
  const int left = Gold();
  RunSeconds(0.5f);
  TapWidget("ReRandom_Btn");
  EXPECT_EQ(Gold(), left - 10) << "the card that was bought can come again";
}

// The choice must end when its cards run out, even with one pick still open, and a request for no
// cards at all must end at once. Otherwise the event would wait for a tap that cannot come.
TEST_F(HudOffers, APickOfTwoFromADealOfOneEnds) {
  SitDown();
  Hand().ShowBattleCard(kThreeCards);
  AskFor("2+131", 2, false);
  SeeText("TipText", "请选择战利品，剩余2");
  EXPECT_FALSE(CanSee("RefundTag"));
  Tap(Hud().EventCardUi->Cards()[0]);
  EXPECT_EQ(endings, 1);
  EXPECT_EQ(HandNow(), "3+1|2+124|1+2001|2+131");
  AskFor("2+131", 0, false);
  EXPECT_EQ(endings, 2);
}

// The farm costs 25 and brings 12, as the half is rounded down. The second tap hits the same
// point, where a neighbour may have moved up, and must neither discard it nor count: one card is
// still asked for.
TEST_F(HudOffers, ADiscardBringsHalfThePriceAndADoublePressTakesNoNeighbour) {
  SitDown();
  Hand().ShowBattleCard("3+1|2+124|1+2001|1+1001|2+131|2+101|2+102");
  const int gold = Gold();
  AskFor(HandNow(), 2, true);
  EXPECT_THAT(UntidyThings(), IsEmpty());
  SeeText("EventCards[1]/RefundTag", "+12");
  const Vec2 farm = SeenBox(Hud().EventCardUi->Cards()[0]->Owner()).Center();
  TapPoint(farm);
  TapPoint(farm);
  EXPECT_EQ(Gold(), gold + 25 / 2);
  SeeText("TipText", "请选择卡牌丢弃1");
  Tap(Hud().EventCardUi->Cards()[1]);
  EXPECT_EQ(HandNow(), "2+124|1+1001|2+131|2+101|2+102");
  EXPECT_EQ(endings, 1);
}

// An event can only be had by drawing, so 500 draws are made to meet them all, and the map keeps
// one for each pool.
std::map<int, std::vector<Rec<RougeEvent>>> AllEvents() {
  std::map<int, std::vector<Rec<RougeEvent>>> events;
  for (int draw = 0; draw < 500; ++draw) {
    const auto rows = Game().randomEventManager->GetRandomEvent();
    events[rows[0]->PoolId] = rows;
  }
  return events;
}

// What a choice promises is told by the effects that the panel hands on; here only the gold is followed.
int GoldPromisedBy(std::string_view effects) {
  int gold = 0;
  for (const std::string& effect : Split(effects, '#'))
    gold += effect.starts_with("1*") ? ParseInt(effect.substr(2)) : 0;
  return gold;
}

// Answers what was drawn.
std::string WatchWheel(const SelectUi& row) {
  const EventPanel& panel = *Hud().eventPanel;
  EXPECT_TRUE(RunUntil([&] { return !panel.ZhuanPanRoot->IsActive(); }));
  const Object& pointer = *panel.ZhuanPanPointerRoot;
  // The pointer's upward direction, taken into the world, tells which half it has stopped in. The
  // left half stands for part 1 of the value and the right half for part 2; at() fails loudly if a
  // part is not there.
  const bool pointsLeft = pointer.ToWorld(kUp).x < pointer.Position().x;
  EXPECT_EQ(row.result->PlainText(), WagerOutcomeText(row.choice->Detail, pointsLeft));
  return Split(row.choice->CardValue, '|').at(pointsLeft ? 1 : 2);
}

void TakeChoice(const std::vector<Rec<RougeEvent>>& event, int choice) {
  EventPanel& panel = *Hud().eventPanel;
  Hand().ShowBattleCard("1+1001|1+1001|1+1001|1+1001");
  Gold() = 500;
  panel.ShowEvent(event);
  RunSeconds(1.2f);
  EXPECT_THAT(UntidyThings(), IsEmpty());
  const SelectUi& row = *panel.SelectUis[choice];
  TapPoint(SeenBox(row.Owner()).Center());
  // A second choice follows at once, for the next row of three. It must be ignored, or its effects
  // would show in the gold below.
  panel.ChooseEvent(panel.SelectUis[(choice + 1) % 3], panel.SelectUis[(choice + 1) % 3]->choice);
  const std::string effects = IsRouletteEvent(row.choice->CardValue) ? WatchWheel(row) : row.choice->CardValue;
  int refunds = 0;
  // Until the event reports its end, each card choice that opens is answered with its first card.
  // The refund is read before the card is selected, because selecting it takes it away. The flag
  // is cleared as it is read, so it cannot end the next event too early.
  ASSERT_TRUE(RunUntil([&] {
    if (const auto cards = Hud().EventCardUi->Cards(); !cards.empty()) {
      refunds += ReadText("TipText").starts_with("请选择卡牌丢弃") ? cards[0]->Refund() : 0;
      cards[0]->Select();
    }
    return std::exchange(Game().PhaseOf<EventPhase>().ChooseSelect, false);
  }));
  if (!Contains(effects, "|")) EXPECT_EQ(Gold(), 500 + GoldPromisedBy(effects) + refunds);
  EXPECT_FALSE(CanSee("eventPanel"));
}

TEST_F(HudOffers, EveryChoiceOfEveryEventIsCarriedOutOnce) {
  SitDown({.years = "1|1|1"});
  PassYear();
  Game().PhaseOf<CardUsagePhase>().RemainUseCard = -1;
  for (const auto& [pool, event] : AllEvents()) {
    // Row 0 is the event itself and the choices follow it, so choice n is row n + 1 and there is
    // one choice fewer than there are rows.
    for (int choice = 0; choice + 1 < std::ssize(event); ++choice) {
      SCOPED_TRACE(event[choice + 1]->CardName);
      TakeChoice(event, choice);
    }
  }
}

// A refused choice must give the panel back: if it still counted as selecting, the player could
// not take another choice.
TEST_F(HudOffers, AChoiceThatIsTooDearLeavesTheEventOpen) {
  SitDown();
  const auto event = AllEvents().at(1);
  Gold() = 14;
  Hud().eventPanel->ShowEvent(event);
  RunSeconds(1.2f);
  TapWidget("Choice1");
  SeeText("TipsPanel", "金币不足！");
  EXPECT_FALSE(Hud().eventPanel->isSelecting);
  EXPECT_EQ(Gold(), 14);
}

}  // namespace
}  // namespace ember
