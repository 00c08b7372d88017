// What pointers do to widgets. The topmost graphic that takes hits gets the press; each gesture then goes to the
// nearest object at or above it that takes the kind. A press that moves far enough becomes a drag where somebody takes
// drags, and no click follows a drag. The second press of a double click is lost on whatever the first has brought
// under the pointer, except for the next page's way back. Of two fingers that let go at once only the first clicks.
#pragma once

#include <array>
#include <functional>

#include "engine/base/handlers.h"
#include "engine/input/event.h"
#include "engine/object/object.h"

namespace ember {

enum class GestureKind { Down, Up, Click, DragStart, Drag, DragEnd, Wheel, Enter, Leave, Count };

struct Gesture {
  GestureKind kind = GestureKind::Down;
  int pointer = kPrimaryButton;  // a mouse button or a finger
  Vec2 position{0};
  Vec2 pressPosition{0};
  Vec2 delta{0};  // since the last gesture; of the wheel, its notches

  bool IsPrimary() const { return pointer >= kPrimaryButton; }
};

// For components. Up goes to whoever took Down, Drag and DragEnd to whoever took DragStart, Leave to whoever took
// Enter.
class GestureListener {
 public:
  virtual bool Takes(const Gesture& gesture) const = 0;
  virtual void OnGesture(const Gesture& gesture) = 0;

 protected:
  ~GestureListener() = default;
};

// The same with handlers: object->GetOrAdd<Gestures>()->On(GestureKind::Drag).Add(...). It takes the kinds that have
// one.
class Gestures : public Component, public GestureListener {
 public:
  Handlers<const Gesture&>& On(GestureKind kind) { return handlers_[static_cast<size_t>(kind)]; }

  bool Takes(const Gesture& gesture) const override;
  void OnGesture(const Gesture& gesture) override;

 private:
  std::array<Handlers<const Gesture&>, static_cast<size_t>(GestureKind::Count)> handlers_;
};

// Whether a widget lies under this mouse button's pointer or this finger, where it is or last was.
bool IsPointerOverUi(int pointer = kPrimaryButton);

}  // namespace ember
