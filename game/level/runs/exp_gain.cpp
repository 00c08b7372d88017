/*
 * Computes the level, the leftover experience and the fill of the bar before and after a gain.
 */
#include "game/level/runs/exp_gain.h"

#include <algorithm>

#include "engine/base/number.h"
#include "game/data/experience.h"

namespace ember {

int ExpOfLevel(const std::vector<Rec<EXP>>& table, int level) {
  // Row 0 is level 1. In a table of 10 rows level 0 reads row 0 and level 15 reads row 9.
  return table.at(std::clamp<int>(level, 1, table.size()) - 1)->Exp;
}

ExpGain ExpGain::Of(const std::vector<Rec<EXP>>& table, int level, int experience, int gain, int cap) {
  const auto fill = [&](int ofLevel, int held) {
    const int needed = ExpOfLevel(table, ofLevel);
    // Experience can exceed the need at the cap, so 150 of 100 is held at a full bar. A need of 0
    // gives an empty one instead of a division by zero.
    return needed > 0 ? std::clamp(static_cast<float>(held) / needed, 0.f, 1.f) : 0;
  };
  int newLv = level;
  int rest = ClampedSum(experience, gain);
  RaiseLevel(newLv, rest, table, std::min<int>(cap, table.size()));
  return {gain, level, newLv, fill(level, experience), fill(newLv, rest), rest};
}

}  // namespace ember
