// The state of pointer, fingers and keys in this frame, whether or not a widget took their events. A press that begins
// and ends within one frame both went down and went up in it.
#pragma once

#include <span>

#include "engine/input/event.h"

namespace ember {

enum class TouchPhase { Began, Moved, Resting, Ended, Cancelled };

struct Touch {
  int finger = 0;
  TouchPhase phase = TouchPhase::Began;
  Vec2 position{0};
};

enum class Axis { Horizontal, Vertical };

class Input {
 public:
  // "The pointer" is the primary button, or the finger that touched first.
  static bool PointerWentDown();
  static bool PointerHeld();
  static bool PointerWentUp();
  static Vec2 PointerPosition();
  // Any mouse button.
  static bool ButtonWentDown(int button);

  // Oldest first. A finger is listed as begun for one frame, and as ended or cancelled for one.
  static std::span<const Touch> Touches();

  // A key that is pressed while text input is on belongs to the field, and does not count here.
  static bool KeyHeld(Key key);
  static bool KeyPressed(Key key);
  static bool KeyReleased(Key key);
  // Mouse buttons count too.
  static bool AnyKeyHeld();
  static bool AnyKeyPressed();
  // Every press ends in this frame, and the player has let go of nothing: what he carries or aims goes back.
  static bool LosesFocus();
  // -1, 0 or 1, from the arrows and W, A, S, D.
  static float AxisValue(Axis axis);
};

}  // namespace ember
