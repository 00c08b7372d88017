// A canvas with a screen from a text, and a hand that works it.
#pragma once

#include <gtest/gtest.h>

#include "engine/input/event.h"
#include "engine/object/key_list.h"
#include "engine/store/template.h"
#include "engine/ui/canvas.h"
#include "engine/ui/rect.h"
#include "tests/support/support.h"

namespace ember {

// GoogleTest finds this by the type of its argument and prints a failed comparison of boxes as
// numbers instead of raw bytes.
inline void PrintTo(const Box& box, std::ostream* out) {
  *out << box.min.x << " " << box.min.y << " to " << box.max.x << " " << box.max.y;
}

class ScreenFixture : public testing::Test {
 protected:
  // Runs no frame, so nothing is laid out yet. A second call replaces screen_ but doesn't destroy
  // the old screen, so a test in which that one could cover or take hits must destroy it first.
  void Build(const std::string& body) {
    AddTemplates("<screen name='Test'>" + body + "</screen>");
    screen_ = Instantiate("Test", {canvas_});
  }
  void Open(const std::string& body) {
    Build(body);
    RunFrames();
  }
  // Any logged problem that a test hasn't announced fails it, also when its own checks passed.
  void TearDown() override { EXPECT_EQ(log_.Problems().size(), expectedProblems_); }

  template <class T = Object>
  Ref<T> Find(std::string_view key) const {
    return screen_->Get<KeyList>()->Find<T>(key);
  }
  // As on paper: from the top left corner of the canvas, y down.
  Box PlaceOf(std::string_view key) const {
    // Turning y over swaps the edges: a box from 6 to 56 above the bottom lies from 1024 to 1074
    // below the top. The height is fixed at 1080, so tests may change only the width of the
    // canvas.
    const Box box = Find<Rect>(key)->BoxOnCanvas();
    return {{box.min.x, 1080 - box.max.y}, {box.max.x, 1080 - box.min.y}};
  }
  // Not turned over, because pointer events count y from the bottom.
  Vec2 MiddleOf(std::string_view key) const { return Find<Rect>(key)->BoxOnCanvas().Center(); }

  static void Point(EventKind kind, Vec2 position, int pointer = kPrimaryButton) {
    InputEvent event;
    event.kind = kind;
    event.position = position;
    event.pointer = pointer;
    Feed(event);
    RunFrames();
  }
  static void Tap(Vec2 position, int pointer = kPrimaryButton) {
    Point(EventKind::PointerDown, position, pointer);
    Point(EventKind::PointerUp, position, pointer);
  }
  void Tap(std::string_view key) const { Tap(MiddleOf(key)); }
  // The pointer stays down.
  static void Pull(Vec2 from, Vec2 way, int frames = 5) {
    Point(EventKind::PointerDown, from);
    // The way is cut into equal steps with a frame after each; the last step lands on from + way,
    // where Drag then lets go.
    for (int i = 1; i <= frames; ++i) Point(EventKind::PointerMove, from + way * float(i) / float(frames));
  }
  static void Drag(Vec2 from, Vec2 way, int frames = 5) {
    Pull(from, way, frames);
    Point(EventKind::PointerUp, from + way);
  }
  static void Type(std::string text, EventKind kind = EventKind::Text) {
    InputEvent event;
    event.kind = kind;
    event.text = std::move(text);
    Feed(event);
    RunFrames();
  }
  static void Strike(Key key, bool control = false) {
    InputEvent event;
    event.key = key;
    event.control = control;
    // Both events arrive within one frame, unlike Tap, which runs frames after each of its two.
    for (const EventKind kind : {EventKind::KeyDown, EventKind::KeyUp}) {
      event.kind = kind;
      Feed(event);
    }
    RunFrames();
  }

  // Members are made in the order of declaration, so the catcher already exists when the canvas is
  // made.
  LogCatcher log_;
  size_t expectedProblems_ = 0;
  Ref<Object> canvas_ = MakeCanvas("Canvas", 15);
  Ref<Object> screen_;
};

}  // namespace ember
