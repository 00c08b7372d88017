#include "game/hud/events/run_bag.h"

#include <algorithm>

#include "game/data/record_lists.h"
#include "game/data/tables/all_config_controller.h"
#include "game/framework/ui_tools.h"
#include "game/framework/widgets/copies.h"
#include "game/framework/widgets/equipment_widgets.h"
#include "game/player/player_data_controller.h"

namespace ember {
namespace {

using namespace UIToolsHelper;

constexpr size_t kSlots = 50;
constexpr int kGoldOfAQuality = 50;  // an estimate: the record service decides what is paid

}  // namespace

void RunBag::Fill() {
  equilist = Player().ReturePlayerItemList();
  beibaonum_Text->SetText(fmt::format("{}/{}", equilist.size(), kSlots));
  if (equilist.size() > kSlots) equilist.resize(kSlots);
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
  KeepCopies(*equipItem, equip_Content, kSlots);
  for (size_t slot = 0; slot < kSlots; ++slot) {
    const Piece piece = slot < equilist.size() ? equilist[slot] : nullptr;
    const EquipCell cell = ShowEquipCell(*equip_Content->Child(slot), piece);
    cell.have_sel->SetActive(std::ranges::count(fenjieList, piece) > 0);
    SetListener(cell.have_Image_Button, [this, piece] { Press(piece); });
  }
  int price = 0;
  for (const Piece& piece : fenjieList) price += kGoldOfAQuality * Tables().GetItemDataDictByID(piece->itemid)->Quality;
  selnum_Text->SetText(std::to_string(price));
}

void RunBag::Press(const Piece& piece) {
  if (!FenJieDetailObj->IsActive()) return showEquipinfo(piece);
  if (piece->lock == 1) return;
  if (std::erase(fenjieList, piece) == 0) fenjieList.push_back(piece);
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

void RunBag::SetChoosing(bool isChoosing) {
  SetOpenOneAndCloseOneObj(FenJieDetailObj, isChoosing, {noPiece});
  showinfo->SetActive(false);
  FenJie_Button->interactable = !isChoosing;
  ChooseAll(false);
}

void RunBag::ChooseAll(bool all) {
  AllChoose_chooseAllGou->SetActive(all);
  fenjieList = RecordsWhere(equilist, [all](const PlayerItemData& piece) { return all && piece.lock == 0; });
  showbeibao();
}

void RunBag::Sell() {
  if (!fenjieList.empty()) Player().DeleteChangPlayerItemData(true, fenjieList);
  Fill();
}

}  // namespace ember
