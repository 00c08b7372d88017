// The minimap shows the whole real-time field, and a dot for every map mark that is active.
#include <algorithm>

#include "engine/base/immortal.h"
#include "engine/draw/drawable.h"
#include "engine/object/types.h"

namespace ember {
namespace {

class MapMark : public Component {
 public:
  static std::vector<const MapMark*>& Active() { return Immortal<std::vector<const MapMark*>>(); }

  void OnEnabled() override { Active().push_back(this); }
  void OnDisabled() override { std::erase(Active(), this); }

  EMBER_FIELDS(color, size, rank)

  Color color;
  float size = 9;
  int rank = 0;  // the higher cover the lower
};

class Minimap : public Drawable {
 public:
  void Draw(Paint& paint, const Plane& plane, float alpha) const override {
    std::vector<const MapMark*> marks = MapMark::Active();
    std::ranges::stable_sort(marks, {}, &MapMark::rank);
    for (const MapMark* mark : marks) {
      const Vec3 place = mark->Owner().Position();
      const Vec2 middle = Vec2(place.x, place.z) * scale;
      paint.AddSprite(dot, plane, Box{middle, middle}.Grown(mark->size / 2), {mark->color.WithAlpha(alpha)});
    }
  }

  EMBER_FIELDS(dot, scale)

  Sprite dot = nullptr;
  float scale = 1;  // canvas units for one of the world
};

const RegisterComponent<MapMark> kMark("MapMark");
const RegisterComponent<Minimap> kMap("Minimap");

}  // namespace
}  // namespace ember
