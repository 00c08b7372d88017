/*
 * Draws the trading area, which has timed boxes and a list of offers, and passes the player's
 * clicks on to Trading, which decides what happens. Show loads the save and starts a routine that,
 * once a second, renews the offers when due and redraws the times. Offers are known to the outside
 * by their index, so whenever the list is replaced the onNewOffers callback follows. Purchases and
 * opened boxes report through onBackpackNeedRefresh instead, since they change the bag.
 */
#include "game/screens/vault/jiaoyi_part.h"

#include "engine/base/text.h"
#include "game/core/events.h"
#include "game/data/tables/all_config_controller.h"
#include "game/data/text_forms.h"
#include "game/framework/panel_keys.h"
#include "game/framework/ui_tools.h"
#include "game/framework/widgets/copies.h"
#include "game/framework/widgets/equipment_widgets.h"
#include "game/player/player_data_controller.h"

namespace ember {
namespace {

using namespace UIToolsHelper;

// 3725 seconds become 1:02:05. Hours have no upper limit and do not turn into days.
std::string FormatTime(int64_t seconds) {
  return Format("{0}:{1:D2}:{2:D2}", seconds / 3600, seconds % 3600 / 60, seconds % 60);
}

void ShowOffer(const OfferCell& cell, const ShopGoodsSave& offer) {
  ShowFramedEquip(*cell.equipIcon, *cell.shopItem, *Tables().GetItemDataDictByID(offer.itemId));
  cell.numText->SetText(std::to_string(offer.level));
  cell.goldText->SetText(std::to_string(offer.price));
  cell.yishouqing->SetActive(offer.sold);
  // A sold offer keeps its place in the list, so the indexes of the others stay valid.
  cell.offerBtn->interactable = !offer.sold;
}

}  // namespace

BaoKuJiaoyiPart::BaoKuJiaoyiPart(JiaoyiWidgets widgets, Callbacks callbacks)
    : view_(std::move(widgets)), callbacks_(std::move(callbacks)) {
  for (int box = 0; box < kTradingBoxes; ++box) SetListener(view_.Boxes()[box].btn, [this, box] { OnClickBox(box); });
  SetListener(view_.RefrshBtn, [this] { OpenRefreshPanel(); });
  SetListener(view_.closeBtn, [this] { view_.RefrshShopPanel->SetActive(false); });
  SetListener(view_.refrshBtn, [this] {
    trading_.RenewOffers();
    FinishRefresh();
  });
  SetListener(view_.refrshBtn1, [this] {
    // When the paid renewal fails, the panel stays open and the offers stay as they were.
    if (trading_.RenewOffersForGems()) FinishRefresh();
  });
}

void BaoKuJiaoyiPart::Show() {
  view_.self->SetActive(true);
  view_.RefrshShopPanel->SetActive(false);
  trading_.Load();
  RefreshShopUi();
  // Without this, a second Show would leave two loops running on the same widgets.
  Stop(timerCo);
  timerCo = view_.self->Get<KeyList>()->StartRoutine(TimerLoop());
}

Routine BaoKuJiaoyiPart::TimerLoop() {
  while (true) {
    // Renewal comes before the times, so the countdown already belongs to the new offers.
    if (trading_.RenewOffersIfDue()) ShowNewOffers();
    ShowTimes();
    co_await RealSeconds(1);
  }
}

void BaoKuJiaoyiPart::ShowNewOffers() const {
  RefreshShopUi();
  callbacks_.onNewOffers();
}

void BaoKuJiaoyiPart::RefreshShopUi() const {
  KeepCopies(*view_.shopBg.self, view_.Content, trading_.Offers().size());
  for (int index = 0; index < std::ssize(trading_.Offers()); ++index) {
    const auto cell = BindKeys<OfferCell>(*view_.Content->Child(index));
    ShowOffer(cell, trading_.Offers()[index]);
    // The offer is looked up at the click and not captured, so the index must still fit the list;
    // at() throws if it does not.
    SetListener(cell.offerBtn,
                [this, index] { callbacks_.onShowEquipDetail(trading_.Offers().at(index).NewPiece(), index); });
  }
}

void BaoKuJiaoyiPart::ShowTimes() const {
  view_.DaojishiText->SetText(Format("倒计时：{0}", FormatTime(trading_.SecondsToNewOffers())));
  for (int box = 0; box < kTradingBoxes; ++box) {
    const BoxUi widgets = view_.Boxes()[box];
    const int64_t seconds = trading_.SecondsToBox(box);
    widgets.timeText->SetText(FormatTime(seconds));
    // At 0 seconds the box changes from waiting to ready.
    SetOpenOneAndCloseOneObj(widgets.timeText->Owner(), seconds > 0, {widgets.kaiqi, widgets.kelingqu});
  }
}

void BaoKuJiaoyiPart::OpenRefreshPanel() const {
  view_.price->SetText(std::to_string(Trading::RefreshPrice()));
  ShowPromise(view_.refrshBtn1, Player().PlayerBaseData->crystal >= Trading::RefreshPrice());
  view_.RefrshShopPanel->SetActive(true);
}

void BaoKuJiaoyiPart::FinishRefresh() const {
  ShowNewOffers();
  ShowTimes();
  view_.RefrshShopPanel->SetActive(false);
}

// On failure nothing is redrawn. On success the indexes keep their meaning, so onNewOffers is not
// called.
bool BaoKuJiaoyiPart::TryBuyShopGoods(int index) {
  if (!trading_.TryBuyShopGoods(index)) return false;
  RefreshShopUi();
  callbacks_.onBackpackNeedRefresh();
  return true;
}

void BaoKuJiaoyiPart::OnClickBox(int box) {
  const Rec<PlayerItemData> piece = trading_.OpenBox(box);
  if (!piece) return;
  // Shows the new waiting time at once instead of at the loop's next round.
  ShowTimes();
  callbacks_.onBackpackNeedRefresh();
  SendEvent(UINotifEnum::OPEN_AWARD_PANEL, RewardListText({{RewardType::Equipment, piece->itemid, 1}}));
}

}  // namespace ember
