/*
 * Sorts won equipment by quality into pieces that are sold immediately and pieces that are kept,
 * guided by a list of qualities stored as preference text. Opening boxes makes the pieces, notes
 * for display which of them count as sold, and passes them to the hand-over, which applies the
 * same test again. The preference is read anew for every piece, so both tests agree only while it
 * stays unchanged in between.
 */
#include "game/player/auto_sale.h"

#include <algorithm>

#include "engine/base/number.h"
#include "engine/base/random.h"
#include "engine/base/text.h"
#include "engine/store/preferences.h"
#include "game/core/preference_keys.h"
#include "game/data/tables/all_config_controller.h"
#include "game/data/text_forms.h"
#include "game/player/player_data_controller.h"

namespace ember {
namespace {

// In place of going into the bag.
bool IsSoldAtOnce(const PlayerItemData& piece) {
  // A piece whose item has no row is never sold here and counts as kept.
  const Rec<Item> item = Tables().GetItemDataDictByID(piece.itemid);
  return item && std::ranges::count(AutoSaleQualities(), item->Quality) > 0;
}

}  // namespace

std::vector<int> AutoSaleQualities() {
  std::vector<int> qualities;
  for (const std::string& part : Split(Preferences::GetText(PreferenceKey::kAutoSale), '|')) {
    const std::optional<int> quality = TryParseInt(part);
    if (quality && std::ranges::count(qualities, *quality) == 0) qualities.push_back(*quality);
  }
  return qualities;
}

void SetAutoSaleQualities(const std::vector<int>& qualities) {
  Preferences::SetText(PreferenceKey::kAutoSale, JoinInts(qualities, '|'));
}

std::vector<RewardEntry> OpenBoxes(const std::vector<RewardEntry>& boxes, int level) {
  Records<PlayerItemData> pieces;
  std::vector<RewardEntry> shown;
  for (const RewardEntry& box : boxes) {
    const Rec<PlayerItemData> piece = Tables().CreateOneEquipByBox(box.id, RandomInt(1, kEquipTypes + 1), level);
    // A box that yields no piece is skipped, so the result can be shorter than the list of boxes.
    if (!piece) continue;
    pieces.push_back(piece);
    shown.push_back({RewardType::Equipment, piece->itemid, IsSoldAtOnce(*piece) ? 0 : 1});
  }
  HandOverEquipment(pieces);
  return shown;
}

void HandOverEquipment(const Records<PlayerItemData>& pieces) {
  Records<PlayerItemData> sold, kept;
  for (const Rec<PlayerItemData>& piece : pieces) (IsSoldAtOnce(*piece) ? sold : kept).push_back(piece);
  // The last argument says that the pieces were never in the bag, so the bag is not searched for
  // them and no lock passes to an equal piece.
  if (!sold.empty()) Player().DeleteChangPlayerItemData(true, sold, true);
  if (!kept.empty()) Player().UpDataServerPlayerItemDataList(kept);
}

}  // namespace ember
