// A land's ground: one colour, with the soft stains of the objects below it. Hundreds of soft sprites are far too slow
// for the software renderer, so they are painted into one small page, when that is first drawn, and it is enlarged.

#include "engine/base/immortal.h"
#include "engine/draw/camera.h"
#include "engine/object/types.h"
#include "game/level/runs/land/map_tree_manager.h"
#include "game/level/runs/land/scatter.h"

namespace ember {
namespace {

constexpr float kTexelsPerUnit = 12;
constexpr int kPieceTexels = 48;  // the page is drawn in squares, so that only those in sight are enlarged
constexpr float kGrain = 0.02f;

Vec3 Rgb(Color color) { return {color.r, color.g, color.b}; }

class Stains : public Component {
 public:
  void Fields(auto& v) {
    strewing.Fields(v);
    EMBER_VISIT(v, radius, color);
  }

  Strewing strewing;
  float radius = 1;
  Color color;
};

// Colours from 0 to 1, the far row first.
struct Texels {
  // Thickest in its middle.
  void Stain(Vec2 middle, Vec2 radius, Color color) {
    const glm::ivec2 first = glm::max(middle - radius, 0.f), end = glm::min(middle + radius + 1.f, Vec2(size));
    for (int y = first.y; y < end.y; ++y) {
      const float down = (y - middle.y) / radius.y;
      Vec3* row = &colors[y * size.x];
      for (int x = first.x; x < end.x; ++x) {
        const float across = (x - middle.x) / radius.x, inside = 1 - across * across - down * down;
        if (inside <= 0) continue;
        const float share = color.a * inside * inside;
        row[x].r += (color.r - row[x].r) * share;
        row[x].g += (color.g - row[x].g) * share;
        row[x].b += (color.b - row[x].b) * share;
      }
    }
  }

  glm::ivec2 size;
  std::vector<Vec3> colors;
};

class SoftGround : public Drawable {
 public:
  glm::ivec2 Size() const { return glm::ivec2((to - from) * kTexelsPerUnit); }

  void OnStart() override;
  void Draw(Paint& paint, const Plane& plane, float alpha) const override;

  void Write(std::span<uint32_t> into) const {
    const Texels texels = Stained();
    const MapTreeManager& land = *Owner().GetAbove<MapTreeManager>();
    Dice dice(1);
    for (int y = 0; y < texels.size.y; ++y) {
      const float haze = land.HazeAt((texels.size.y - y) / kTexelsPerUnit);
      const Vec3 light = Rgb(land.ambientLight) * (1 - haze), fog = Rgb(land.fogColor) * haze;
      for (int i = y * texels.size.x; i < (y + 1) * texels.size.x; ++i) {
        const Vec3 own = texels.colors[i];
        const float grain = 255 * dice.Float(1 - 2 * kGrain, 1);
        const auto byte = [&](float part) { return static_cast<uint32_t>(part * grain); };
        into[i] = 0xff000000 | byte(own.r * light.r + fog.r) << 16 | byte(own.g * light.g + fog.g) << 8 |
                  byte(own.b * light.b + fog.b);
      }
    }
  }

  void Fields(auto& v) {
    Drawable::Fields(v);
    EMBER_VISIT(v, from, to);
  }

  Vec2 from{0}, to{0};  // x and z of its near left and far right corner

 private:
  Texels Stained() const {
    Texels texels{Size(), std::vector(Size().x * Size().y, Rgb(color))};
    for (const Ref<Stains>& stains : Owner().GetAllBelow<Stains>()) {
      Dice dice = stains->strewing.OwnDice();
      for (const Vec2 place : stains->strewing.Places(dice)) {
        const Vec2 radius{dice.Float(0.7f, 1.4f), dice.Float(0.7f, 1.1f)};
        const Vec2 middle{place.x - from.x, to.y - place.y};
        texels.Stain(middle * kTexelsPerUnit, radius * stains->radius * kTexelsPerUnit, stains->color);
      }
    }
    return texels;
  }
};

// Pages never end, so one serves whichever ground is shown.
struct GroundPage : Page {
  glm::ivec2 Size() const override { return ground->Size(); }
  void WriteLevel(int /*level*/, std::span<uint32_t> into) const override { ground->Write(into); }
  int Version() const override { return version; }

  Ref<SoftGround> ground;
  int version = 0;
};

void SoftGround::OnStart() {
  GroundPage& page = Immortal<GroundPage>();
  page.ground = this;
  ++page.version;
}

void SoftGround::Draw(Paint& paint, const Plane&, float) const {
  const GroundPage& page = Immortal<GroundPage>();
  if (page.ground.Get() != this) return;
  const auto onScreen = [&](float x, float z) { return Vec2(Camera::Main()->ToScreen(Owner().ToWorld({x, 0, z}))); };
  const Vec2 farLeft = onScreen(from.x, to.y), step = (onScreen(to.x, from.y) - farLeft) / Vec2(Size());
  const Plane texels{farLeft, {step.x, 0}, {0, step.y}};
  const Box whole{Vec2(0), Size()};
  for (Vec2 at(0); at.y < whole.max.y; at.y += kPieceTexels) {
    for (at.x = 0; at.x < whole.max.x; at.x += kPieceTexels) {
      // Each reaches one texel under the next, so that no seam shows in a window of any size.
      const Box piece = whole.Within({at, at + (kPieceTexels + 1.f)});
      paint.Add({.page = &page,
                 .source = piece,
                 .corners = texels.Corners({{piece.min.x, piece.max.y}, {piece.max.x, piece.min.y}}),
                 .opaque = true});
    }
  }
}

const RegisterComponent<SoftGround> kGround("SoftGround");
const RegisterComponent<Stains> kStains("Stains");

}  // namespace
}  // namespace ember
