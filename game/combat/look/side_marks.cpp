// What tells the sides apart, and how a fight stands. Each of these draws the marks of all units in one go.
#include <algorithm>
#include <functional>
#include <limits>

#include "engine/draw/camera.h"
#include "engine/draw/figure/figure.h"
#include "engine/object/scene.h"
#include "engine/object/types.h"
#include "game/combat/battle_scene.h"
#include "game/combat/look/depth_sorter.h"
#include "game/combat/unit/ani_to_event.h"
#include "game/combat/unit/status.h"

namespace ember {
namespace {

constexpr Color kGold = Color::Hex(0xffd060);

Color ColorOf(BattleTeam side) { return Color::Hex(side == BattleTeam::BlueTeam ? 0x46b0ff : 0xff4a30); }

UnitList LivingUnits() {
  UnitList units;
  for (const BattleTeam side : {BattleTeam::BlueTeam, BattleTeam::RedTeam}) {
    for (const Ref<Object>& object : FindTagged(TagOf(side))) {
      if (const auto unit = object->Get<StatusC>(); unit && unit->CanBeTarget() && unit->model) units.push_back(unit);
    }
  }
  return units;
}

Vec2 OverHead(const StatusC& unit) {
  return Camera::Main()->ToScreen(unit.Position() + kUp * (unit.model->Height() + 0.1f));
}

// The mark of one who stands behind a large figure would lie on its face.
bool HidesMarkOf(const StatusC& leader, const StatusC& unit) {
  constexpr float kHalfWidthOfFigure = 0.3f;  // of its height
  if (unit.Position().z <= leader.Position().z) return false;
  const Vec2 foot = Camera::Main()->ToScreen(leader.Position());
  const Vec2 inHeights = (OverHead(unit) - foot) / (OverHead(leader).y - foot.y);
  return inHeights.y < 1 && std::abs(inHeights.x) < kHalfWidthOfFigure;
}

// In a fight everybody stands in a ring of the side for which he strikes. On the board only a hero has one.
class SideRings : public Drawable {
 public:
  void Draw(Paint& paint, const Plane&, float) const override {
    const bool isFight = Battle().isGameStart;
    for (const Ref<StatusC>& unit : LivingUnits()) {
      if (!isFight && !unit->isHero) continue;
      const Vec2 half = kHalfSize * std::min(unit->model->Owner().LocalScale().x, kLargest);
      const Color color = isFight ? ColorOf(unit->FightSide()) : kGold;
      paint.AddSprite(ring_, Camera::Main()->UprightPlane(unit->Owner()), {-half, half}, {color});
    }
  }

 private:
  static constexpr Vec2 kHalfSize{0.5f, 0.36f};
  static constexpr float kLargest = 2.2f;

  Sprite ring_ = FindSprite("Fight[foot]");
};

// Over those without a bar of their own, for a crowd hides the rings: a bar in the side's colour, and until they are
// hurt only a gem. Sixty full bars would hide the fight.
class HealthBars : public Drawable {
 public:
  void Draw(Paint& paint, const Plane&, float) const override {
    if (!Battle().isGameStart) return;
    const UnitList units = LivingUnits();
    UnitList leaders = units;
    std::erase_if(leaders, [](Ref<StatusC> unit) { return !unit->isHero && !unit->isBoss; });
    for (const Ref<StatusC>& unit : units) {
      const auto hidesIt = [&](Ref<StatusC> leader) { return HidesMarkOf(*leader, *unit); };
      if (unit->myProgress || std::ranges::any_of(leaders, hidesIt)) continue;
      const Plane overHead{OverHead(*unit)};
      const float share = static_cast<float>(unit->curHp) / std::max(unit->totalHData.Hp, 1);
      const Color color = ColorOf(unit->FightSide());
      if (share >= 1) {
        paint.AddSprite(gem_, overHead, {-kHalfGem, kHalfGem}, {color});
      } else {
        AddBar(paint, overHead, unit->isHero || unit->isBoss ? kHalfLongBar : kHalfBar, share, color);
      }
    }
  }

 private:
  // What is lost keeps a trace of the colour.
  static void AddBar(Paint& paint, const Plane& plane, Vec2 half, float share, Color color) {
    paint.AddArea(plane, {-half - 1.5f, half + 1.5f}, Color::Hex(0x1a0c0c));
    paint.AddArea(plane, {-half, half}, color.WithAlpha(0.3f));
    paint.AddArea(plane, {-half, {half.x * (2 * share - 1), half.y}}, color);
  }

  static constexpr Vec2 kHalfGem{8}, kHalfBar{20, 3}, kHalfLongBar{45, 5};

  Sprite gem_ = FindSprite("Fight[side_gem]");
};

// A boss is three times as large as a soldier and would hide the fight behind him. So whoever is close behind his feet
// is drawn over him once more, fainter the further back he stands, and the player's hero wherever he is.
class SeenThroughBoss : public Drawable {
 public:
  // Right over the foremost boss: who stands before him covers them too.
  void LateStep() override {
    order = std::numeric_limits<int>::min();
    for (const Ref<StatusC>& boss : Bosses()) {
      order = std::max(order, DepthOrder(boss->Position().z, RendenrType::Boss) + 1);
    }
  }

  void Draw(Paint& paint, const Plane&, float) const override {
    const UnitList bosses = Bosses();
    if (bosses.empty()) return;
    UnitList units = LivingUnits();
    std::ranges::stable_sort(units, std::greater(), [](Ref<StatusC> unit) { return unit->Position().z; });
    for (const Ref<StatusC>& boss : bosses) DrawThrough(*boss, units, paint);
  }

 private:
  static UnitList Bosses() {
    if (!Battle().isGameStart) return {};
    UnitList bosses = LivingUnits();
    std::erase_if(bosses, [](Ref<StatusC> unit) { return !unit->isBoss; });
    return bosses;
  }

  static void DrawThrough(const StatusC& boss, const UnitList& units, Paint& paint) {
    const Vec2 foot = Camera::Main()->ToScreen(boss.Position());
    const float height = OverHead(boss).y - foot.y;
    const Box clip = paint.Clip();
    const Box reach{foot - height * kReach, foot + height * kReach};
    const Vec2 softSide(height * kSoftSide, 0);
    paint.SetClip(clip.Within(reach));
    paint.SetSoftEdges({reach, {reach.min + softSide, reach.max - softSide}});
    for (const Ref<StatusC>& unit : units) {
      if (unit->isBoss || unit->Position().z <= boss.Position().z) continue;
      const float feet = (Camera::Main()->ToScreen(unit->Position()).y - foot.y) / height;
      float share = std::min((kHighestFeet - feet) / kFading, 1.f);
      if (unit == Battle().playerStatus && feet < 1) share = std::max(share, kLeastOfHero);
      const auto sorter = unit->Owner().Get<RendenrSort>();
      const Ref<Drawable> figure = sorter ? sorter->meshRenderer : nullptr;
      if (share > 0 && figure) figure->Draw(paint, Camera::Main()->UprightPlane(figure->Owner()), share);
    }
    paint.SetSoftEdges({});
    paint.SetClip(clip);
  }

  // All in heights of the boss.
  static constexpr Vec2 kReach{0.65f, 1};
  static constexpr float kSoftSide = 0.2f;
  static constexpr float kHighestFeet = 0.36f, kFading = 0.24f;

  static constexpr float kLeastOfHero = 0.75f;
};

const RegisterComponent<SideRings> kSideRings("SideRings");
const RegisterComponent<HealthBars> kHealthBars("HealthBars");
const RegisterComponent<SeenThroughBoss> kSeenThroughBoss("SeenThroughBoss");

}  // namespace
}  // namespace ember
