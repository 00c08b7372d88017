// The switch that lets the player's heroes cast by themselves. The battle phase shows and hides it.
#pragma once

#include "engine/object/object.h"

namespace ember {

class Button;
class Label;

class AutoSkill : public Component {
 public:
  void SwitchAuto0rHand();
  void ApplyAutoSkillState();

  void OnCreated() override;

  EMBER_FIELDS(AutoSkill_Btn, Use, caption)

  Ref<Button> AutoSkill_Btn;
  Ref<Label> caption;
  Ref<Object> Use;     // shown while it is on
  bool isAuto = true;  // as a hero is placed
};

}  // namespace ember
