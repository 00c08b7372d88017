// A figure on display that practises: now and then it attacks, with silent shots that harm nobody.
#pragma once

#include <string_view>
#include <vector>

#include "engine/base/random.h"
#include "engine/object/object.h"

namespace ember {

class AniToAtk : public Component {
 public:
  void OnStart() override;
  void Step() override;
  bool OnMessage(std::string_view name) override;

  // The dummies of its training ground, set before its start: it faces and shoots at the nearest.
  std::vector<Ref<Object>> targets;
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
