/*
 * Keeps one flag for each tier in the text of a player record, which both functions reach through
 * a helper that makes it when it is missing. The text is split anew at each call, so nothing is
 * cached here. Marking a tier writes the whole text back before the record is sent.
 */
#include "game/screens/lobby/hub/track_claims.h"

#include <algorithm>

#include "engine/base/text.h"
#include "game/data/tables/all_config_controller.h"
#include "game/data/text_forms.h"
#include "game/player/player_data_controller.h"

namespace ember {
namespace {

// Made on first use, with one flag more than there are tiers.
Rec<PlayerOneEventData> TrackRecord() {
  if (!Player().GetFindOneEventData(OneEventEnums::RMBGETData)) {
    // The flags start as zeros: three tiers give "0|0|0|0".
    const std::vector<int> flags(Tables().GetRMBAwardDayList().size() + 1);
    Player().CreateOneEvent(OneEventEnums::RMBGETData, 0, JoinInts(flags, '|'));
  }
  return Player().GetFindOneEventData(OneEventEnums::RMBGETData);
}

}  // namespace

bool IsTierClaimed(size_t tier) {
  const std::vector<std::string> flags = Split(TrackRecord()->EventStr, '|');
  return tier < flags.size() && flags[tier] == "1";
}

void NoteTierAsClaimed(size_t tier) {
  std::vector<std::string> flags = Split(TrackRecord()->EventStr, '|');
  // A short record is filled up first, so that the index is valid: tier 3 in "1|0" gives
  // "1|0|0|1".
  flags.resize(std::max(flags.size(), tier + 1), "0");
  flags[tier] = "1";
  TrackRecord()->EventStr = Join(flags, "|");
  Player().SingerUpDatePlayerOneEventServerDict({TrackRecord()});
}

}  // namespace ember
