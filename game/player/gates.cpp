/*
 * Checks campaign progress, and for the arena also the time, before letting the player in.
 */
#include "game/player/gates.h"

#include "engine/base/text.h"
#include "game/core/events.h"
#include "game/data/tables/all_config_controller.h"
#include "game/player/player_data_controller.h"
#include "game/player/request_helpers.h"

namespace ember {

bool HasReachedChapter(int chapter) {
  // For chapter 3 the next level must lie beyond 20 + kLevelsPerChapter, the last place of chapter
  // 2.
  if (Player().PlayerBaseData->pveMaxLevel > (chapter - 1) * 10 + kLevelsPerChapter) return true;
  ShowTips(Format(Tables().GetLanguageByKey("LockLevel"), chapter));
  return false;
}

void OpenArena() {
  constexpr int kChapter = 3, kMonday = 1, kReopeningHour = 6;
  if (!HasReachedChapter(kChapter)) return;
  const Date now = Player().GetNowDateTime();
  // Closed on Mondays from midnight until 6 o'clock.
  if (now.weekday == kMonday && now.hour < kReopeningHour) return ShowTips("竞技场维护中");
  PlayerPvpHelper::OnGetSelfPvpInfoAsync(true);
}

}  // namespace ember
