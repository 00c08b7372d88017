/*
 * Moves pieces between the bag and a hero's equipList, in which they are told apart by item id.
 * WearPiece and TakeOffPiece make their checks before the first change, so that a refusal leaves
 * bag and hero as they were. A move then updates the bag, the hero's list and last the sent hero,
 * without waiting in between.
 */
#include "game/screens/army/hero/wearing.h"

#include "engine/base/log.h"
#include "game/data/list_tools.h"
#include "game/data/tables/all_config_controller.h"
#include "game/data/text_forms.h"
#include "game/player/player_data_controller.h"

namespace ember {
namespace {

Records<PlayerItemData> WithoutKind(const Records<PlayerItemData>& pieces, int itemId) {
  return RecordsWhere(pieces, [=](const PlayerItemData& piece) { return piece.itemid != itemId; });
}

}  // namespace

int TypeOfPiece(const PlayerItemData& piece) {
  const Rec<Item> item = Tables().GetItemDataDictByID(piece.itemid);
  if (!item) LogOnce(fmt::format("a hero wears item {}, which has no row", piece.itemid));
  return item ? item->Type : 0;
}

Rec<PlayerItemData> getBuweiEquip(const PlayerHeroData& hero, int type) {
  // Should the list hold two of one type, the later one counts.
  return LastOf(RecordsWhere(hero.equipList, [=](const PlayerItemData& piece) { return TypeOfPiece(piece) == type; }));
}

bool IsBetterFor(const PlayerHeroData& hero, const PlayerItemData& piece) {
  const Rec<PlayerItemData> worn = getBuweiEquip(hero, TypeOfPiece(piece));
  // Equal strength is not better: 120 against 120 gives false.
  return !worn || StrengthOf(worn->addInfo) < StrengthOf(piece.addInfo);
}

bool WearPiece(const Rec<PlayerHeroData>& hero, Rec<PlayerItemData> piece) {
  const Rec<PlayerItemData> worn = getBuweiEquip(*hero, TypeOfPiece(*piece));
  // The piece to be replaced is left out first, so that a full set does not bar an exchange.
  Records<PlayerItemData> kept = worn ? WithoutKind(hero->equipList, worn->itemid) : hero->equipList;
  const auto isSeen = [](const Rec<PlayerItemData>& other) { return TypeOfPiece(*other) != 0; };
  // Pieces of type 0 take up no place in the count. A second piece with the same id is refused,
  // since WithoutKind would later remove both.
  if (std::ranges::count_if(kept, isSeen) >= kEquipTypes || WithoutKind(kept, piece->itemid) != kept) return false;
  if (worn) Player().UpDataServerPlayerItemDataList({worn});
  Player().DeleteChangPlayerItemData(false, {piece});
  kept.push_back(piece);
  hero->equipList = std::move(kept);
  Player().AddPlayerHeroDatasServer({hero});
  return true;
}

bool TakeOffPiece(const Rec<PlayerHeroData>& hero, Rec<PlayerItemData> piece) {
  // A bag that has just reached the limit already counts as full.
  if (Player().ReturePlayerItemList().size() >= kBagLimit) return false;
  Player().UpDataServerPlayerItemDataList({piece});
  hero->equipList = WithoutKind(hero->equipList, piece->itemid);
  Player().AddPlayerHeroDatasServer({hero});
  return true;
}

}  // namespace ember
