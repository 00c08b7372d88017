/*
 * Keeps the boxes and offers of the trading area, charges for them and puts what is gained into
 * the bag. Load reads the save, mends what does not fit and must run first, because the other
 * methods reach into saveData. Offers and boxes roll their pieces from the same shop row, which
 * follows the player's progress. Each purchase, renewal or opened box changes saveData and then
 * persists it within the same call. While a payment is under way, further purchases and paid
 * refreshes are turned down.
 */
#include "game/screens/vault/trading.h"

#include <algorithm>

#include "engine/base/number.h"
#include "engine/base/random.h"
#include "engine/store/json.h"
#include "engine/store/preferences.h"
#include "engine/time/clock.h"
#include "game/core/events.h"
#include "game/core/preference_keys.h"
#include "game/data/equipment_prices.h"
#include "game/data/global_set_type_num.h"
#include "game/data/tables/all_config_controller.h"
#include "game/data/text_forms.h"
#include "game/player/player_data_controller.h"
#include "game/player/request_helpers.h"

namespace ember {
namespace {

// A tick is thus 100 nanoseconds. The constant is 64 bits wide so that products are too: 900
// seconds make 9,000,000,000 ticks, more than 32 bits hold.
constexpr int64_t kTicksASecond = 10'000'000;
constexpr int kRefreshSeconds = 900;
constexpr int kGemsPerRefresh = 10;
constexpr int kPlainestBox = 1;

int64_t TicksIn(int seconds) { return Clock::LocalTicks() + seconds * kTicksASecond; }

// Rounds down and never goes below 0. With less than a full second left it already answers 0,
// which the callers take as due.
int64_t SecondsUntil(int64_t ticks) {
  const int64_t now = Clock::LocalTicks();
  return ticks > now ? (ticks - now) / kTicksASecond : 0;
}

Rec<GlobalSet> Settings() { return Tables().GetGlobalByID(globalSetTypeNum::TradingArea); }

// Value2 lists the waiting seconds of the boxes, split by '|'. With "60|120|180", box 1 would be
// ready 120 seconds from now. A list that is too short makes at() throw.
int64_t NewBoxEnd(int box) { return TicksIn(ParseInts(Settings()->Value2, '|').at(box)); }

// What the smithy has for a player who has come so far.
EquipShop CurrentShop() {
  const int level = Tables().GetEquipLevelByPveLevel(0, 0, 0);
  const Rec<EquipShop> row = Tables().GetEquipShopByShopLv(level);
  // Without a row for this level the shop still works, with the plainest box for its offers.
  return row ? *row : EquipShop{.ShopLv = level, .BoxLv = kPlainestBox};
}

Rec<PlayerItemData> RollPiece(int boxId, int level) {
  return Tables().CreateOneEquipByBox(boxId, RandomInt(1, kEquipTypes + 1), level);
}

// Worked out from the tables at each call, so the price written in the save is never what the
// player is charged.
int PriceOf(const ShopGoodsSave& offer) { return OfferPrice(Tables(), offer.itemId, offer.level); }

// Whatever is bought goes into the bag for good, so it must be a piece that every screen can show.
bool MakesSense(const ShopGoodsSave& offer) {
  const Rec<Item> item = Tables().GetItemDataDictByID(offer.itemId);
  if (!item || item->Type == 0 || offer.level < 1 || offer.level > kHighestItemLevel) return false;
  if (offer.startLevel < 0 || offer.startLevel > kMostItemStars) return false;
  try {
    // The result is dropped; the call is made only to see whether the attributes can be evaluated,
    // as a Failure marks the offer as senseless.
    Tables().GetEquipQiangdu(offer.addInfo, offer.level, offer.startLevel, offer.skill);
    return std::ssize(AttributeIdsOf(offer.addInfo)) <= item->Quality;
  } catch (const Failure&) {
    return false;
  }
}

Rec<JiaoyiSaveData> ReadSave(std::string_view text) {
  try {
    Rec<JiaoyiSaveData> save;
    ReadLenientJson(text, save);
    return save;
  } catch (const JsonError&) {
    return nullptr;
  }
}

std::string RefreshCounter() { return PreferenceKey::VaultRefreshes(Player().PlayerBaseData->userid); }

int RefreshesToday() { return std::max(Preferences::GetInt(RefreshCounter()), 0); }

// Answers false so that a check can show its toast and fail in one expression.
bool Refuse(std::string_view reason) {
  ShowTips(reason);
  return false;
}

bool HasRoomInBag() { return !Player().isMaxPlayItemData() || Refuse("背包已满"); }

}  // namespace

Rec<PlayerItemData> ShopGoodsSave::NewPiece() const {
  return New(
      PlayerItemData{.itemid = itemId, .startlevel = startLevel, .level = level, .addInfo = addInfo, .skill = skill});
}

void Trading::Load() {
  const std::string text = Preferences::GetText(PreferenceKey::kTradingArea);
  if (!text.empty()) saveData = ReadSave(text);
  // The empty optional makes Mend start all three boxes anew. The default of the field would have
  // them ready at once.
  if (!saveData) saveData = New(JiaoyiSaveData{.boxEndTicks = std::nullopt});
  Mend();
  // RenewOffersIfDue persists by itself. Otherwise the text is written only if mending changed it.
  if (!RenewOffersIfDue() && WriteJson(*saveData) != text) Persist();
}

void Trading::Mend() {
  auto& boxEnds = saveData->boxEndTicks;
  if (!boxEnds || std::ssize(*boxEnds) < kTradingBoxes) boxEnds = {{NewBoxEnd(0), NewBoxEnd(1), NewBoxEnd(2)}};
  // A clock that was ahead has left ends that are too far off.
  for (int box = 0; box < kTradingBoxes; ++box) boxEnds->at(box) = std::min(boxEnds->at(box), NewBoxEnd(box));
  saveData->refreshEndTicks = std::min(saveData->refreshEndTicks, TicksIn(kRefreshSeconds));
  // Fewer offers than Value1 are fine, because GenerateOffers skips a roll that yields no piece;
  // none at all, or too many, are not.
  const bool countFits = !Offers().empty() && std::ssize(Offers()) <= Settings()->Value1;
  if (!countFits || !std::ranges::all_of(Offers(), &MakesSense)) GenerateOffers();
  // Comes after the offers are settled, so that kept ones also carry the price of the present
  // tables.
  for (ShopGoodsSave& offer : saveData->goods) offer.price = PriceOf(offer);
}

void Trading::GenerateOffers() {
  const EquipShop shop = CurrentShop();
  saveData->goods.clear();
  for (int count = Settings()->Value1; count > 0; --count) {
    const Rec<PlayerItemData> piece = RollPiece(shop.BoxLv, shop.ShopLv);
    if (!piece) continue;
    saveData->goods.push_back({piece->itemid, piece->level, piece->startlevel, piece->addInfo, piece->skill,
                               OfferPrice(Tables(), piece->itemid, piece->level)});
  }
}

void Trading::Persist() const { Preferences::SetText(PreferenceKey::kTradingArea, WriteJson(*saveData)); }

int Trading::GetShopGoodsPrice(int index) const { return HasOffer(index) ? PriceOf(Offers()[index]) : 0; }

bool Trading::TryBuyShopGoods(int index) {
  // The bag is tested last because only that test shows a toast; a bad index, a sold offer or a
  // running payment is refused silently.
  if (!HasOffer(index) || Offers()[index].sold || IsPaying() || !HasRoomInBag()) return false;
  ShopGoodsSave& offer = saveData->goods[index];
  if (Player().PlayerBaseData->money < PriceOf(offer)) return Refuse("金币不足");
  // The piece is handed over and the offer marked as sold without waiting for the reply. IsPaying
  // holds back the next purchase until then.
  payment_ = PlayerBaseHelper::OnUpdateMoneyOrGemAsync(-PriceOf(offer), 0);
  Player().UpDataServerPlayerItemDataList({offer.NewPiece()});
  offer.sold = true;
  Persist();
  return true;
}

int64_t Trading::SecondsToNewOffers() const { return SecondsUntil(saveData->refreshEndTicks); }

void Trading::RenewOffers() {
  GenerateOffers();
  saveData->refreshEndTicks = TicksIn(kRefreshSeconds);
  Persist();
}

bool Trading::RenewOffersIfDue() {
  if (SecondsToNewOffers() > 0) return false;
  RenewOffers();
  return true;
}

// Refreshes already paid today, plus one, times ten gems: 10 for the first, 30 for the third.
int Trading::RefreshPrice() { return ClampedProduct(ClampedSum(RefreshesToday(), 1), kGemsPerRefresh); }

bool Trading::RenewOffersForGems() {
  if (IsPaying()) return false;
  if (Player().PlayerBaseData->crystal < RefreshPrice()) return Refuse("钻石不足");
  // Must come before the counter is raised, since RefreshPrice reads it. The other way round, the
  // first refresh would cost 20 instead of 10.
  payment_ = PlayerBaseHelper::OnUpdateMoneyOrGemAsync(0, -RefreshPrice());
  Preferences::SetInt(RefreshCounter(), ClampedSum(RefreshesToday(), 1));
  RenewOffers();
  return true;
}

int64_t Trading::SecondsToBox(int box) const { return SecondsUntil(saveData->boxEndTicks->at(box)); }

Rec<PlayerItemData> Trading::OpenBox(int box) {
  if (SecondsToBox(box) > 0 || !HasRoomInBag()) return nullptr;
  const EquipShop shop = CurrentShop();
  const Rec<PlayerItemData> piece = RollPiece(std::array{shop.Box1, shop.Box2, shop.Box3}.at(box), shop.ShopLv);
  // Leaves before the waiting time is set anew, so a roll without a piece keeps the box ready.
  if (!piece) return nullptr;
  Player().UpDataServerPlayerItemDataList({piece});
  saveData->boxEndTicks->at(box) = NewBoxEnd(box);
  Persist();
  return piece;
}

}  // namespace ember
