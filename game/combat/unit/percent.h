#pragma once

#include <cstdint>

#include "engine/base/number.h"

namespace ember {

// In whole numbers, towards zero, and without overflow.
inline int PercentOf(int value, int64_t percent) { return ClampToInt(value * percent / 100); }
// Less by that percent, when it is above 0.
inline int LessPercent(int value, int percent) { return percent > 0 ? PercentOf(value, 100 - percent) : value; }

}  // namespace ember
