/*
 * Settles at the start where the pieces go, and afterwards paints those that lie on the ground.
 * With a shade, the sprite goes to standing objects and `lying_` holds shadows; without one,
 * `lying_` holds the sprites themselves. Draw rolls no dice, so whatever is random has to be fixed
 * in OnStart.
 */
#include "game/level/runs/land/scatter.h"

#include "engine/base/number.h"
#include "engine/draw/camera.h"
#include "engine/draw/world_sprite.h"
#include "engine/object/types.h"
#include "game/combat/battle_scene.h"
#include "game/combat/look/depth_sorter.h"
#include "game/level/runs/land/map_tree_manager.h"

namespace ember {
namespace {

const RegisterComponent<Scatter> kRegistered("Scatter");

constexpr float kDensity = 100;  // units of a drawing in one of the world
constexpr Vec2 kFoot{0.5f, 0.057f}, kFootOfShade{0.305f, 0.75f}, kMiddle{0.5f};
constexpr Color kShade{1, 1, 1, 0.4f};
constexpr int kSizes = 4;  // few, since the software renderer keeps a copy of each

}  // namespace

// A width of 2 and a first point (3, 4) give 100 * (2 + 5) = 700, so 50 places have the seed
// 700050. Changing any of these moves the pieces.
Dice Strewing::OwnDice() const { return Dice(count + 1000 * Round(100 * (width + glm::length(along.at(0))))); }

std::vector<Vec2> Strewing::Places(Dice& dice) const {
  float length = 0;
  for (size_t i = 1; i < along.size(); ++i) length += glm::distance(along[i - 1], along[i]);
  std::vector<Vec2> places;
  for (int i = 0; i < count; ++i) {
    // Cuts the path into `count` equal slices with one place in each: of length 30 and count 3,
    // slice 1 with a throw of 0.5 gives 15.
    float way = length * (i + dice.Float(0, 1)) / count;
    size_t leg = 1;
    // On legs of 10 and 20, a way of 15 ends 5 into the second. The last leg is never walked off,
    // so rounding cannot lead past the end.
    for (; leg + 1 < along.size() && way > glm::distance(along[leg - 1], along[leg]); ++leg) {
      way -= glm::distance(along[leg - 1], along[leg]);
    }
    const Vec2 ahead = glm::normalize(along.at(leg) - along[leg - 1]);
    places.push_back(along[leg - 1] + ahead * way + Vec2(-ahead.y, ahead.x) * width * dice.Float(-0.5f, 0.5f));
  }
  return places;
}

void Scatter::OnStart() {
  if (!Battle().showsPictures) return;
  // Has to come before Stand, which copies the colour.
  color = color * Owner().GetAbove<MapTreeManager>()->ambientLight;
  Dice dice = strewing_.OwnDice();
  for (const Vec2 at : strewing_.Places(dice)) {
    const Piece piece{Owner().ToWorld({at.x, 0, at.y}), scale_ * (0.8f + 0.1f * dice.Int(0, kSizes))};
    if (shade_) Stand(piece);
    if (!shade_ || MapTreeManager::ShowsShadows()) lying_.push_back(piece);
    for (int more = dice.Int(0, clump_); more > 0; --more) {
      // The first extra lies 0.28 from the place, the second 0.36, each in a direction of its own.
      const Vec3 beside = RotationOf({0, dice.Float(0, 360), 0}) * kRight * (0.2f + 0.08f * more);
      lying_.push_back({piece.place + beside, piece.scale});
    }
  }
}

void Scatter::Stand(const Piece& piece) {
  const Ref<Object> object = Object::Make("Piece", Owner());
  object->SetPosition(piece.place);
  WorldSprite& picture = *object->Add<WorldSprite>();
  picture.sprite = sprite_;
  // Twice the scale is half the density, so the picture comes out twice as large.
  picture.density = kDensity / piece.scale;
  picture.pivot = kFoot;
  picture.color = color;
  picture.order = DepthOrder(piece.place.z, RendenrType::Building);
}

void Scatter::Draw(Paint& paint, const Plane&, float) const {
  const Camera& camera = *Camera::Main();
  const Sprite sprite = shade_ ? shade_ : sprite_;
  const Vec2 pivot = shade_ ? kFootOfShade : kMiddle;
  const Vec2 natural = sprite->size * camera.Zoom() / kDensity;
  for (const Piece& piece : lying_) {
    // Whole pixels keep the number of different sizes small.
    const Vec2 size = glm::round(natural * piece.scale);
    const Vec2 corner = Vec2(camera.ToScreen(piece.place)) - pivot * size;
    const Box area{corner, corner + size};
    if (area.Overlaps(paint.Clip())) paint.AddSprite(sprite, {}, area, {shade_ ? kShade : color});
  }
}

}  // namespace ember
