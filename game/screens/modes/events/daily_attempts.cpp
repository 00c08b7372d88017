/*
 * Keeps the daily counters in one event record, which is renewed before each reading, and picks
 * the day's troop.
 */
#include "game/screens/modes/events/daily_attempts.h"

#include "game/data/game_day.h"
#include "game/data/text_forms.h"
#include "game/player/player_data_controller.h"

namespace ember {
namespace {

constexpr const char* kAllAttempts = "2|2|2|2|2|2";
constexpr int kTroopsOfTheDays[] = {1009, 2008, 3008, 5009, 4008, 6008, 4009};

Rec<PlayerOneEventData> Record() { return Player().GetFindOneEventData(OneEventEnums::HuodongData); }

}  // namespace

// A record made just now carries today's time, so the day test ends the call.
void RenewDailyAttempts() {
  const int now = Player().NowServerTime();
  if (!Record()) Player().CreateOneEvent(OneEventEnums::HuodongData, now, kAllAttempts);
  if (GameDate(Record()->Extend).day == GameDate(now).day) return;
  Record()->EventStr = kAllAttempts;
  Record()->Extend = now;
}

int DailyAttemptsLeft(int entry) {
  RenewDailyAttempts();
  // `entry` counts from 0; at() throws beyond the last counter.
  return ParseInts(Record()->EventStr, '|').at(entry);
}

// Day 9 gives 9 % 7 = 2, troop 3008.
int TroopOfTheDay() { return kTroopsOfTheDays[GameDate(Player().NowServerTime()).day % std::size(kTroopsOfTheDays)]; }

}  // namespace ember
