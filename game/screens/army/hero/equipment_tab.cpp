/*
 * Draws the worn slots and the bag for one hero, and routes a press on a piece either to a pair of
 * cards or to the pending sale. Bind attaches the lasting listeners; ShowEquip then takes a hero,
 * leaves sale mode and fills both lists. Cells and cards get new listeners as they are drawn,
 * since these hold the piece shown. Wearing and taking off end in the hero's redraw, which comes
 * back through ShowEquip, while a sale redraws the bag directly.
 */
#include "game/screens/army/hero/equipment_tab.h"

#include "game/data/list_tools.h"
#include "game/data/tables/all_config_controller.h"
#include "game/framework/panel_keys.h"
#include "game/framework/sound_system.h"
#include "game/framework/widgets/copies.h"
#include "game/framework/widgets/equipment_widgets.h"
#include "game/player/guide_marks.h"
#include "game/player/player_data_controller.h"

namespace ember {
namespace {

using namespace UIToolsHelper;

struct CardButton {
  Ref<Button> zhuangbeiBtn;

  EMBER_FIELDS(zhuangbeiBtn)
};

bool IsLocked(const PlayerItemData& piece) { return piece.lock == 1; }

}  // namespace

void EquipmentTab::Bind() {
  for (const Ref<Toggle>& filter : filters) {
    SetListener(filter, [this](bool on) {
      // The toggle that goes off is ignored, so a change of filter draws the bag once.
      if (on) showbeibao();
    });
  }
  SetListener(FenJie_Button, [this] { SetSelling(true); });
  SetListener(FenJieCancel_Button, [this] { SetSelling(false); });
  // The tick doubles as the state: while it is visible, the next press clears the choice.
  SetListener(AllChoose_Button, [this] { ChooseAll(!AllChoose_chooseAllGou->IsActive()); });
  SetListener(SellChoose_Button, [this] { Sell(); });
}

// Open cards and an unfinished sale are dropped first, as they may belong to the hero or bag shown
// before.
void EquipmentTab::ShowEquip(const ShownHero& hero) {
  hero_ = hero;
  ZhuangBeiPanel->SetActive(false);
  SetSelling(false);
  showbeibao();
  showheroequip();
}

void EquipmentTab::showbeibao() {
  // The position of the lit toggle is the type itself: with filters[3] on, pieces of type 3 pass,
  // and position 0 passes them all.
  const auto type = std::ranges::find_if(filters, [](Ref<Toggle> filter) { return filter->IsOn(); }) - filters.begin();
  const Records<PlayerItemData> bag = Player().ReturePlayerItemList();
  auto pieces = RecordsWhere(bag, [&](const PlayerItemData& piece) { return type == 0 || TypeOfPiece(piece) == type; });
  // Pads the list with empty records, which are drawn as empty cells. With a limit of 100, 30
  // matches leave 70 of them.
  pieces.resize(kBagLimit);
  bagCount->SetText(fmt::format("{}/{}", bag.size(), kBagLimit));
  equilist.clear();
  ShowCopies(*bagCell, beibaolist, pieces, [this](Object& copy, const Rec<PlayerItemData>& piece) {
    const EquipCell cell = ShowEquipCell(copy, piece);
    // Empty cells stay out of equilist, so choosing all covers the pieces that the filter lets
    // through.
    if (!piece) return;
    cell.upAni->SetActive(IsBetterFor(*hero_.record, *piece));
    equilist.push_back({piece, cell.have_sel});
    // The listener keeps its own copy of the entry, because equilist may move its elements as it
    // grows and is cleared at the next drawing.
    SetListener(cell.have_Image_Button, [this, listed = equilist.back()] { Press(listed); });
  });
  ChooseAll(false);
}

void EquipmentTab::showheroequip() {
  for (int type = 1; type <= kEquipTypes; ++type) {
    const Rec<PlayerItemData> worn = getBuweiEquip(*hero_.record, type);
    // Types count from 1 and children from 0, so type 1 goes into child 0.
    const EquipCell cell = ShowEquipCell(*zhuangbeilist->Child(type - 1), worn);
    SetListener(cell.have_Image_Button, [this, worn] { ShowCards(nullptr, worn); });
  }
}

void EquipmentTab::Press(const Listed& listed) {
  const PlayerItemData& piece = *listed.piece;
  // The visible sale panel is what marks sale mode; outside it, a press compares the piece with
  // the one worn in the same slot.
  if (!FenJieDetailObj->IsActive()) return ShowCards(listed.piece, getBuweiEquip(*hero_.record, TypeOfPiece(piece)));
  if (IsLocked(piece)) return Tell("locked");
  sale_.Flip(listed.piece);
  ShowSale();
}

// The cards

void EquipmentTab::ShowCards(const Rec<PlayerItemData>& ofBag, const Rec<PlayerItemData>& worn) {
  ZhuangBeiPanel->SetActive(true);
  showEquipinfo(*use, ofBag, false);
  showEquipinfo(*down, worn, true);
}

void EquipmentTab::showEquipinfo(Object& object, const Rec<PlayerItemData>& piece, bool isheroequip) {
  object.SetActive(static_cast<bool>(piece));
  if (!piece) return;
  const EquipCard card = ShowEquipCard(object, *piece);
  // A worn piece has nothing to be compared with, so its card leaves the arrows alone.
  if (!isheroequip) SetOpenOneAndCloseOneObj(card.upObj, IsBetterFor(*hero_.record, *piece), {card.downObj});
  SetListener(card.LockBtn, [=, this] {
    SwitchLock(piece, isheroequip);
    card.ShowLock(*piece);
  });
  SetListener(BindKeys<CardButton>(object).zhuangbeiBtn, [=, this] { isheroequip ? TakeOff(piece) : Wear(piece); });
}

// A worn piece is stored as part of its hero's record, a piece of the bag by itself. That decides
// both what is sent and which list is redrawn.
void EquipmentTab::SwitchLock(const Rec<PlayerItemData>& piece, bool isheroequip) {
  piece->lock = IsLocked(*piece) ? 0 : 1;
  if (isheroequip) {
    Player().AddPlayerHeroDatasServer({hero_.record});
    return showheroequip();
  }
  Player().UpDataServerPlayerItemDataOne(piece, "");
  showbeibao();
}

void EquipmentTab::Wear(Rec<PlayerItemData> piece) const {
  // A refusal ends here, before the mark, the sound and the redraw.
  if (!WearPiece(hero_.record, piece)) return;
  NoteFirstTime(kPieceWornMark);
  Audio().Play("CardPlace", SoundLayer::UI);
  hero_.redraw();
}

void EquipmentTab::TakeOff(Rec<PlayerItemData> piece) const {
  if (!TakeOffPiece(hero_.record, piece)) return Tell("PackageFullError");
  hero_.redraw();
}

// Selling

void EquipmentTab::SetSelling(bool selling) {
  SetOpenOneAndCloseOneObj(FenJieDetailObj, selling, {FenJie_Button->Owner().Parent()});
  ChooseAll(false);
}

void EquipmentTab::ChooseAll(bool chosen) {
  AllChoose_chooseAllGou->SetActive(chosen);
  // Starting from an empty sale matters: flipping a piece that was already chosen would take it
  // out again.
  sale_ = {};
  for (const auto& [piece, mark] : equilist) {
    if (chosen) sale_.Flip(piece);
  }
  ShowSale();
}

void EquipmentTab::ShowSale() const {
  for (const auto& [piece, mark] : equilist) mark->SetActive(sale_.Holds(piece));
  selnum_Text->SetText(std::to_string(sale_.Estimate()));
  ShowPromise(SellChoose_Button, !sale_.IsEmpty());
}

void EquipmentTab::Sell() {
  // With nothing chosen, the press just leaves sale mode.
  if (!sale_.IsEmpty()) {
    sale_.Sell();
    Audio().Play("coins", SoundLayer::UI);
  }
  SetSelling(false);
  showbeibao();
}

}  // namespace ember
