// The level's three star goals, as the card battle tracks them.
#pragma once

#include <string>

#include "engine/object/object.h"

namespace ember {

class Label;

class threeStarConditionUi : public Component {
 public:
  void RefreshUI(std::string text, bool isMet);

  EMBER_FIELDS(StarConditionContent, Star)

  Ref<Label> StarConditionContent;
  Ref<Object> Star;
};

class threeStarConditions : public Component {
 public:
  // It hides itself where no stars are tracked.
  void RefreshUI();

  void OnStart() override { RefreshUI(); }

  EMBER_FIELDS(threeStarConditionUi1, threeStarConditionUi2, threeStarConditionUi3)

  Ref<threeStarConditionUi> threeStarConditionUi1, threeStarConditionUi2, threeStarConditionUi3;
};

}  // namespace ember
