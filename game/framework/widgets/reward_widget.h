// For screens that show a reward in a form of their own. The usual widget is filled by ShowPrsRes (ui_tools.h).
#pragma once

#include <string>

#include "engine/draw/sprite.h"
#include "game/data/text_forms.h"

namespace ember::UIToolsHelper {

struct RewardFace {
  std::string name;
  Sprite icon = nullptr;
  int quality = 1;
};

// Throws for a reward without a row.
RewardFace FaceOfReward(const RewardEntry& reward);

}  // namespace ember::UIToolsHelper
