// The part DifficultyStepper of content/parts/modes.xml: a difficulty between two buttons, each grey at its end.
#pragma once

#include <functional>
#include <string>

#include "game/framework/ui_tools.h"

namespace ember {

struct DifficultyStepper {
  Ref<Button> nanduSubBtn, nanduIncBtn;
  Ref<Label> nandu_Text;

  EMBER_FIELDS(nanduSubBtn, nanduIncBtn, nandu_Text)

  // `choose` is given the difficulty next to this one.
  void Show(const std::string& name, int difficulty, int lowest, int highest, std::function<void(int)> choose) const {
    nandu_Text->SetText(name);
    nanduSubBtn->interactable = difficulty > lowest;
    nanduIncBtn->interactable = difficulty < highest;
    UIToolsHelper::SetListener(nanduSubBtn, [=] { choose(difficulty - 1); });
    UIToolsHelper::SetListener(nanduIncBtn, [=] { choose(difficulty + 1); });
  }
};

}  // namespace ember
