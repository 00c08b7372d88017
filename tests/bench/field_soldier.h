// A soldier of the field. It asks of the engine what a real unit does: it searches the whole field at intervals, names
// its destination anew in every frame, and stands firm while it fights.
#pragma once

#include "engine/draw/figure/animator.h"
#include "engine/draw/figure/figure.h"
#include "engine/space/agent.h"

namespace ember {

class FieldSoldier : public Component {
 public:
  static constexpr int kFullHealth = 100;

  void Enlist(int side, bool archer);
  void Hurt(int damage);
  int Health() const { return health_; }

  void Step() override;
  void LateStep() override;
  bool OnMessage(std::string_view name) override;

 private:
  void Search();
  void Fight();
  void Shoot();

  int side_ = 0;
  bool archer_ = false;
  int health_ = kFullHealth;
  float untilSearch_ = 0;
  float untilAttack_ = 0;
  bool walking_ = false;
  Ref<FieldSoldier> target_;
  Ref<Agent> agent_;
  Ref<Figure> figure_;
  Ref<Animator> animator_;
};

// What stands nearer to the camera covers what stands behind it.
inline int OrderAt(Vec3 place) { return static_cast<int>(-place.z * 100); }

}  // namespace ember
