// What the tests of the hub and its panels do, once the player is in the hall (in_the_hall.h).
#pragma once

#include <string>
#include <string_view>
#include <utility>
#include <vector>

#include "game/core/events.h"
#include "game/player/player_data_controller.h"

namespace ember {

// Notes these events, each as its text, or as its name and its number.
struct EventLog : EventListener {
  explicit EventLog(std::initializer_list<std::string_view> names);
  void NotificationHandler(const UINotification& event) override;
  std::vector<std::string> Take() { return std::exchange(heard, {}); }

  std::vector<std::string> heard;
};

void ShowHub();
void ShowHubAtLevel(int level);

// Sets the game's clock to this moment of the device's zone.
void SetLocalTime(int month, int day, int hour = 12, int minute = 0);
// For the game and the service alike.
void LetTimePass(double seconds);

// Both presses arrive in one frame.
void TapTwice(std::string_view place);
// Waits for all answers, and closes the popups that tell of them.
void PutRewardsAway();

}  // namespace ember
