// Whenever its widget is shown, it springs from another size to its own, on real time. Until its delay is over it has
// its place in the layout, and is not seen. Particles below it and its sound play when it comes.
#pragma once

#include <string>

#include "engine/time/routine.h"

namespace ember {

class PopIn : public Component {
 public:
  void ShowAfter(float seconds);
  void OnEnabled() override;

  EMBER_FIELDS(from, drop, duration, delay, sound)

  float from = 0.3f;  // its scale at the start
  float drop = 0;     // the height from which it falls
  float duration = 0.3f;
  float delay = 0;
  std::string sound;

 private:
  Routine Pop();
};

}  // namespace ember
