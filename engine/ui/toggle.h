#pragma once

#include <vector>

#include "engine/ui/control.h"

namespace ember {

class Toggle;

// At most one of its toggles is on. Toggles that name no group belong to the nearest one above them.
class ToggleGroup : public Component {
 public:
  std::vector<Ref<Toggle>> Toggles() const;

 private:
  friend class Toggle;
  std::vector<Ref<Toggle>> named_;  // those that named it, wherever they stand
};

class Toggle : public Control {
 public:
  Handlers<bool> changed;
  // Shown only while it is on, and only while it is off.
  Ref<Object> onMark;
  Ref<Object> offMark;

  bool IsOn() const override { return on_; }
  // Raises the handlers inside the call when the value changes. The others of its group hear false first.
  void Set(bool on) { Switch(on, true); }
  void SetSilently(bool on) { Switch(on, false); }

  Ref<ToggleGroup> Group() const;
  void SetGroup(Ref<ToggleGroup> group);

  void OnCreated() override;

  void Fields(auto& v) {
    Control::Fields(v);
    EMBER_VISIT(v, on_, onMark, offMark, group_);
  }

 protected:
  void OnUse(const Gesture& gesture) override;

 private:
  void Switch(bool on, bool tell);
  void ShowMarks();

  bool on_ = false;
  int switches_ = 0;
  Ref<ToggleGroup> group_;
};

}  // namespace ember
