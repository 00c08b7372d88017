/*
 * Turns the text and number of the week's record into a struct and back. Reading makes the record
 * first when it is missing, so it can rely on one. Writing replaces the whole text, so a change
 * has to start from a fresh read, or it drops the claims made since.
 */
#include "game/screens/lobby/missions/first_week_claims.h"

#include "engine/base/number.h"
#include "engine/base/text.h"
#include "game/data/game_day.h"
#include "game/data/text_forms.h"
#include "game/player/player_data_controller.h"

namespace ember {

void BeginFirstWeek() {
  if (Player().GetFindOneEventData(OneEventEnums::ZhucheTime)) return;
  const Date now = Player().GetNowDateTime();
  // Takes off the hours and minutes of today, at 14:05 that is 50400 and 300 seconds, so the days
  // of the week turn at midnight and not at the hour of the first visit.
  const int64_t midnight = StoredTime(Player().NowServerTime()) - 3600 * now.hour - 60 * now.minute;
  WriteFirstWeek({.start = static_cast<int>(midnight)});
}

FirstWeekClaims ReadFirstWeek() {
  BeginFirstWeek();
  const PlayerOneEventData& record = *Player().GetFindOneEventData(OneEventEnums::ZhucheTime);
  std::vector<std::string> parts = Split(record.EventStr, '|');
  // A text without the second part gets an empty one, so that both can be read below.
  parts.resize(2);
  FirstWeekClaims claims{.start = record.Extend};
  const std::vector<std::string> flags = Split(parts[0], '+');
  // Missing flags leave their chests unclaimed, and flags beyond the last chest are ignored.
  for (size_t i = 0; i < claims.chests.size() && i < flags.size(); ++i) claims.chests[i] = flags[i] == "1";
  for (const std::string& task : Split(parts[1], '+')) {
    // A piece that is not a number is skipped.
    if (const auto id = TryParseInt(task)) claims.tasks.push_back(*id);
  }
  return claims;
}

void WriteFirstWeek(const FirstWeekClaims& claims) {
  const std::string flags = JoinInts({claims.chests.begin(), claims.chests.end()}, '+');
  Player().CreateOneEvent(OneEventEnums::ZhucheTime, claims.start, flags + "|" + JoinInts(claims.tasks, '+'));
}

}  // namespace ember
