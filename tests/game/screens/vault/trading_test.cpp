/*
 * Drives the trading area without its screen: saved text goes in through the preferences, time
 * passes through Clock::Skip, and the outcome is read from the offers, the waiting seconds, the
 * messages and the stored records. Trading has to load before its offers or boxes are used.
 * Purchases and paid refreshes are requests, so FinishRequests comes before stored balances are
 * compared.
 */
#include "game/screens/vault/trading.h"

#include <gmock/gmock.h>

#include "engine/store/preferences.h"
#include "engine/time/clock.h"
#include "game/core/preference_keys.h"
#include "game/data/equipment_prices.h"
#include "tests/game/records/service_fixture.h"

namespace ember {
namespace {

using testing::ElementsAre;
using testing::EndsWith;

// Walks up from id 101 to the first match, so the ids on the way must have table rows and the
// wanted quality must exist.
int ItemOfQuality(int quality) {
  int id = 101;
  while (Tables().GetItemDataDictByID(id)->Quality != quality) ++id;
  return id;
}

// Sets the stored balance and the one in memory alike, so that neither side refuses a price the
// other accepts.
void SetBalance(int gold, int gems) {
  ChangeStored<PlayerBaseInfo>([&](auto& base) {
    base.Money = Player().PlayerBaseData->money = gold;
    base.Crystal = Player().PlayerBaseData->crystal = gems;
  });
}

struct TradingArea : testing::Test {
  TradingArea() {
    LogInNewPlayer();
    Heard();
  }

  // Starts from a new Trading, so nothing of the previous save can pass for a loaded value.
  void LoadFrom(const std::string& save) {
    Preferences::SetText(PreferenceKey::kTradingArea, save);
    trading = {};
    trading.Load();
  }
  std::vector<int64_t> BoxSeconds() const {
    return {trading.SecondsToBox(0), trading.SecondsToBox(1), trading.SecondsToBox(2)};
  }

  Trading trading;
};

TEST_F(TradingArea, PricesGrowWithLevelAndQuality) {
  struct Case {
    int quality, level, sale;
  };
  for (const auto [quality, level, sale] :
       {Case{1, 1, 9}, {3, 10, 717}, {2, 25, 1668}, {5, 40, 13375}, {6, 50, 37369}}) {
    EXPECT_EQ(SalePrice(Tables(), {.itemid = ItemOfQuality(quality), .level = level}), sale);
  }
  // The sale price of 717 for the same quality and level is three tenths of this 2392, rounded
  // down. An item without a table row still gets a price, 30.
  EXPECT_EQ(OfferPrice(Tables(), ItemOfQuality(3), 10), 2392);
  EXPECT_EQ(OfferPrice(Tables(), 99999, 0), 30);
}

// Text that cannot be read, or a box list that is null or too short, restarts the waits of 1, 4
// and 8 hours. A readable save without the list leaves the boxes ready, and so do end times long
// past, even near the lowest 64-bit value. Offers are new in all cases.
TEST_F(TradingArea, BoxesBeginAnewUnlessTheSaveDoesNotKnowThem) {
  const std::vector<int64_t> full = {kHour, 4 * kHour, 8 * kHour}, ready = {0, 0, 0};
  const std::pair<const char*, std::vector<int64_t>> kCases[] = {
      {"", full},
      {"no JSON", full},
      {"null", full},
      {"[1]", full},
      {R"({"refreshEndTicks":1,"boxEndTicks":[1,2,3],"goo)", full},
      {R"({"boxEndTicks":null})", full},
      {R"({"boxEndTicks":[1,2]})", full},
      {R"({"unknown":{"a":[1]},"goods":null})", ready},
      {R"({"boxEndTicks":[-9223372036854775807,0,1,2]})", ready},
  };
  for (const auto& [save, seconds] : kCases) {
    SCOPED_TRACE(save);
    LoadFrom(save);
    EXPECT_EQ(BoxSeconds(), seconds);
    EXPECT_EQ(trading.Offers().size(), 15u);
    EXPECT_EQ(trading.SecondsToNewOffers(), 900);
  }
}

TEST_F(TradingArea, OffersThatMakeNoSenseAreReplaced) {
  const auto loadOffer = [&](std::string_view members) {
    // The latest possible refresh time keeps the offers from being renewed for their age. A list
    // of one therefore means the offer was accepted, and fifteen means that it was replaced.
    LoadFrom(fmt::format(R"({{"refreshEndTicks":9223372036854775807,"goods":[{}]}})", members));
    return trading.Offers().size();
  };
  EXPECT_EQ(loadOffer(R"({"itemId":101,"level":1,"addInfo":"1|5","skill":null,"price":-5})"), 1u);
  EXPECT_EQ(trading.Offers()[0].price, 30);
  for (const char* offer :
       {"null", R"({"itemId":-7,"level":1})", R"({"itemId":12,"level":1})", R"({"itemId":101,"level":2147483647})",
        R"({"itemId":101,"level":1,"startLevel":99})", R"({"itemId":101,"level":1,"addInfo":"9999|1"})",
        R"({"itemId":101,"level":1,"addInfo":"x"})", R"({"itemId":101,"level":1,"addInfo":"1+1+1+1+1+1+1|1"})",
        R"({"itemId":101,"level":1,"addInfo":"1|1","skill":"9999+1"})"}) {
    EXPECT_EQ(loadOffer(offer), 15u) << offer;
  }
}

TEST_F(TradingArea, KeepsItsStoredForm) {
  // Counted in clock ticks: 600,000,000 to the minute makes ten million a second. The refresh must
  // lie ahead, or loading would replace the offer and change the text.
  constexpr int64_t kMinute = 600'000'000;
  const std::string save =
      fmt::format(R"({{"refreshEndTicks":{},"boxEndTicks":[1,2,3],"goods":[{{"itemId":101,"level":1,"startLevel":2,)"
                  R"("addInfo":"1|5","skill":"","price":30,"sold":true}}]}})",
                  Clock::LocalTicks() + kMinute);
  LoadFrom(save);
  EXPECT_EQ(Preferences::GetText(PreferenceKey::kTradingArea), save);
}

TEST_F(TradingArea, AnOfferIsSoldOnceAndOnlyForGoldThatIsThere) {
  trading.Load();
  const int price = trading.GetShopGoodsPrice(0);
  SetBalance(price - 1, 0);
  EXPECT_FALSE(trading.TryBuyShopGoods(0));
  EXPECT_THAT(Heard(), ElementsAre(EndsWith("金币不足")));

  SetBalance(price, 100);
  EXPECT_TRUE(trading.TryBuyShopGoods(0));
  for (int other = 1; other < 15; ++other) EXPECT_FALSE(trading.TryBuyShopGoods(other));
  // The hundred gems would cover a refresh, so it is the purchase still waiting for its reply that
  // holds this back.
  EXPECT_FALSE(trading.RenewOffersForGems());
  FinishRequests();
  EXPECT_EQ(Stored<PlayerBaseInfo>().Money, 0);
  EXPECT_EQ(Stored<PlayerItemInfo>().ItemList.size(), 1u);

  // With the price in hand again, offer 0 is refused because it is sold; -1 and 15 lie just
  // outside the fifteen places.
  SetBalance(price, 0);
  for (const int index : {0, -1, 15}) EXPECT_FALSE(trading.TryBuyShopGoods(index));
}

// The first refresh takes 10 of the 59 gems and the second 20, which leaves 29, one short of the
// 30 for the third.
TEST_F(TradingArea, EachRefreshOfADayCostsTenGemsMore) {
  trading.Load();
  SetBalance(0, 59);
  for (const bool renews : {true, true, false}) {
    EXPECT_EQ(trading.RenewOffersForGems(), renews);
    FinishRequests();
  }
  EXPECT_EQ(Stored<PlayerBaseInfo>().Crystal, 29);
  EXPECT_THAT(Heard().back(), EndsWith("钻石不足"));
}

TEST_F(TradingArea, ABoxOpensAtItsTimeAndAFullBagTakesNothing) {
  trading.Load();
  Clock::Skip(kHour - 1.5);
  EXPECT_FALSE(trading.OpenBox(0));
  Clock::Skip(1.5);
  Player().UpDataServerPlayerItemDataList(Records<PlayerItemData>(kBagLimit, trading.Offers()[0].NewPiece()));
  EXPECT_TRUE(trading.OpenBox(0));
  // The opened box starts its hour again, while the hour that passed has brought the others from 4
  // to 3 and from 8 to 7.
  EXPECT_THAT(BoxSeconds(), ElementsAre(kHour, 3 * kHour, 7 * kHour));

  Clock::Skip(kHour);
  EXPECT_FALSE(trading.OpenBox(0));
  EXPECT_FALSE(trading.TryBuyShopGoods(0));
  EXPECT_THAT(Heard(), ElementsAre(EndsWith("背包已满"), EndsWith("背包已满")));
  // A refusal for lack of room does not restart the wait: the box stays ready.
  EXPECT_EQ(trading.SecondsToBox(0), 0);
}

}  // namespace
}  // namespace ember
