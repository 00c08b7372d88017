// For whoever draws an attack: <Ceshi_atk objCube="..."/> above a figure lets it strike again and again, to the left
// and to the right, and shows a mark where each hit begins.
#include "engine/draw/figure/animator.h"
#include "engine/object/types.h"
#include "engine/store/template.h"
#include "engine/time/delayed.h"
#include "game/combat/unit/ani_to_event.h"

namespace ember {
namespace {

constexpr int kFramesBetweenAttacks = 20;
constexpr float kMarkSeconds = 0.2f;

class ceshi_atk : public Component {
 public:
  void Step() override {
    if (time_ > kFramesBetweenAttacks) Attack();
    ++time_;
  }

  bool OnMessage(std::string_view name) override {
    if (name != "AtkNearEvent") return false;
    const Vec3 point = Owner().GetBelow<AniToEvent>()->AttackPoint();
    if (const Ref<Object> mark = Instantiate(objCube, {.position = point})) DestroyAfter(*mark, kMarkSeconds);
    return true;
  }

  EMBER_FIELDS(objCube)

  Template objCube = nullptr;

 private:
  void Attack() {
    time_ = 0;
    Animator& animator = *Owner().GetBelow<Animator>();
    animator.SetTrigger("ToAtk");
    animator.Owner().SetLocalScale(animator.Owner().LocalScale() * Vec3(-1, 1, 1));
  }

  int time_ = 0;
};

const RegisterComponent<ceshi_atk> kRegistered("Ceshi_atk");  // in templates a component has a capital

}  // namespace
}  // namespace ember
