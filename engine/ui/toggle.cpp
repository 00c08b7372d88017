/*
 * Switches toggles and keeps their groups to one choice. Clicks and both setters lead to Switch,
 * which stores the value, shows the marks, switches the other members off and raises the handlers
 * last. Membership is worked out afresh from Group() each time.
 */
#include "engine/ui/toggle.h"

#include <algorithm>

#include "engine/object/types.h"

namespace ember {
namespace {

const RegisterComponent<Toggle> kToggle("Toggle");
const RegisterComponent<ToggleGroup> kGroup("ToggleGroup");

}  // namespace

std::vector<Ref<Toggle>> ToggleGroup::Toggles() const {
  std::vector<Ref<Toggle>> toggles = Owner().GetAllBelow<Toggle>(Hidden::Include);
  for (const Ref<Toggle>& toggle : named_) {
    if (std::ranges::find(toggles, toggle) == toggles.end()) toggles.push_back(toggle);
  }
  // Drops toggles that are gone, have since named another group, or stand below a nearer one. This
  // is why SetGroup need not tell the old group.
  std::erase_if(toggles, [&](const Ref<Toggle>& toggle) { return !toggle || toggle->Group().Get() != this; });
  return toggles;
}

Ref<ToggleGroup> Toggle::Group() const { return group_ ? group_ : Owner().GetAbove<ToggleGroup>(); }

void Toggle::SetGroup(Ref<ToggleGroup> group) {
  group_ = group;
  if (!group) return;
  // Removing it first keeps a repeated call from listing it twice.
  std::erase_if(group->named_, [&](const Ref<Toggle>& toggle) { return !toggle || toggle.Get() == this; });
  group->named_.push_back(this);
}

void Toggle::OnCreated() {
  // Reading the fields fills group_ alone; this enters the toggle in the group's list.
  SetGroup(group_);
  ShowMarks();
}

void Toggle::OnUse(const Gesture& gesture) {
  // In a group, a click on the toggle that is on does nothing, though Set(false) still works.
  if (gesture.kind == GestureKind::Click && !(on_ && Group())) Set(!on_);
}

void Toggle::Switch(bool on, bool tell) {
  if (on == on_) return;
  on_ = on;
  // Comparing on_ would not do: a handler that switches this one off and on again leaves on_ as it
  // was, but the count has moved on.
  const int thisSwitch = ++switches_;
  ShowMarks();
  const Ref<ToggleGroup> group = on ? Group() : nullptr;
  for (const Ref<Toggle>& other : group ? group->Toggles() : std::vector<Ref<Toggle>>()) {
    if (other && other.Get() != this) other->Switch(false, tell);
    // A handler has switched this one again, and that run has told everybody.
    if (switches_ != thisSwitch) return;
  }
  if (tell) changed.Raise(PathOf(*this), on);
}

void Toggle::ShowMarks() {
  if (onMark) onMark->SetActive(on_);
  if (offMark) offMark->SetActive(!on_);
}

}  // namespace ember
