// The attempts that are left in the daily events: one record, whose text holds a counter for each event and whose
// number is the time of the last renewal. A win spends one (huodongkouchishu), and in 机械狂潮 any other end too.
#pragma once

namespace ember {

inline constexpr int kAttemptsOfAnEvent = 2;
inline constexpr const char* kNoAttemptLeft = "今天挑战次数已用尽";

// Makes the record, or fills it up on another day of the month. The next spent attempt stores that.
void RenewDailyAttempts();
// Renews them first.
int DailyAttemptsLeft(int entry);
// By the day of the month.
int TroopOfTheDay();

}  // namespace ember
