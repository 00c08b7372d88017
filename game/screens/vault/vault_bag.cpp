/*
 * Draws the player's pieces into a fixed set of slots and decides what a press on one does.
 * openBeibao takes a fresh list and drops any sale, chooser and detail, so it also serves as the
 * way back to the plain bag. After that, changes to the sale or a lock only call showbeibao, which
 * redraws slots and sale bar from the list already held. One detail card serves both own pieces
 * and offers, and its gold object tells which it shows.
 */
#include "game/screens/vault/vault_bag.h"

#include "engine/base/text.h"
#include "game/data/tables/all_config_controller.h"
#include "game/framework/panel_keys.h"
#include "game/framework/widgets/copies.h"
#include "game/framework/widgets/equipment_widgets.h"

namespace ember {
namespace {

using namespace UIToolsHelper;

struct SaleMarks {
  Ref<Object> xuanze1, xuanze2;  // can be ticked; is ticked

  EMBER_FIELDS(xuanze1, xuanze2)
};

}  // namespace

VaultBag::VaultBag(BagWidgets widgets) : view_(std::move(widgets)) {
  // showbeibao reaches for each child up to kBagLimit, so the slots have to be there before the
  // first drawing.
  KeepCopies(*view_.slot, view_.equip_Content, kBagLimit);
  SetListener(view_.fenjieset_Button, [this] { view_.fenjiesetpart->SetActive(true); });
  BindSale();
}

void VaultBag::BindSale() {
  SetListener(view_.FenJie_Button, [this] {
    sale_.emplace();
    showbeibao();
  });
  SetListener(view_.AllChoose_Button, [this] {
    // Read before emplace discards the old sale. Any ticked piece makes this button clear the
    // choice, even if others are still unticked; only an empty or absent sale ticks all.
    tickedAll_ = !sale_ || sale_->IsEmpty();
    sale_.emplace();
    if (tickedAll_) sale_->TickAll(equilist);
    showbeibao();
  });
  SetListener(view_.quxiaoBtn, [this] { openBeibao(); });
  SetListener(view_.querenBtn, [this] {
    // Needs a sale. ShowSaleBar lets this button be pressed only while one holds at least one
    // piece.
    sale_->Sell();
    openBeibao();
  });
}

void VaultBag::openBeibao(Chooser chooser) {
  chooser_ = std::move(chooser);
  sale_.reset();
  tickedAll_ = false;
  equilist = Player().ReturePlayerItemList();
  // Written before the list is cut, so a bag that is three over the limit shows its true number
  // though three pieces get no slot.
  view_.beibaonum_Text->SetText(Format("{0}/{1}", equilist.size(), kBagLimit));
  if (equilist.size() > kBagLimit) equilist.resize(kBagLimit);
  view_.self->SetActive(true);
  view_.showinfo->SetActive(false);
  view_.fenjiesetpart->SetActive(false);
  view_.otheropen->SetActive(static_cast<bool>(chooser_));
  showbeibao();
}

void VaultBag::showbeibao() {
  for (size_t i = 0; i < kBagLimit; ++i) {
    ShowSlot(*view_.equip_Content->Child(static_cast<int>(i)), i < equilist.size() ? equilist[i] : nullptr);
  }
  ShowSaleBar();
}

void VaultBag::ShowSlot(Object& slot, Rec<PlayerItemData> piece) {
  const EquipCell cell = ShowEquipCell(slot, piece);
  if (!piece) return;
  const auto marks = BindKeys<SaleMarks>(slot);
  const bool ticked = sale_ && sale_->Holds(piece);
  // A locked piece gets no mark for ticking during a sale.
  marks.xuanze1->SetActive(sale_ && !ticked && piece->lock == 0);
  marks.xuanze2->SetActive(ticked);
  SetListener(cell.have_Image_Button, [this, piece] { OnSlotClick(piece); });
}

void VaultBag::ShowSaleBar() const {
  view_.btnImg->SetActive(sale_.has_value());
  SetGoActive(view_.FenJie_Button, !sale_ && !chooser_);
  SetGoActive(view_.fenjieset_Button, !sale_);
  view_.querenBtn->interactable = sale_ && !sale_->IsEmpty();
  view_.AllChoose_chooseAllGou->SetActive(tickedAll_);
  view_.priceText->SetText(std::to_string(sale_ ? sale_->Price() : 0));
}

void VaultBag::OnSlotClick(Rec<PlayerItemData> piece) {
  // The chooser goes first, so a press hands over the piece and opens no detail.
  if (chooser_) return chooser_(piece);
  if (!sale_) return ShowOwnPiece(piece);
  // Unticking one piece ends "all". Ticking the pieces by hand never turns that mark on, even when
  // none is left.
  if (sale_->Holds(piece)) tickedAll_ = false;
  sale_->Flip(piece);
  showbeibao();
}

void VaultBag::ShowOwnPiece(Rec<PlayerItemData> piece) {
  const EquipCard card = ShowEquipCard(*view_.card.self, *piece);
  SetGoActive(card.LockBtn, true);
  SetListener(card.LockBtn, [this, card, piece] {
    // The record is shared with the list, so the redraw below shows the new lock in the slot as
    // well.
    piece->lock = piece->lock == 1 ? 0 : 1;
    card.ShowLock(*piece);
    Player().UpDataServerPlayerItemDataOne(piece, "");
    showbeibao();
  });
  ShowDetail(false);
}

void VaultBag::ShowOffer(const PlayerItemData& piece, int price, std::function<bool()> buy) const {
  if (sale_) return;
  SetGoActive(ShowEquipCard(*view_.card.self, piece).LockBtn, false);
  view_.card.priceText->SetText(std::to_string(price));
  // Tells only how things stand when the offer is shown. Whether the purchase goes through is
  // decided by `buy` at the press, and the detail stays open if it fails.
  ShowPromise(view_.card.buyBtn, Player().PlayerBaseData->money >= price && !Player().isMaxPlayItemData());
  SetListener(view_.card.buyBtn, [this, buy] {
    if (buy()) CloseOffer();
  });
  ShowDetail(true);
}

void VaultBag::CloseOffer() const {
  // The gold object is active only for an offer, so the detail of an own piece stays open when
  // offers change.
  if (view_.card.gold->IsActive()) view_.showinfo->SetActive(false);
}

void VaultBag::ShowDetail(bool ofOffer) const {
  view_.card.gold->SetActive(ofOffer);
  SetGoActive(view_.card.buyBtn, ofOffer);
  view_.showinfo->SetActive(true);
}

}  // namespace ember
