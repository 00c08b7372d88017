// The hint of a year that teaches something. It floats and fades over the board, also while the game stands still.
#pragma once

#include <string_view>

#include "engine/object/object.h"

namespace ember {

class Label;

class TipUIPrefabs : public Component {
 public:
  // The empty text hides it.
  void ShowTip(std::string_view explain);
  void HideTip();

  EMBER_FIELDS(tip, floater)

  Ref<Label> tip;
  Ref<Object> floater;  // holds the text; at rest it lies on this object
};

}  // namespace ember
