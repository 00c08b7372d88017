// The game's days change at midnight in UTC+8, wherever the player is.
#pragma once

#include <cstdint>

#include "engine/base/date.h"

namespace ember {

inline constexpr int64_t kSecondsADay = 24 * 3600;
inline constexpr int64_t kGameZone = 8 * 3600;

// Both of seconds since 1970.
inline int64_t GameDay(int64_t seconds) { return (seconds + kGameZone) / kSecondsADay; }
inline Date GameDate(int64_t seconds) { return UtcDate(seconds + kGameZone); }

}  // namespace ember
