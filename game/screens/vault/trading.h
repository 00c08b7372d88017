// The rules of the smithy's trading area, without its widgets: three boxes that open for free when their time has run
// out, and offers for gold that are replaced every quarter of an hour. All of it is one JSON text in the preferences,
// which the frame's commit writes together with gold and bag. Its times are ticks of the device's own clock.
#pragma once

#include <cstdint>
#include <optional>
#include <string>
#include <vector>

#include "engine/base/fields.h"
#include "engine/time/task.h"
#include "game/data/player_records.h"

namespace ember {

inline constexpr int kTradingBoxes = 3;

struct ShopGoodsSave {
  int itemId = 0;
  int level = 0;
  int startLevel = 0;  // stars
  std::string addInfo;
  std::string skill;
  int price = 0;
  bool sold = false;

  Rec<PlayerItemData> NewPiece() const;

  EMBER_FIELDS(itemId, level, startLevel, addInfo, skill, price, sold)
};

struct JiaoyiSaveData {
  int64_t refreshEndTicks = 0;
  // A text without it has three boxes that are ready; one with null has boxes that begin anew.
  std::optional<std::vector<int64_t>> boxEndTicks = std::vector<int64_t>(kTradingBoxes);
  std::vector<ShopGoodsSave> goods;

  EMBER_FIELDS(refreshEndTicks, boxEndTicks, goods)
};

// A refusal is told by a toast.
class Trading {
 public:
  // Before anything else. A save that cannot be read is replaced without a word, and so are offers that make no sense.
  void Load();

  const std::vector<ShopGoodsSave>& Offers() const { return saveData->goods; }
  // Sold or not; 0 for an index outside.
  int GetShopGoodsPrice(int index) const;
  bool TryBuyShopGoods(int index);

  int64_t SecondsToNewOffers() const;
  // Each answers whether there are new offers.
  bool RenewOffersIfDue();
  bool RenewOffersForGems();
  void RenewOffers();
  // In gems. It rises with each paid refresh of the day.
  static int RefreshPrice();

  int64_t SecondsToBox(int box) const;
  // The piece that has gone into the bag, or none.
  Rec<PlayerItemData> OpenBox(int box);

 private:
  void Mend();
  void GenerateOffers();
  void Persist() const;
  bool HasOffer(int index) const { return saveData && index >= 0 && index < std::ssize(Offers()); }
  // The service does not test the balance, and until its reply the model's is out of date.
  bool IsPaying() const { return payment_ && !payment_->IsDone(); }

  Rec<JiaoyiSaveData> saveData;
  std::optional<Task<>> payment_;
};

}  // namespace ember
