/*
 * Works out the arena's numbers from fixed tables and decides whether a fight can start. Captives
 * and points are looked up in bands, prizes by tier and row, and the troop of the week by the day.
 * Before a fight the opponent's army is fetched into the player model; then both boards and the
 * tickets are checked, and only then is a ticket spent.
 */
#include "game/screens/modes/arena/arena_rules.h"

#include <algorithm>
#include <climits>

#include "game/core/events.h"
#include "game/data/list_tools.h"
#include "game/data/tables/all_config_controller.h"
#include "game/level/cards/arena_text.h"
#include "game/player/request_helpers.h"

namespace ember {
namespace {

constexpr int kArenaMissions = 37;  // their sub-type
constexpr int kArenaArmy = 2;       // the kind of army that is asked for

// The bound is part of its band. Bands must stand in rising order and end with INT64_MAX, so that
// ValueIn finds one for every number.
struct Band {
  int64_t upTo;
  int value;
};
// Level 49 still gives 2 captives, level 50 gives 3, and from level 90 on it is 5.
constexpr Band kCaptivesByCampaignLevel[] = {{49, 2}, {69, 3}, {89, 4}, {INT64_MAX, 5}};
// The weaker the winner was, the more he gets: a lead of -3000 gives 25 points, equal power 23,
// and a lead of 4001 gives 15.
constexpr Band kPointsByLeadInPower[] = {{-3000, 25}, {-2000, 24}, {1000, 23},     {2000, 18},
                                         {3000, 17},  {4000, 16},  {INT64_MAX, 15}};

struct Tier {
  const char* name;
  int gems, gold;
};
constexpr Tier kTierRows[kTiers] = {{"新手场", 1000, 5000}, {"中级场", 3000, 10000}, {"高级场", 5000, 20000}};

// The divisor applies to the tier's gems and gold; the troops are multiplied by the tier's number.
struct PrizeShare {
  int divisor, troopsPerTier;
};
constexpr PrizeShare kPrizeShares[kPrizeRows] = {{1, 3}, {2, 1}, {5, 0}, {10, 0}};
constexpr int kTroopsOfTheWeeks[] = {1009, 2009, 3009, 4009, 5009, 6009};

int ValueIn(const auto& bands, int64_t number) {
  // Finds the first band whose bound is not below the number.
  return std::ranges::lower_bound(bands, number, {}, &Band::upTo)->value;
}

// A rank outside 1 to 3 counts as the first tier.
const Tier& TierOf(int rankLevel) { return kTierRows[rankLevel >= 1 && rankLevel <= kTiers ? rankLevel - 1 : 0]; }

}  // namespace

const PlayerPVPBaseData& OwnArenaCard() { return *Player()._PlayerPvpData->playerPVPInfo; }

PlayerPVPBaseData OccupierOf(const PlayerPVPData& city) {
  // The city may have no holder, or a holder without a card; both give an empty card.
  return city.suzerain && city.suzerain->playerPVPInfo ? *city.suzerain->playerPVPInfo : PlayerPVPBaseData();
}

std::string getLevelName(int rankLevel) { return TierOf(rankLevel).name; }

int getfulumaxnum() { return ValueIn(kCaptivesByCampaignLevel, Player().PlayerBaseData->pveMaxLevel); }

// Widened before the subtraction, because the difference of two ints may not fit an int.
int addRank(int winPower, int losePower) { return ValueIn(kPointsByLeadInPower, int64_t{winPower} - losePower); }

// Tier 3, row 1 gives 5000 / 2 = 2500 gems, 20000 / 2 = 10000 gold and 1 * 3 = 3 troops. The row
// is not checked and must be from 0 to 3.
WeeklyPrize PrizeOf(int tier, int row) {
  const auto [divisor, troopsPerTier] = kPrizeShares[row];
  return {TierOf(tier).gems / divisor, TierOf(tier).gold / divisor, troopsPerTier * tier};
}

// Days count from 1: days 1 to 7 give 1009, day 8 gives 2009, and day 43 starts again with 1009.
int TroopOfTheWeek(int dayOfYear) { return kTroopsOfTheWeeks[(dayOfYear - 1) / 7 % std::size(kTroopsOfTheWeeks)]; }

Rec<FightInfo> KnownArmy(int64_t userId) { return ValueOrEmpty(Player().GetLocalPlayerFightDataDict(), userId); }

Task<bool> FetchArmy(int64_t userId) {
  if (!KnownArmy(userId)) co_await PlayerPvpHelper::OnGetPlayerFightInfoAsync(userId, kArenaArmy);
  // Success means that the army is now in the player model, whatever the request itself reported.
  co_return static_cast<bool>(KnownArmy(userId));
}

Rec<PlayerOneEventData> ArenaTickets() { return Player().GetFindOneEventData(OneEventEnums::PlayerPVPData); }

// The first thing missing is the one reported: the player's own board, then the opponent's, then a
// ticket.
std::string WhatIsMissing(const FightInfo& opponent) {
  const auto own = ValueOrEmpty(Player().GetFormationDatasDict(), int{kArenaSnapshot});
  if (!own || TryParsePvpFormation(own->formation).empty()) return "请先完成编队演练";
  if (opponent.heroList.empty() || TryParsePvpFormation(opponent.Formation3).empty()) return "对方尚未布阵";
  return ArenaTickets()->Extend < 1 ? Tables().GetLanguageByKey("PVPresouceNone") : "";
}

bool PayForFight(const FightInfo& opponent) {
  if (const std::string missing = WhatIsMissing(opponent); !missing.empty()) {
    ShowTips(missing);
    return false;
  }
  // The count is lowered before the record is sent, so the update carries the new number.
  --ArenaTickets()->Extend;
  Player().SingerUpDatePlayerOneEventServerDict({ArenaTickets()});
  Player().MissionListStr(kDailyMissions, kArenaMissions, 1, false);
  return true;
}

}  // namespace ember
