// Texts that drift away from points of the world and fade, on game time. They are plain entries of one list, so a
// flood of them makes no objects. It stays readable, for a new one ends those that it would cover, or gives way to a
// larger one.
//
//   <FloatingTexts font="bold" size="32" outline="3" lifetime="0.9" order="70000"/>
#pragma once

#include <deque>
#include <string>

#include "engine/draw/drawable.h"
#include "engine/draw/font.h"

namespace ember {

struct FloatingText {
  std::string text;
  Vec3 place{0};
  Vec2 drift{0, 1};  // its whole way on the screen, in world units
  Color color;
  float scale = 1;
  float age = 0;           // seconds into its life at which it begins
  bool isStacked = false;  // its caller has found it a place, so it ends no other
};

class FloatingTexts : public Drawable {
 public:
  struct Entry : FloatingText {
    double born = 0;
    ShapedText shaped;
  };

  // The one that was enabled last. There may be none.
  static Ref<FloatingTexts> Main();

  void Add(FloatingText text);
  // Oldest first.
  const std::deque<Entry>& Shown() const { return entries_; }

  void OnEnabled() override;
  void Step() override;
  void Draw(Paint& paint, const Plane& plane, float alpha) const override;

  void Fields(auto& v) {
    style.Fields(v);
    EMBER_VISIT(v, order, lifetime, most);
  }

  TextStyle style;  // its colours are those of each text, lighter at the top
  float lifetime = 1;
  int most = 60;  // beyond them the smallest go early, the oldest first

 private:
  float ShareOf(const Entry& entry) const;
  TextStyle StyleOf(const FloatingText& text) const;

  std::deque<Entry> entries_;
};

}  // namespace ember
