// Times are seconds since 1970. The game's days change at midnight in UTC+8, wherever the player is.
#pragma once

#include <cstdint>

#include "engine/base/date.h"

namespace ember {

inline constexpr int64_t kSecondsADay = 24 * 3600;
inline constexpr int64_t kGameZone = 8 * 3600;

// Records and the game's clock have 32 bits for a time, and hold a negative number from 2038 on.
inline int64_t StoredTime(int seconds) { return static_cast<uint32_t>(seconds); }

inline int64_t GameDay(int64_t seconds) { return (seconds + kGameZone) / kSecondsADay; }
inline Date GameDate(int64_t seconds) { return UtcDate(seconds + kGameZone); }
// The same of a stored time.
inline int64_t GameDay(int stored) { return GameDay(StoredTime(stored)); }
inline Date GameDate(int stored) { return GameDate(StoredTime(stored)); }

}  // namespace ember
