/*
 * Gives the hub tests their means: a log of events, ways to open the hub, control of the clock,
 * and taps and waits that leave the screens settled.
 */
#include "tests/game/screens/lobby/at_the_hub.h"

#include "engine/input/event.h"
#include "engine/time/clock.h"
#include "tests/game/support/new_player.h"
#include "tests/play/hand.h"
#include "tests/support/support.h"

namespace ember {

EventLog::EventLog(std::initializer_list<std::string_view> names) {
  for (const std::string_view name : names) Service<IUIModuleSystem>().RegisterEvent(name, *this);
}

void EventLog::NotificationHandler(const UINotification& event) {
  // Cast through pointers, any_cast gives null for another type instead of throwing; a body that
  // is neither text nor int leaves just the name.
  const auto* text = std::any_cast<std::string>(&event.body);
  const int* number = std::any_cast<int>(&event.body);
  heard.push_back(text ? *text : number ? fmt::format("{} {}", event.Name, *number) : std::string(event.Name));
}

void ShowHub() {
  SendEvent(UINotifEnum::OPEN_MAIN_PANEL);
  RunFrames();
}

void ShowHubAtLevel(int level) {
  Player().PlayerBaseData->pveMaxLevel = level;
  ShowHub();
}

void SetLocalTime(int month, int day, int hour, int minute) {
  const int64_t wanted = UtcSeconds({2026, month, day, hour, minute});
  // The first start reads the moment as UTC and so reveals the zone's offset, which the second
  // takes off. Two hours east, noon reads as 14:00, and 24 - 14 starts the clock at 10:00 UTC,
  // which is noon there.
  Player().StartClock(wanted);
  Player().StartClock(2 * wanted - UtcSeconds(Player().GetNowDateTime()));
}

void LetTimePass(double seconds) {
  Clock::Skip(seconds);
  RunFrames();
  FinishRequests();
}

void TapTwice(std::string_view place) {
  // Found once, because no frame runs until both presses are fed.
  const Vec2 point = PointToPress(place);
  Feed({EventKind::PointerMove, point});
  for (int i = 0; i < 2; ++i) {
    Feed({EventKind::PointerDown, point});
    Feed({EventKind::PointerUp, point});
  }
  RunFrames(3);
}

void PutRewardsAway() {
  // Answers come first, since a late one could open a popup after the closing events.
  FinishRequests();
  RunFrames(2);
  SendEvent(UINotifEnum::CLOSE_AWARD_PANEL);
  SendEvent(UINotifEnum::CLOSE_LEVELUP_PANEL);
  RunFrames();
}

}  // namespace ember
