/*
 * Raises the stars of a piece of equipment or rolls its attributes anew, for gold and gems. Show
 * redraws the whole page for the chosen piece, or an empty one without it, and a change of the
 * locks redraws the price. A press on the action button hands piece and locks to Work, which pays,
 * changes the shared record in place, stores it and shows the page again. The price depends on the
 * action, the piece's stars and the number of locks, so these must be set before it is drawn.
 */
#include "game/screens/vault/smithing_page.h"

#include <algorithm>

#include "engine/base/number.h"
#include "engine/base/text.h"
#include "game/data/global_set_type_num.h"
#include "game/data/prices.h"
#include "game/data/tables/all_config_controller.h"
#include "game/framework/panel_keys.h"
#include "game/framework/ui_show_help.h"
#include "game/framework/ui_tools.h"
#include "game/framework/widgets/copies.h"
#include "game/framework/widgets/equipment_widgets.h"
#include "game/player/player_data_controller.h"
#include "game/player/request_helpers.h"

namespace ember {
namespace {

using namespace UIToolsHelper;

std::string ValueText(const EquipRand& attribute, int level, int stars) {
  return NumberText(Tables().getEquipRandData(attribute.RandId, level, stars), "0.#") +
         UIShowHelp::GetPercentTu(attribute.Type);
}

// The text is rebuilt as "ids|value", with the ids joined by '+'. The ids stay as they are and
// only the part after the bar is worked out again. The star is counted first because that part
// depends on the new startlevel.
void RaiseStar(PlayerItemData& piece) {
  ++piece.startlevel;
  const std::string ids = JoinInts(AttributeIdsOf(piece.addInfo), '+');
  piece.addInfo = Format("{0}|{1}", ids, Tables().GetEquipQiangdu(ids, piece.level, piece.startlevel, piece.skill));
}

// Level, stars and skill go into the roll unchanged, and only addInfo is replaced.
void Reroll(PlayerItemData& piece, const std::vector<int>& locked) {
  const Rec<Item> item = Tables().GetItemDataDictByID(piece.itemid);
  piece.addInfo = Tables().getequipRandAdd(*item, piece.level, piece.startlevel, locked, piece.skill);
}

// The service finds the stored piece by its former attributes. One that had none is taken out and put in anew.
void Store(Rec<PlayerItemData> piece, const PlayerItemData& before) {
  if (!before.addInfo.empty()) return Player().UpDataServerPlayerItemDataOne(piece, before.addInfo);
  PlayerItemHelper::OnDeleteItemAsync({New(before)}, false);
  PlayerItemHelper::OnUpdateItemListAsync({New(*piece)});
}

}  // namespace

SmithingPage::SmithingPage(Smithing action, SmithingWidgets widgets) : action_(action), view_(std::move(widgets)) {
  SetListener(view_.dazaobtn_Button, [this] {
    if (!nowSelectEquip) return Tell("TiejiangpuNoEquip");
    if (action_ == Smithing::StarUp && nowSelectEquip->startlevel >= kMostItemStars) return Tell("TiejiangpuNoStarMax");
    // Work gets its own copies, so that choosing another piece or flipping a lock while the
    // payment runs does not alter the job under way.
    Work(nowSelectEquip, lockIndexList);
  });
}

void SmithingPage::Show(Rec<PlayerItemData> piece) {
  nowSelectEquip = std::move(piece);
  // Locks belong to one piece, and the forge price counts them, so they go before ShowPrice runs.
  // Work ends in this method too, hence a forge on an open page leaves no lock behind.
  lockIndexList.clear();
  view_.self->SetActive(true);
  SetOpenOneAndCloseOneObj(view_.info, static_cast<bool>(nowSelectEquip), {view_.info_shuxingxianshi});
  OnDestroyAllChild(view_.rows);
  ShowPrice();
  if (nowSelectEquip) ShowPiece();
}

void SmithingPage::ShowPiece() {
  const PlayerItemData& piece = *nowSelectEquip;
  const Rec<Item> item = Tables().GetItemDataDictByID(piece.itemid);
  view_.info_name_Text->SetText(item->Name);
  ShowFramedEquip(*view_.info_icon_Image, *view_.pinzhi_Image, *item);
  view_.lv_Text->SetText(Format("Lv.{0}", piece.level));
  SetChildActiveByNum(view_.stra_2, piece.startlevel);
  for (const int id : AttributeIdsOf(piece.addInfo)) {
    ShowRow(BindKeys<SmithingRow>(AddCopy(*view_.shuxingitem.self, view_.rows)), id);
  }
}

// Star-up shows the value now and the value with one more star, and hides the latter at
// kMostItemStars. Forge shows the value with a plus sign and the lock button instead.
void SmithingPage::ShowRow(const SmithingRow& row, int attributeId) {
  const Rec<EquipRand> attribute = Tables().getEquipRandDataByid(attributeId);
  const int level = nowSelectEquip->level, stars = nowSelectEquip->startlevel;
  const bool forges = action_ == Smithing::Forge;
  row.name_Text->SetText(UIShowHelp::GetStatsChinese(attribute->Type));
  row.num_Text->SetText((forges ? "+" : "") + ValueText(*attribute, level, stars));
  row.upnum->SetText(ValueText(*attribute, level, stars + 1));
  row.upinfo->SetActive(!forges && stars < kMostItemStars);
  SetGoActive(row.gouxuan_Button, forges);
  // The listener outlives the row it is set from, so it copies the mark and the id rather than
  // referring to the row.
  SetListener(row.gouxuan_Button, [this, mark = row.lockgo, attributeId] { FlipLock(mark, attributeId); });
}

void SmithingPage::FlipLock(Ref<Object> mark, int attributeId) {
  if (mark->IsActive()) {
    // Relies on the id being in the list whenever its mark is active, which is why list and mark
    // are changed together here.
    lockIndexList.erase(std::ranges::find(lockIndexList, attributeId));
  } else {
    // At least one attribute must stay unlocked. With three rows the first two locks pass (1 and 2
    // are below 3) and the third is refused; a piece with a single row cannot be locked at all.
    if (std::ssize(lockIndexList) + 1 >= view_.rows->ChildCount()) return Tell("TiejiangpuNoALLRand");
    lockIndexList.push_back(attributeId);
  }
  mark->SetActive(!mark->IsActive());
  ShowPrice();
}

int SmithingPage::PriceRow() const {
  return action_ == Smithing::Forge ? globalSetTypeNum::EquipdazaoPrice : globalSetTypeNum::EquipdUpstatPrice;
}

// Forge counts the locks, so it starts at 0. Star-up counts the star to be reached: a piece with 2
// stars asks for the price of 3, and a page without a piece shows that of the first.
int SmithingPage::PriceCount() const {
  if (action_ == Smithing::Forge) return static_cast<int>(lockIndexList.size());
  return nowSelectEquip ? nowSelectEquip->startlevel + 1 : 1;
}

void SmithingPage::ShowPrice() const {
  // PriceCount is one above the present stars, so it passes the limit just when the piece has them
  // all.
  const bool isFinished = action_ == Smithing::StarUp && PriceCount() > kMostItemStars;
  const Price price = SmithingPrice(Tables(), PriceRow(), PriceCount());
  view_.moneynum_Text->SetText(isFinished ? "—" : std::to_string(price.gold));
  view_.gemnum_Text->SetText(isFinished ? "—" : std::to_string(price.gems));
  const PlayerBaseData& player = *Player().PlayerBaseData;
  const bool canPay = player.money >= price.gold && player.crystal >= price.gems;
  ShowPromise(view_.dazaobtn_Button, nowSelectEquip && !isFinished && canPay);
}

Task<> SmithingPage::Work(Rec<PlayerItemData> piece, std::vector<int> locked) {
  if (!co_await PlayerBaseHelper::OnGetAwardByConfigAsync(ConfigGetAward::EquipFix, PriceRow(), PriceCount()))
    co_return;
  // Copied ahead of the change, since Store needs the former attributes and both actions overwrite
  // addInfo.
  const PlayerItemData before = *piece;
  action_ == Smithing::Forge ? Reroll(*piece, locked) : RaiseStar(*piece);
  Store(piece, before);
  // The page may have been closed or given another piece during the payment. So it is redrawn only
  // when open, and with the piece chosen now, not the one just worked on.
  if (view_.self->IsActive()) Show(nowSelectEquip);
  Tell(action_ == Smithing::Forge ? "Dazaosuccess" : "StarUpsuccess");
}

}  // namespace ember
