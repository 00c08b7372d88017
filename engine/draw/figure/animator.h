// Starts clips by triggers (content/figures/triggers.txt). With a Figure on its object it plays that figure's clips;
// without one it turns and scales the object itself by the clips of the rig "object", as when a star pops up.
#pragma once

#include <string>
#include <string_view>

#include "engine/draw/figure/model/playhead.h"
#include "engine/object/object.h"

namespace ember {

class Animator : public Component {
 public:
  // Starts the trigger's clip at once and cuts off the one before, whose events are then never sent; only a loop that
  // already plays goes on. A one-shot clip falls back to the resting one, unless its trigger holds the last pose.
  // A trigger without a clip does nothing.
  void SetTrigger(std::string_view trigger);
  // Back to the state in which it was made.
  void Rebind();
  void Advance(float seconds);
  // Empty when nothing plays.
  std::string_view CurrentClip() const;

  void OnEnabled() override;

  EMBER_FIELDS(start)

  std::string start;  // a trigger that is set whenever the animator is enabled

 private:
  void MoveObject();

  Playhead head_;  // of the object's own clip
  Vec3 restAngles_{0}, restScale_{1};
};

}  // namespace ember
