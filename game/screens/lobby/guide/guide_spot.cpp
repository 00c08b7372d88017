// A panel of the tutorial keeps its bright opening on the widget that it is about, and its speaker on the far side.
// While that widget cannot be seen the opening stands in the middle, so the panel's button can always be pressed.
#include <ranges>

#include "engine/base/number.h"
#include "engine/base/text.h"
#include "engine/draw/canvas_size.h"
#include "engine/object/types.h"
#include "engine/ui/sight.h"
#include "game/framework/screen_controller.h"

namespace ember {
namespace {

constexpr float kRim = 14;
constexpr Vec2 kSizeWithoutTarget{260, 160};

Ref<Object> ShownChild(const Object& parent, int number) {
  for (Object* child : parent.PeekChildren()) {
    if (child->IsActive() && --number == 0) return child;
  }
  return nullptr;
}

Ref<Object> Inside(Object& object, const std::string& step) {
  if (const auto number = TryParseInt(step)) return ShownChild(object, *number);
  const Ref<Object> keyed = ObjectOfKey(object, step);
  return keyed ? keyed : object.FindBelow(step);
}

Ref<Object> Resolve(const std::string& path) {
  const std::vector<std::string> steps = Split(path, '/');
  Ref<Object> found = Screens().RootOf(steps.front());
  for (const std::string& step : steps | std::views::drop(1)) {
    if (found) found = Inside(*found, step);
  }
  return found;
}

class GuideSpot : public Component {
 public:
  void OnEnabled() override { Follow(); }
  void LateStep() override { Follow(); }

  EMBER_FIELDS(target, opening, speaker, figure)

  // A screen, then keys or names; a number counts the shown children from 1: "ShenyuanPanel/level_Content/1".
  std::string target;
  Ref<Rect> opening, speaker;  // the first is placed from the bottom left corner
  Ref<Object> figure;          // looks towards the opening

 private:
  Box PlaceOfOpening() const {
    const Ref<Object> widget = Resolve(target);
    if (!widget || WhyUnseen(*widget))
      return {(CanvasSize() - kSizeWithoutTarget) / 2.f, (CanvasSize() + kSizeWithoutTarget) / 2.f};
    const Box box = UnmaskedBox(*widget).Grown(kRim).Within({Vec2(0), CanvasSize()});
    return {glm::round(box.min), glm::round(box.max)};  // or the shades around it would leave seams
  }

  void Follow() const {
    const Box place = PlaceOfOpening();
    opening->SetSize(place.Size());
    opening->SetAnchoredPosition(place.min);

    const bool standsRight = place.Center().x < CanvasSize().x / 2;
    const Vec2 corner(standsRight ? 1 : 0, 0);
    speaker->SetAnchor(corner);
    speaker->SetPivot(corner);
    speaker->SetAnchoredPosition(Vec2(0));
    figure->SetLocalScale({standsRight ? -1 : 1, 1, 1});
  }
};

const RegisterComponent<GuideSpot> kRegistered("GuideSpot");

}  // namespace
}  // namespace ember
