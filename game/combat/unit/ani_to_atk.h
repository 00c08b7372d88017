// A figure on display that practises: now and then it attacks, with silent shots that harm nobody.
#pragma once

#include <string_view>
#include "engine/base/random.h"
#include "engine/object/object.h"

namespace ember {

// The dummies at which display units practise.
class PracticeGround {
 public:
  // None when there is none.
  virtual Ref<Object> FindClosetTarget(const Object& unit) const = 0;
  virtual Ref<Object> RandTarget() = 0;

 protected:
  ~PracticeGround() = default;
};

class AniToAtk : public Component {
 public:
  void OnStart() override;
  void Step() override;
  bool OnMessage(std::string_view name) override;

  // Holds its PracticeGround, and is set before its start: it faces and shoots at the nearest dummy.
  Ref<Object> ground;
  float bulletVfxSize = 0.7f;

 private:
  void ReSetAtkCd();
  void Shoot(Vec3 from, Ref<Object> target, bool asBeam);

  Ref<Object> myTarget_;
  float atkTime_ = 0;
  float atkCd_ = 0;
  Dice dice_{static_cast<uint64_t>(Id())};
};

}  // namespace ember
