/*
 * Dresses the scene for watching and moves its camera. DressField lays out the land and the
 * floating texts and puts a FightCamera on the main camera. From then on that component takes the
 * LivingUnits in each LateStep and glides towards the middle between the two fronts.
 */
#include "tests/game/combat/fight_view.h"

#include "engine/draw/camera.h"
#include "engine/space/ground.h"
#include "engine/time/clock.h"
#include "game/combat/battle_scene.h"
#include "game/combat/unit/status.h"

namespace ember {
namespace {

constexpr float kCameraSize = 6;
constexpr Vec3 kFieldOfALevel{21, 0, 0};  // here the fights are at the origin

UnitList LivingUnits() {
  UnitList units = Battle().GetNewestAllys(true);
  std::ranges::copy(Battle().GetNewestEnemys(true), std::back_inserter(units));
  std::erase_if(units, [](const Ref<StatusC>& unit) { return !unit->CanBeTarget(); });
  return units;
}

// Keeps the middle between the foremost units of both sides in view.
class FightCamera : public Component {
 public:
  void LateStep() override {
    std::optional<float> left, right;
    float depth = 0;
    const UnitList units = LivingUnits();
    for (const Ref<StatusC>& unit : units) {
      depth += unit->Position().z / units.size();
      const float x = unit->Position().x;
      // The left side faces right, so its foremost unit has the largest x, and the right side's
      // the smallest. With fronts at -6 and 2 the middle is -2.
      if (unit->myTeam == BattleTeam::BlueTeam) left = std::max(x, left.value_or(x));
      if (unit->myTeam == BattleTeam::RedTeam) right = std::min(x, right.value_or(x));
    }
    // With one side gone there is no middle, and the camera stays where it is.
    if (!left || !right) return;
    const Vec3 middle(std::clamp((*left + *right) / 2, -kLeeway, kLeeway), 0, std::clamp(depth, -2.f, 2.f));
    // Covers a share of the remaining way equal to the frame's time, so at 1/60 s it closes a
    // sixtieth of the gap and slows down as it nears.
    Owner().SetPosition(glm::mix(Owner().Position(), middle - Owner().Forward() * kDistance, Clock::Delta()));
  }

 private:
  static constexpr float kDistance = 28;
  static constexpr float kLeeway = 8;
};

}  // namespace

void DressField() {
  const Ref<Object> land = Instantiate("Prefabs/GuanQia/MapSenLin", {.position = -kFieldOfALevel});
  // The obstacles of the land are switched off, so that it is scenery alone.
  for (const Ref<Obstacle>& edge : land->GetAllBelow<Obstacle>()) edge->SetEnabled(false);
  Instantiate("Prefabs/UI/FloatingTexts");
  Camera::Main()->size = kCameraSize;
  Camera::Main()->Owner().Add<FightCamera>();
}

}  // namespace ember
