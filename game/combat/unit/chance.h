// The draws of the rules. Each draws only when there is a chance at all, so a unit without an ability uses up none.
#pragma once

#include "engine/base/random.h"

namespace ember {

// A whole number from 0 to 99.
inline int PercentRoll() { return RandomInt(0, 100); }
inline bool Chance(int percent) { return percent > 0 && PercentRoll() < percent; }
// For chances with a fraction. 100 always hits.
inline bool FineChance(float percent) { return percent > 0 && (RandomFloat(0, 100) < percent || percent >= 100); }

}  // namespace ember
