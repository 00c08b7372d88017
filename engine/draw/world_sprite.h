#pragma once

#include "engine/draw/drawable.h"

namespace ember {

// A picture in the world. Without a sprite it draws nothing.
class WorldSprite : public Drawable {
 public:
  void Draw(Paint& paint, const Plane& plane, float alpha) const override;
  // What it covers of its object's x and y.
  Box Area() const;

  template <class V>
  void Fields(V& v) {
    Drawable::Fields(v);
    v("sprite", sprite);
    v("density", density);
    v("size", size);
    v("pivot", pivot);
    v("lying", lying);
    v("tiled", tiled);
    v("blend", blend);
    v("grey", grey);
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
