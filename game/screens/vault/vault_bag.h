// The bag of the vault. A press on a piece shows its detail, or ticks it during a batch sale, or chooses it when the
// bag was opened for that. The detail also shows the offers of the trading area.
#pragma once

#include <functional>
#include <optional>

#include "engine/ui/button.h"
#include "engine/ui/label.h"
#include "game/player/batch_sale.h"

namespace ember {

struct VaultDetail {
  Ref<Object> self, gold;
  Ref<Button> buyBtn;
  Ref<Label> priceText;

  void Fields(auto& v) {
    v(".", self);
    EMBER_VISIT(v, gold, buyBtn, priceText);
  }
};

struct BagWidgets {
  Ref<Object> self, equip_Content, slot, otheropen, showinfo, btnImg, AllChoose_chooseAllGou, fenjiesetpart;
  Ref<Label> beibaonum_Text, priceText;
  Ref<Button> FenJie_Button, AllChoose_Button, quxiaoBtn, querenBtn, fenjieset_Button;
  VaultDetail card;

  void Fields(auto& v) {
    v(".", self);
    EMBER_VISIT(v, equip_Content, slot, otheropen, showinfo, btnImg, AllChoose_chooseAllGou, fenjiesetpart,
                beibaonum_Text, priceText, FenJie_Button, AllChoose_Button, quxiaoBtn, querenBtn, fenjieset_Button,
                card);
  }
};

class VaultBag {
 public:
  using Chooser = std::function<void(Rec<PlayerItemData> piece)>;

  explicit VaultBag(BagWidgets widgets);

  // With the player's pieces as they are now, no detail and no sale. With a chooser, a press hands it the piece.
  void openBeibao(Chooser chooser = {});
  // Not during a sale. `buy` answers whether the offer was bought.
  void ShowOffer(const PlayerItemData& piece, int price, std::function<bool()> buy) const;
  void CloseOffer() const;

 private:
  void BindSale();
  void showbeibao();
  void ShowSlot(Object& slot, Rec<PlayerItemData> piece);
  void ShowSaleBar() const;
  void OnSlotClick(Rec<PlayerItemData> piece);
  void ShowOwnPiece(Rec<PlayerItemData> piece);
  void ShowDetail(bool ofOffer) const;

  BagWidgets view_;
  Chooser chooser_;
  Records<PlayerItemData> equilist;  // as the slots show them
  std::optional<BatchSale> sale_;
  bool tickedAll_ = false;
};

}  // namespace ember
