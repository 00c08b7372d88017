// The stored equipment. Pieces have no id, and a bag may hold equal ones that differ only in skill and lock. Each piece
// of a request stands for exactly one stored piece: the equal one that fits it best.
#include "engine/base/log.h"
#include "engine/base/number.h"
#include "game/data/equipment_prices.h"
#include "game/data/text_forms.h"
#include "game/records/player_messages.h"
#include "game/records/service/dispatcher.h"
#include "game/records/service/record_store.h"
#include "game/records/service/service_tables.h"

namespace ember {
namespace {

using Store = DataCacheComponent;

// The first with this skill and lock, else with this skill, else at all; none when no piece is equal.
Rec<PlayerItemData> BestFit(const PlayerItemInfo& bag, const auto& isEqual, const std::string& skill, bool locked) {
  Rec<PlayerItemData> best;
  int bestFit = -1;
  for (const auto& piece : bag.ItemList) {
    if (!isEqual(*piece)) continue;
    const int fit = piece->skill != skill ? 0 : (piece->lock != 0) != locked ? 1 : 2;
    if (fit <= bestFit) continue;
    best = piece;
    bestFit = fit;
  }
  return best;
}

Rec<PlayerItemData> StoredTwin(const PlayerItemInfo& bag, const PlayerItemData& sent, bool locked) {
  return BestFit(bag, [&](const PlayerItemData& piece) { return IsEqualPiece(piece, sent); }, sent.skill, locked);
}

Rec<PlayerItemData> PieceBeforeChange(const PlayerItemInfo& bag, const PlayerItemData& sent,
                                      const std::string& oldAddInfo) {
  // Without an old text it is the lock that has changed.
  if (oldAddInfo.empty()) return StoredTwin(bag, sent, sent.lock == 0);
  const auto isEqual = [&](const PlayerItemData& piece) {
    return piece.itemid == sent.itemid && piece.level == sent.level && piece.addInfo == oldAddInfo;
  };
  return BestFit(bag, isEqual, sent.skill, sent.lock != 0);
}

void GetItemList(const C2G_GetItemList&, G2C_GetItemList& reply) {
  reply.itemList = Store::Get<PlayerItemInfo>().ItemList;
}

void UpdateItemOne(const C2G_UpdateItemOne& request, G2C_UpdateItemOne&) {
  const PlayerItemData& sent = *request.itemInfo;
  auto bag = Store::Get<PlayerItemInfo>();
  if (sent.itemid < 1) {
    LogError("C2G_UpdateItemListHandler pi.PlayerId:{}", bag.PlayerId);
    Refuse(kDataError);
  }
  if (const auto stored = PieceBeforeChange(bag, sent, request.oldAddInfo)) {
    *stored = sent;
  } else {
    bag.ItemList.push_back(request.itemInfo);
  }
  Store::Set(bag);
}

void UpdateItemList(const C2G_UpdateItemList& request, G2C_UpdateItemList&) {
  auto bag = Store::Get<PlayerItemInfo>();
  for (const auto& piece : request.itemList) bag.ItemList.push_back(New(*piece));
  Store::Set(bag);
}

void DelItemList(const C2G_DelItemList& request, G2C_DelItemList& reply) {
  Draft draft;
  if (!request.neverInBag) {
    auto& bag = draft.Change<PlayerItemInfo>();
    for (const auto& piece : request.itemList) std::erase(bag.ItemList, StoredTwin(bag, *piece, piece->lock != 0));
  }
  if (request.isAddgold) {
    int& money = draft.Change<PlayerBaseInfo>().Money;
    for (const auto& piece : request.itemList) money = ClampedSum(money, SalePrice(ServiceTables(), *piece));
    reply.playerMoney = money;
  }
  draft.Store();
}

const RegisterHandlers kHandlers(&GetItemList, &UpdateItemOne, &UpdateItemList, &DelItemList);

}  // namespace
}  // namespace ember
