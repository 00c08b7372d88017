// What lets an army wear the colour of its side.
//
//   <Figure figure="h_spear_Lv1"/> <Dye color="3c8ce8"/>
#pragma once

#include "engine/draw/sprite.h"
#include "engine/object/object.h"

namespace ember {

// In the figure beside it this colour takes the place of the main one. All others take on a trace of it: the less the
// figure has of its main colour, the more.
class Dye : public Component {
 public:
  EMBER_FIELDS(color)

  Color color;
};

// A figure's page, dyed whenever it is read.
class DyedPage : public Page {
 public:
  DyedPage(const Page& drawn, Color main, Color dye);

  glm::ivec2 Size() const override { return drawn_.Size(); }
  int Levels() const override { return drawn_.Levels(); }
  int Version() const override { return drawn_.Version(); }
  void WriteLevel(int level, std::span<uint32_t> into) const override;

 private:
  // From 0 to 1: how much the colour is a shade of the main one.
  float Likeness(Vec3 color) const;
  float TraceFor(std::span<const uint32_t> pixels) const;
  Vec3 Dyed(Vec3 color, float trace) const;

  const Page& drawn_;
  Vec3 tone_;        // of the main colour
  float light_;      // likewise
  float tolerance_;  // how far a tone may be from it and still count as the same
  Vec3 dye_;
};

}  // namespace ember
