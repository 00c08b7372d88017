/*
 * Draws the bag as a fixed grid of kBagLimit cells with two modes: looking at one piece, or
 * ticking pieces for sale. Fill reads the player's items and starts in the looking mode; a change
 * of mode, tick or lock ends in showbeibao, which redraws the grid from equilist and sale_.
 * Selling goes back to Fill, so that the list is read anew.
 */
#include "game/hud/events/run_bag.h"

#include "game/data/tables/all_config_controller.h"
#include "game/framework/ui_tools.h"
#include "game/framework/widgets/copies.h"
#include "game/framework/widgets/equipment_widgets.h"
#include "game/player/player_data_controller.h"

namespace ember {

using namespace UIToolsHelper;

void RunBag::Fill() {
  equilist = Player().ReturePlayerItemList();
  beibaonum_Text->SetText(fmt::format("{}/{}", equilist.size(), kBagLimit));
  // The counter above shows the full number; pieces beyond the limit get no cell.
  if (equilist.size() > kBagLimit) equilist.resize(kBagLimit);
  fenjiepart->SetActive(false);
  SetChoosing(false);
  equip_Scroll->SetRelativeY(1);

  SetListener(FenJie_Button, [this] { SetChoosing(true); });
  SetListener(FenJieCancel_Button, [this] { SetChoosing(false); });
  SetListener(AllChoose_Button, [this] { ChooseAll(!AllChoose_chooseAllGou->IsActive()); });
  SetListener(SellChoose_Button, [this] { Sell(); });
  SetListener(fenjieset_Button, [this] { fenjiepart->SetActive(true); });
}

void RunBag::showbeibao() {
  KeepCopies(*equipItem, equip_Content, kBagLimit);
  for (size_t slot = 0; slot < kBagLimit; ++slot) {
    const Piece piece = slot < equilist.size() ? equilist[slot] : nullptr;
    const EquipCell cell = ShowEquipCell(*equip_Content->Child(slot), piece);
    cell.have_sel->SetActive(sale_.Holds(piece));
    SetListener(cell.have_Image_Button, [this, piece] { Press(piece); });
  }
  selnum_Text->SetText(std::to_string(sale_.Estimate()));
  ShowPromise(SellChoose_Button, !sale_.IsEmpty());
}

void RunBag::Press(const Piece& piece) {
  if (!FenJieDetailObj->IsActive()) return showEquipinfo(piece);
  if (piece->lock == 1) return;
  sale_.Flip(piece);
  showbeibao();
}

void RunBag::showEquipinfo(const Piece& piece) {
  SetOpenOneAndCloseOneObj(showinfo, true, {noPiece});
  const EquipCard card = ShowEquipCard(*showinfo, *piece);
  SetListener(card.LockBtn, [=, this] {
    piece->lock = piece->lock == 1 ? 0 : 1;
    card.ShowLock(*piece);
    Player().UpDataServerPlayerItemDataOne(piece, "");
    showbeibao();
  });
}

// Entering and leaving both go through ChooseAll(false), so no tick survives a change of mode, and
// that call also redraws the grid.
void RunBag::SetChoosing(bool isChoosing) {
  SetOpenOneAndCloseOneObj(FenJieDetailObj, isChoosing, {noPiece});
  showinfo->SetActive(false);
  FenJie_Button->interactable = !isChoosing;
  ChooseAll(false);
}

void RunBag::ChooseAll(bool all) {
  AllChoose_chooseAllGou->SetActive(all);
  // Starts from an empty sale, so that TickAll does not add to earlier ticks.
  sale_ = {};
  if (all) sale_.TickAll(equilist);
  showbeibao();
}

void RunBag::Sell() {
  if (!sale_.IsEmpty()) sale_.Sell();
  Fill();
}

}  // namespace ember
