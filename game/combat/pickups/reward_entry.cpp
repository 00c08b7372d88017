/*
 * Parses reward texts and draws an entry by taking weights off a random number until it is used
 * up. All entries are parsed before the draw, so a malformed one fails even if it would not be
 * chosen.
 */
#include "game/combat/pickups/reward_entry.h"

#include <vector>

#include "engine/base/failure.h"
#include "engine/base/number.h"
#include "engine/base/random.h"
#include "engine/base/text.h"

namespace ember {

PickupEntry ParsePickupEntry(std::string_view entry) {
  const std::vector<std::string> fields = Split(entry, ':');
  if (fields.size() != 3) Fail("the reward \"{}\" is not weight:type:amount", entry);
  return {ParseInt(fields[0]), static_cast<PickupType>(ParseInt(fields[1])), ParseInt(fields[2]), fields[2]};
}

std::optional<PickupEntry> CalResultReward(std::string_view text) {
  if (text.empty() || text == "0") return {};
  std::vector<PickupEntry> entries;
  int total = 0;
  for (const std::string& entry : Split(text, '|')) {
    entries.push_back(ParsePickupEntry(entry));
    total = ClampedSum(total, entries.back().weight);
  }
  // From 0 to total inclusive: weights 1 and 3 give 0 to 4, where 0 and 1 take the first entry and
  // 2 to 4 the second.
  int draw = RandomInt(0, ClampedSum(total, 1));
  for (const PickupEntry& entry : entries) {
    draw -= entry.weight;
    if (draw <= 0) return entry;
  }
  return entries.front();
}

}  // namespace ember
