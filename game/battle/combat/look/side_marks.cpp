// What tells the sides apart, and how a fight stands. Each of the two draws the marks of all units in one go.
#include <algorithm>

#include "engine/draw/camera.h"
#include "engine/draw/drawable.h"
#include "engine/object/scene.h"
#include "engine/object/types.h"
#include "game/battle/combat/battle_scene.h"
#include "game/battle/combat/unit/ani_to_event.h"
#include "game/battle/combat/unit/status.h"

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

// In a fight everybody stands in a ring of the side for which he strikes. On the board only a hero has one.
class SideRings : public Drawable {
 public:
  void Draw(Paint& paint, const Plane&, float) const override {
    const bool isFight = Battle().isGameStart;
    for (const Ref<StatusC>& unit : LivingUnits()) {
      if (!isFight && !unit->isHero) continue;
      const Vec2 half = kHalfSize * unit->model->Owner().LocalScale().x * (unit->isHero ? 1.2f : 1);
      const Color color = isFight ? ColorOf(unit->FightSide()) : kGold;
      paint.AddSprite(ring_, Camera::Main()->UprightPlane(unit->Owner()), {-half, half}, {color});
    }
  }

 private:
  static constexpr Vec2 kHalfSize{0.42f, 0.3f};

  Sprite ring_ = FindSprite("Fight[foot]");
};

// For those without a bar of their own, once they are hurt: sixty full bars would hide the fight.
class HealthBars : public Drawable {
 public:
  void Draw(Paint& paint, const Plane&, float) const override {
    if (!Battle().isGameStart) return;
    for (const Ref<StatusC>& unit : LivingUnits()) {
      const float share = static_cast<float>(unit->curHp) / std::max(unit->totalHData.Hp, 1);
      if (share >= 1 || unit->myProgress) continue;
      const Plane overHead{Camera::Main()->ToScreen(unit->Position() + kUp * (unit->model->Height() + 0.1f))};
      const Vec2 half = unit->isHero || unit->isBoss ? Vec2(45, 5) : Vec2(20, 3);
      paint.AddArea(overHead, {-half - 1.5f, half + 1.5f}, Color::Hex(0x1a0c0c));
      paint.AddArea(overHead, {-half, {half.x * (2 * share - 1), half.y}}, ColorOf(unit->myTeam));
    }
  }
};

const RegisterComponent<SideRings> kSideRings("SideRings");
const RegisterComponent<HealthBars> kHealthBars("HealthBars");

}  // namespace
}  // namespace ember
