// The strip of a level's years: an icon for each, with a link between two. The year text stands still above it, and the
// strip scrolls so that the running year's icon, which pulses, stands under the text's digit.
#pragma once

#include <vector>

#include "engine/object/object.h"

namespace ember {

class Label;
class Rect;

class YearShowUi : public Component {
 public:
  // The step to the next year is seen and heard, any other is made at once. Without a sequence of years the strip stays
  // hidden.
  void UpdateUi(int realRound);
  bool IsShown() const { return !kinds_.empty(); }

  EMBER_FIELDS(viewport, content, itemTemplate, yearTxt)

  Ref<Rect> viewport;
  Ref<Rect> content;       // holds year, link, year, ...
  Ref<Rect> itemTemplate;  // a picture, as wide as a year
  Ref<Label> yearTxt;

 private:
  void Build();
  // Gives the middle of the running year's item, in the content.
  float ShowItems();
  void Pulse(Ref<Object> icon);
  float PointerX() const;

  std::vector<int> kinds_;  // of the years
  int displayedRound_ = 1;
  Ref<Object> pulsingIcon_;
};

}  // namespace ember
