// The player's bag over a stopped run. He looks at pieces and locks them, or chooses unlocked ones and sells them.
#pragma once

#include <vector>

#include "engine/ui/scroll_view.h"
#include "game/hud/events/panel_stage.h"
#include "game/player/batch_sale.h"

namespace ember {

struct RunBag : RunPanel {
  void Fill() override;

  void Fields(auto& v) {
    RunPanel::Fields(v);
    EMBER_VISIT(v, equip_Scroll, equip_Content, equipItem, beibaonum_Text, showinfo, noPiece, FenJie_Button,
                FenJieDetailObj, FenJieCancel_Button, AllChoose_Button, AllChoose_chooseAllGou, selnum_Text,
                SellChoose_Button, fenjieset_Button, fenjiepart);
  }

  Ref<ScrollView> equip_Scroll;
  Ref<Object> equip_Content, equipItem;
  Ref<Object> showinfo, noPiece;  // the card of one piece, and what stands in its place
  Ref<Label> beibaonum_Text, selnum_Text;
  Ref<Object> FenJieDetailObj;  // shown while pieces are chosen; in place of the card with its lock
  Ref<Button> FenJie_Button, FenJieCancel_Button, AllChoose_Button, SellChoose_Button, fenjieset_Button;
  Ref<Object> AllChoose_chooseAllGou, fenjiepart;

 private:
  using Piece = Rec<PlayerItemData>;

  void showbeibao();
  void Press(const Piece& piece);
  void showEquipinfo(const Piece& piece);
  void SetChoosing(bool isChoosing);
  void ChooseAll(bool all);
  void Sell();

  std::vector<Piece> equilist;  // those that have a slot
  BatchSale sale_;
};

}  // namespace ember
