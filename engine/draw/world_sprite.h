#pragma once

#include "engine/draw/drawable.h"

namespace ember {

// A picture in the world. Without a sprite it draws nothing.
class WorldSprite : public Drawable {
 public:
  void Draw(Paint& paint, const Plane& plane, float alpha) const override;
  // What it covers of its object's x and y.
  Box Area() const;

  void Fields(auto& v) {
    Drawable::Fields(v);
    EMBER_VISIT(v, sprite, density, size, pivot, lying, tiled, blend, grey);
  }

  Sprite sprite = nullptr;
  float density = 100;  // units of the drawing in one unit of the world
  Vec2 size{0};         // in the world; 0 is the sprite's own
  Vec2 pivot{0.5f};     // the point of the picture that stands at the object: (0.5, 0) is the middle of its foot
  bool lying = false;   // turns with its object, as a mark on the ground; else it stands towards the camera
  bool tiled = false;
  Blend blend = Blend::Normal;
  bool grey = false;
};

}  // namespace ember
