// One award request while its rule runs. A rule looks up, checks and changes the draft; it is stored when the rule has
// ended without a refusal or a failure. The rules are in award_claims.cpp, award_passes.cpp and award_prices.cpp.
#pragma once

#include <span>
#include <string_view>

#include "game/records/player_messages.h"
#include "game/records/service/refusal.h"
#include "game/records/service/reward_grant.h"

namespace ember {

struct Award {
  PlayerBaseInfo& Base() { return draft.Change<PlayerBaseInfo>(); }
  // None when the player has no such record.
  Rec<PlayerOneEventDataServer> OneEventToChange(int oneEventId);
  void Grant(const std::vector<RewardEntry>& rewards) { Getaward(draft, granted, rewards); }
  void Grant(std::string_view rewardList) { Grant(ParseRewardList(rewardList)); }

  // What they mean goes by the kind (award_kinds.h).
  const int awardId;
  const int oherID;
  G2C_GetAwardByConfig& reply;
  Draft draft;
  Granted granted;
};

struct AwardRule {
  ConfigGetAward kind;
  void (*apply)(Award&);
};

std::span<const AwardRule> ClaimRules();
std::span<const AwardRule> PassRules();
std::span<const AwardRule> PriceRules();

}  // namespace ember
