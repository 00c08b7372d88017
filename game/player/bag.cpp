// Pieces of equipment have no id, and equal ones are common. The record service finds a piece by its values, so the
// bag chooses among equal pieces as the service does, and sends copies: a later change must not reach a queued request.
#include <tuple>

#include "engine/base/log.h"
#include "game/data/list_tools.h"
#include "game/data/tables/all_config_controller.h"
#include "game/data/text_forms.h"
#include "game/player/player_data_controller.h"
#include "game/player/request_helpers.h"

namespace ember {
namespace {

using Pieces = Records<PlayerItemData>;

Pieces CopiesOf(const Pieces& pieces) {
  Pieces copies;
  for (const Rec<PlayerItemData>& piece : pieces) copies.push_back(New(*piece));
  return copies;
}

// The equal piece that is nearest: by the same skill, then by this lock. None when there is no equal one.
Rec<PlayerItemData> TwinOf(const Pieces& bag, const PlayerItemData& piece, bool locked) {
  const auto twins = RecordsWhere(bag, [&](const PlayerItemData& other) { return IsEqualPiece(other, piece); });
  return FirstOf(SortedBy(twins, [&](const PlayerItemData& twin) {
    if (twin.skill != piece.skill) return 2;
    return (twin.lock != 0) == locked ? 0 : 1;
  }));
}

// The player who has locked one of two equal pieces wants to keep one, whichever he sells.
void PassLockToTwin(const Pieces& bag, PlayerItemData& piece) {
  if (piece.lock == 0) return;
  const Rec<PlayerItemData> twin = TwinOf(bag, piece, false);
  if (twin && twin->skill == piece.skill && twin->lock == 0) std::swap(twin->lock, piece.lock);
}

void RemoveOne(Pieces& bag, Rec<PlayerItemData> piece) {
  auto place = std::ranges::find(bag, piece);
  if (place == bag.end()) place = std::ranges::find(bag, TwinOf(bag, *piece, piece->lock != 0));
  if (place != bag.end()) bag.erase(place);
}

bool IsInTables(const PlayerItemData& piece) {
  if (Tables().GetItemDataDictByID(piece.itemid)) return true;
  LogWarning("the bag holds a piece of item {}, which has no row", piece.itemid);
  return false;
}

}  // namespace

void PlayerDataController::GetServerPlayerItemData(Pieces items) { bag_ = RecordsWhere(std::move(items), IsInTables); }

Pieces PlayerDataController::ReturePlayerItemList() const {
  return SortedBy(bag_, [](const PlayerItemData& piece) {
    const Rec<Item> item = Tables().GetItemDataDictByID(piece.itemid);
    return std::tuple(item ? -item->Type : 0, -piece.level, item ? -item->Quality : 0);
  });
}

bool PlayerDataController::isMaxPlayItemData() const { return bag_.size() > kBagLimit; }

void PlayerDataController::UpDataServerPlayerItemDataOne(Rec<PlayerItemData> item, std::string oldAddInfo) {
  if (oldAddInfo.empty() && std::ranges::find(bag_, item) == bag_.end()) {
    if (const Rec<PlayerItemData> twin = TwinOf(bag_, *item, item->lock == 0)) {
      *twin = *item;
    } else {
      bag_.push_back(item);
    }
  }
  PlayerItemHelper::OnUpdateItemAsync(New(*item), std::move(oldAddInfo));
}

void PlayerDataController::UpDataServerPlayerItemDataList(const Pieces& items) {
  for (const Rec<PlayerItemData>& copy : CopiesOf(items)) bag_.push_back(copy);
  PlayerItemHelper::OnUpdateItemListAsync(CopiesOf(items));
}

void PlayerDataController::DeleteChangPlayerItemData(bool sell, const Pieces& items, bool neverInBag) {
  if (!neverInBag) {
    for (const Rec<PlayerItemData>& item : items) {
      if (sell) PassLockToTwin(bag_, *item);
      RemoveOne(bag_, item);
    }
  }
  PlayerItemHelper::OnDeleteItemAsync(CopiesOf(items), sell, neverInBag);
}

}  // namespace ember
