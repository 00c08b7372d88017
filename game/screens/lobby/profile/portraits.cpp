/*
 * Answers which portraits the player has and sells him more. Ownership is read from the record's
 * text on every question, so a purchase counts as soon as its id is appended there.
 */
#include "game/screens/lobby/profile/portraits.h"

#include <fmt/core.h>

#include <algorithm>

#include "engine/base/log.h"
#include "engine/base/text.h"
#include "game/core/event_bodies.h"
#include "game/data/tables/all_config_controller.h"
#include "game/player/player_data_controller.h"
#include "game/player/request_helpers.h"

namespace ember {
namespace {

constexpr int kFirstPortrait = 1;
constexpr int kGuardPrize = -1, kTowerPrize = -2;  // in place of a price

// Made on first use with ids 1, 2 and 3, so callers dereference the result without a check.
Rec<PlayerOneEventData> OwnedPortraits() {
  if (!Player().GetFindOneEventData(OneEventEnums::PortraitList))
    Player().CreateOneEvent(OneEventEnums::PortraitList, 0, "1|2|3");
  return Player().GetFindOneEventData(OneEventEnums::PortraitList);
}

// The service only takes the price.
Task<> Buy(int id, std::function<void()> bought) {
  // A refused payment ends here: the list stays as it was and the callback is not run.
  if (!co_await PlayerBaseHelper::OnGetAwardByConfigAsync(ConfigGetAward::BuyKing, id, 0)) co_return;
  // Buying 7 turns "1|2|3" into "1|2|3|7"; the whole record is then sent.
  OwnedPortraits()->EventStr += "|" + std::to_string(id);
  Player().SingerUpDatePlayerOneEventServerDict({OwnedPortraits()});
  bought();
}

}  // namespace

Rec<Portrait> PortraitInUse() {
  const int id = Player().PlayerBaseData->portrait;
  if (const Rec<Portrait> portrait = Tables().GetPortrait(id)) return portrait;
  LogOnce(fmt::format("table Portrait has no row {}", id));
  return Tables().GetPortrait(kFirstPortrait);
}

// Whole parts are compared, so 1 is not found in "11|12".
bool OwnsPortrait(int id) { return std::ranges::count(Split(OwnedPortraits()->EventStr, '|'), std::to_string(id)) > 0; }

std::string HowToGet(const Portrait& portrait, std::string_view asPrize) {
  switch (portrait.Price) {
    case kGuardPrize: return fmt::format("无尽守护{}", asPrize);
    case kTowerPrize: return fmt::format("幻境探险{}", asPrize);
    default: return fmt::format("{}钻石解锁", portrait.Price);
  }
}

void OfferPortrait(const Portrait& portrait, std::function<void()> bought) {
  // The id is copied because the answer comes later, when the reference may no longer hold.
  ShowNotice({.centent = fmt::format("是否花费{}钻石解锁", portrait.Price),
              .yes = [id = portrait.TouXiangId, bought] { Buy(id, bought); }});
}

}  // namespace ember
