/*
 * Dresses a fight for the eye with a meadow, rings, life bars and a moving camera. DressField
 * first lets MeadowPage build the meadow out of many sprites, photograph it and throw the sprites
 * away; from then on Meadow paints that one picture in tiles. The rings, the bars and the camera
 * hold no units of their own but ask LivingUnits for them whenever they draw or step. Taking the
 * picture borrows the main camera and the canvas, so it comes before the camera gets its size for
 * the fight.
 */
#include "tests/game/battle/combat/fight_view.h"

#include "engine/base/immortal.h"
#include "engine/base/random.h"
#include "engine/draw/camera.h"
#include "engine/draw/picture.h"
#include "engine/draw/world_sprite.h"
#include "engine/sound/source.h"
#include "engine/time/clock.h"
#include "game/battle/combat/look/depth_sorter.h"
#include "game/battle/combat/unit/ani_to_event.h"
#include "game/battle/combat/unit/status.h"

namespace ember {
namespace {

constexpr float kCameraSize = 6;
// The meadow lies lowest, the rings come above it and the bars above both.
constexpr int kGroundOrder = -100000;
constexpr int kRingOrder = -58000;
constexpr int kBarOrder = 52000;
constexpr Color kShade = Color::Hex(0x1a0e28, 0.4f);

// So many of a sprite at random places of a piece of the field.
struct Scatter {
  const char* sprite;
  int count;
  Box field;  // x and z
  float scale = 1;
  Color color;
  // A standing piece is sorted by its depth and gets a shadow; the others lie flat at the order of
  // the ground.
  bool stands = false;
  int clump = 1;  // at most so many at each place
};

// From the ground up. The meadow lies in the evening sun on the left, and dies towards the enemy.
const Scatter kMeadow[] = {
    {"gr_patch", 60, {{-26, -12}, {26, 12}}, 2, Color::Hex(0x2c4a38, 0.25f)},
    {"gr_patch", 40, {{-26, -12}, {4, 12}}, 2, Color::Hex(0xb8a84a, 0.25f)},
    {"gr_patch", 10, {{-20, 0}, {-6, 10}}, 6, Color::Hex(0xffd060, 0.13f)},
    {"gr_patch", 30, {{9, -12}, {26, 12}}, 5, Color::Hex(0x38284c, 0.3f)},
    {"gr_patch", 26, {{-5, -3}, {6, 3}}, 2.6f, Color::Hex(0xa87850, 0.26f)},
    {"gr_tuft", 50, {{-26, 3.5f}, {8, 12}}, 0.8f, {}, false, 8},
    {"gr_tuft", 50, {{-26, -12}, {8, -3.5f}}, 0.8f, {}, false, 8},
    {"gr_tuft", 20, {{-26, -4}, {-5, 4}}, 0.8f, {}, false, 6},
    {"gr_tuft", 50, {{7, -12}, {26, 12}}, 0.8f, Color::Hex(0x9080b8), false, 6},
    {"gr_bloom", 30, {{-26, -10}, {-3, 10}}, 0.7f},
    {"rk_stone", 7, {{-24, -8.4f}, {8, -7}}, 0.5f, {}, true},
    {"rk_grave", 6, {{7, 5}, {24, 6.5f}}, 0.55f, Color::Hex(0xc8b8e0), true},
    {"tr_leaf", 30, {{-26, 6.4f}, {5, 8.6f}}, 0.95f, Color::Hex(0xd8d0c0), true},
    {"tr_dead", 14, {{6, 6.4f}, {26, 8.6f}}, 0.95f, Color::Hex(0xb0a0d0), true},
};

// Hangs the piece below the meadow, so that moving or destroying the meadow takes it along. The
// picture is returned for the caller to adjust.
WorldSprite& Put(Object& meadow, std::string_view sprite, Vec3 place, float scale, Color color, int order) {
  const Ref<Object> object = Object::Make("Piece", meadow);
  object->SetPosition(place);
  object->SetLocalScale(Vec3(scale));
  WorldSprite& picture = *object->Add<WorldSprite>();
  picture.sprite = FindSprite("Land", sprite);
  picture.color = color;
  picture.order = order;
  return picture;
}

void LayMeadow(Object& meadow) {
  WorldSprite& ground = Put(meadow, "gr_fill", Vec3(0), 1, {}, kGroundOrder);
  ground.tiled = true;
  ground.size = {90, 64};
  // Dice of its own with a fixed seed: the meadow looks the same each time, and the random numbers
  // of the fight are left alone. A new row in the table shifts the throws for all rows after it.
  Dice dice(7);
  for (const Scatter& kind : kMeadow) {
    for (int i = 0; i < kind.count; ++i) {
      // Cuts the width into as many strips as there are pieces and puts one into each, which
      // avoids bare stretches. Ten pieces from -20 to -6 get strips of 1.4, and the one with i = 3
      // lands between -15.8 and -14.4.
      const float x = glm::mix(kind.field.min.x, kind.field.max.x, (i + dice.Float(0, 1)) / kind.count);
      const Vec3 place(x, 0, dice.Float(kind.field.min.y, kind.field.max.y));
      const float scale = kind.scale * dice.Float(0.8f, 1.1f);
      WorldSprite& picture = Put(meadow, kind.sprite, place, scale, kind.color, kGroundOrder);
      // Companions of the first piece, one fewer than the clump at most. With a clump of 8 there
      // are up to seven, from 0.27 to 0.69 away in random directions.
      for (int more = dice.Int(0, kind.clump); more > 0; --more) {
        const Vec3 beside = RotationOf({0, dice.Float(0, 360), 0}) * kRight * (0.2f + 0.07f * more);
        Put(meadow, kind.sprite, place + beside, scale, kind.color, kGroundOrder);
      }
      if (!kind.stands) continue;
      // The place marks the foot of the piece, a little above the lower edge of its sprite.
      picture.pivot = {0.5f, 0.08f};
      picture.order = DepthOrder(place.z, RendenrType::Building);
      // One order above the ground, so that the shadow covers the grass but stays under what
      // stands.
      Put(meadow, "gr_patch", place + Vec3(0.6f, 0, -0.1f) * scale, scale, kShade, kGroundOrder + 1).size = {3, 1.2f};
    }
  }
}

// The meadow as one finished picture: hundreds of soft patches are far too slow for the software renderer.
class MeadowPage : public Page {
 public:
  static constexpr Vec2 kSize{4320, 1440};

  glm::ivec2 Size() const override { return kSize; }
  // Copies what Take has stored, so Take has to run before the page is first used. The target must
  // have room for the whole picture.
  void WriteLevel(int /*level*/, std::span<uint32_t> into) const override { std::ranges::copy(pixels_, into.begin()); }

  // Far from the fight, so that no unit is in the picture.
  void Take(Camera& camera) {
    // One picture serves for good; a later call leaves the camera and the canvas as they are.
    if (!pixels_.empty()) return;
    const Vec3 aside(1000, 0, 0);
    const Vec2 canvas = CanvasSize();
    const Ref<Object> meadow = Object::Make("Meadow");
    LayMeadow(*meadow);
    meadow->SetPosition(aside);
    camera.Owner().SetPosition(camera.Owner().Position() + aside);
    // Grows the view with the canvas, so that a piece keeps its size in pixels. For a window 720
    // high the size becomes 12, as the picture is twice as high.
    camera.size = kCameraSize * kSize.y / canvas.y;
    SetCanvasSize(kSize);
    pixels_ = TakePicture().pixels;
    // Fills the alpha byte, because the page is drawn as opaque.
    for (uint32_t& pixel : pixels_) pixel |= 0xff000000;
    SetCanvasSize(canvas);
    camera.Owner().SetPosition(camera.Owner().Position() - aside);
    Destroy(meadow);
  }

 private:
  std::vector<uint32_t> pixels_;
};

// In tiles, which overlap a little so that no seam shows in a window of any size.
class Meadow : public Drawable {
 public:
  void Draw(Paint& paint, const Plane& plane, float) const override {
    constexpr float kTile = 480;
    const Box whole{Vec2(0), MeadowPage::kSize};
    // Starts at the upper left corner of the picture, 2160 left of and 720 above the origin, and
    // counts downwards as the rows of the picture do. The axes of the given plane are not used: a
    // pixel of the picture stays a pixel.
    const Plane page{plane.origin + whole.max * Vec2(-0.5f, 0.5f), {1, 0}, {0, -1}};
    for (Vec2 at(0); at.y < whole.max.y; at.y += kTile) {
      for (at.x = 0; at.x < whole.max.x; at.x += kTile) {
        // Reaches 3 pixels into the next tile; Within cuts it off at the edge of the picture.
        // There are 9 by 3 tiles.
        const Box tile = whole.Within({at, at + kTile + 3.f});
        paint.Add({.page = &Immortal<MeadowPage>(),
                   .source = tile,
                   .corners = page.Corners({{tile.min.x, tile.max.y}, {tile.max.x, tile.min.y}}),
                   .opaque = true});
      }
    }
  }
};

Color ColorOf(BattleTeam side) { return Color::Hex(side == BattleTeam::BlueTeam ? 0x46b0ff : 0xff4a30); }

// Gathers both lists afresh and drops whoever cannot be a target, even if he is still listed.
UnitList LivingUnits() {
  UnitList units = Battle().GetNewestAllys(true);
  std::ranges::copy(Battle().GetNewestEnemys(true), std::back_inserter(units));
  std::erase_if(units, [](const Ref<StatusC>& unit) { return !unit->CanBeTarget(); });
  return units;
}

class SideRings : public Drawable {
 public:
  void Draw(Paint& paint, const Plane&, float) const override {
    for (const Ref<StatusC>& unit : LivingUnits()) {
      const Vec2 half = Vec2(0.36f, 0.27f) * (unit->isHero ? 1.6f : 1);
      // The ring follows the side the unit fights for, the bar below its own team, so the two
      // colours can differ.
      paint.AddSprite(ring_, Camera::Main()->UprightPlane(unit->Owner()), {-half, half}, {ColorOf(unit->FightSide())});
    }
  }

 private:
  Sprite ring_ = FindSprite("Fight[foot]");
};

// Soldiers show theirs once they are hurt: sixty full bars would hide the fight.
class HealthBars : public Drawable {
 public:
  void Draw(Paint& paint, const Plane&, float) const override {
    for (const Ref<StatusC>& unit : LivingUnits()) {
      // The cast keeps the fraction, and the lower bound of 1 avoids a division by zero.
      const float share = static_cast<float>(unit->curHp) / std::max(unit->totalHData.Hp, 1);
      if (!unit->model || (share >= 1 && !unit->isHero)) continue;
      // The place is turned into screen coordinates first, so the bars keep their size at any
      // zoom.
      const Plane overHead{Camera::Main()->ToScreen(unit->Position() + kUp * (unit->model->Height() + 0.1f))};
      const Vec2 half = unit->isHero ? Vec2(45, 5) : Vec2(20, 3);
      paint.AddArea(overHead, {-half - 1.5f, half + 1.5f}, Color::Hex(0x1a0c0c));
      // Fills from the left end. A soldier's bar runs from -20 to 20; at a quarter of his life it
      // ends at 20 * (0.5 - 1) = -10.
      paint.AddArea(overHead, {-half, {half.x * (2 * share - 1), half.y}}, ColorOf(unit->myTeam));
    }
  }
};

// Keeps the middle between the foremost units of both sides in view.
class FightCamera : public Component {
 public:
  // Blue comes from the left, so its foremost unit has the greatest x, and that of red the
  // smallest. Once a side has nobody left the camera stays where it is.
  void LateStep() override {
    std::optional<float> left, right;
    float depth = 0;
    const UnitList units = LivingUnits();
    for (const Ref<StatusC>& unit : units) {
      depth += unit->Position().z / units.size();
      const float x = unit->Position().x;
      if (unit->myTeam == BattleTeam::BlueTeam) left = std::max(x, left.value_or(x));
      if (unit->myTeam == BattleTeam::RedTeam) right = std::min(x, right.value_or(x));
    }
    if (!left || !right) return;
    // Half of what the picture is wider than the window, in units of the field. A window of 1920
    // leaves 1200 pixels to either side before the edge of the meadow would show.
    const float leeway = (MeadowPage::kSize.x - CanvasSize().x) / 2 / Camera::Main()->Zoom();
    const Vec3 middle(std::clamp((*left + *right) / 2, -leeway, leeway), 0, std::clamp(depth + 1, -2.f, 2.f));
    // Goes a share of the remaining way, 2 percent in a frame of 0.02 seconds, so the camera
    // glides after the fight instead of jumping.
    Owner().SetPosition(glm::mix(Owner().Position(), middle - Owner().Forward() * kDistance, Clock::Delta()));
  }

 private:
  static constexpr float kDistance = 28;
};

}  // namespace

void DressField(FightScene& scene) {
  scene.speaker = scene.Owner().Add<SoundSource>();
  Immortal<MeadowPage>().Take(*Camera::Main());
  scene.Owner().Add<Meadow>()->order = kGroundOrder;
  Instantiate("Prefabs/UI/FloatingTexts");
  scene.Owner().Add<SideRings>()->order = kRingOrder;
  scene.Owner().Add<HealthBars>()->order = kBarOrder;
  // Has to follow Take, which puts back the place of the camera but not its size.
  Camera::Main()->size = kCameraSize;
  Camera::Main()->Owner().Add<FightCamera>();
}

}  // namespace ember
