// Gold, hero experience, skill points and energy for gems. Each purchase asks first; the service tests the balance.
#include "engine/base/number.h"
#include "engine/base/text.h"
#include "game/core/event_bodies.h"
#include "game/core/events.h"
#include "game/data/prices.h"
#include "game/data/tables/all_config_controller.h"
#include "game/framework/panel_keys.h"
#include "game/framework/ui_tools.h"
#include "game/player/energy_purchases.h"
#include "game/player/player_data_controller.h"
#include "game/player/request_helpers.h"
#include "game/screens/vault/shop/shop_tabs.h"

namespace ember {
namespace {

constexpr int kFirstResourceRow = 201, kEnergyRow = 206;

struct ResourceCard {
  Ref<Label> get_Text, price_Text;
  Ref<Button> click_Button;

  EMBER_FIELDS(get_Text, price_Text, click_Button)
};

// Energy takes its amount straight from the row, whatever the progress. The other goods are worked
// out by WareOf, which may yield none.
std::optional<RewardEntry> WareOrEnergy(const Shop& row, int progress) {
  if (row.ShopID == kEnergyRow) return RewardEntry{RewardType::Item, kEnergy, ParseInt(row.Give)};
  return WareOf(Tables(), row, progress);
}

// Decides how the button looks when the card is drawn. The daily limit concerns energy alone, and
// a balance equal to the price is enough.
bool IsWithinReach(const Shop& row) {
  const bool isSoldOut = row.ShopID == kEnergyRow && PurchasesToday() >= kDailyEnergyPurchases;
  return !isSoldOut && Player().PlayerBaseData->crystal >= ParseInt(row.Price);
}

// Takes a purchase already begun, so energy and the other goods share one ending. If it fails,
// neither event is sent.
Task<> ShowWhenPaid(Task<bool> purchase, RewardEntry ware) {
  if (!co_await purchase) co_return;
  SendEvent(UINotifEnum::OPEN_AWARD_PANEL, RewardListText({ware}));
  SendEvent(UINotifEnum::UPDATE_MAIN_RES);  // also of energy, which is counted only now
}

void OfferEnergy(RewardEntry ware) {
  // Counted again at the click, because the card may have been drawn before an earlier purchase
  // used up the day's limit.
  const int left = kDailyEnergyPurchases - PurchasesToday();
  if (left <= 0) return UIToolsHelper::Tell("BuyEneryError");
  ShowNotice({.centent = Format(Tables().GetLanguageByKey("BuyEnery"), left),
              .yes = [ware] { ShowWhenPaid(BuyEnergy(), ware); }});
}

void Offer(Rec<Shop> row, RewardEntry ware) {
  // Energy goes its own way, with a daily limit and its own request; the rest is bought by ShopID.
  if (ware.id == kEnergy) return OfferEnergy(ware);
  ShowNotice({.centent = Format(Tables().GetLanguageByKey("SHOPBUY"), row->Price, row->Name), .yes = [row, ware] {
                ShowWhenPaid(PlayerBaseHelper::OnGetAwardByConfigAsync(ConfigGetAward::ShopBuy, row->ShopID, 0), ware);
              }});
}

}  // namespace

void showZiyuan(const GoodsTab& tab) {
  const int progress = Player().PlayerBaseData->pveMaxLevel;
  // Without a table row for this progress the cards stay as they are.
  if (!Tables().GetXunlianchangDataByID(progress)) return;
  int id = kFirstResourceRow;
  for (const Ref<Object>& child : tab.ContentList->Children()) {
    const Rec<Shop> row = Tables().GetShopDataById(id++);
    const std::optional<RewardEntry> ware = row ? WareOrEnergy(*row, progress) : std::nullopt;
    // A card is hidden if its row is missing or if the row yields no goods at this progress.
    child->SetActive(ware.has_value());
    if (!ware) continue;
    const auto card = BindKeys<ResourceCard>(*child);
    card.get_Text->SetText(std::to_string(ware->count));
    card.price_Text->SetText(row->Price);
    UIToolsHelper::ShowPromise(card.click_Button, IsWithinReach(*row));
    // Keeps the goods as drawn, so the award shown after the purchase is the amount that stood on
    // the card.
    UIToolsHelper::SetListener(card.click_Button, [row, ware] { Offer(row, *ware); });
  }
}

}  // namespace ember
