// The game's start: `Main` in the start scene sets canvas and frame rate, makes the services and, when tables and
// atlases are there, opens the first screens. It stays to the end of the process.
#pragma once

#include <cstdint>

#include "engine/time/routine.h"
#include "game/framework/singletons.h"

namespace ember {

class Main : public SingleInstanceComponent<Main> {
 public:
  enum class ChannelType { QZ_TT = 1, QZ_TAP, RV_TAP };

  Main();
  void Step() override;
  // Applies the stored volumes.
  static void musicSet();
  // The flag of the running game; the build's setting before there is one.
  static bool IsSteam();

  EMBER_FIELDS(isChannelSdkLogin, isSteam, isStoreBuild, isNewGuide, isOutSide, channelType)

  bool isChannelSdkLogin = true;  // login goes through a mobile channel
  bool isSteam;                   // the desktop store's build, with tables of its own
  bool isStoreBuild = true;       // the lobby may ask for a rating
  bool isNewGuide = true;         // the tutorial is on
  bool isOutSide = true;
  ChannelType channelType = ChannelType::QZ_TAP;

 private:
  void OnAwake() override;
  void Release() override;
  Routine GameStart();
  void OnPause(bool paused);

  int64_t leavetime = 0;  // the game's clock when it went to the background
  int pauseHandler_ = 0;
  int clickHandler_ = 0;
};

}  // namespace ember
