// The formation's third tab: the stored pool of stratagems with its cards, and the way to the chooser.
#pragma once

#include "game/framework/ui_tools.h"

namespace ember {

class StratagemChoosePanel;

struct StratagemPanel {
  // A stored pool that the table lacks is replaced by the table's first.
  void ShowPanel();

  Ref<Button> replaceButton;
  Ref<Image> StratagemIcon;
  Ref<Label> StratagemName;
  Ref<Object> cardItems;
  Ref<StratagemChoosePanel> stratagemChoosePanel;

  EMBER_FIELDS(replaceButton, StratagemIcon, StratagemName, cardItems, stratagemChoosePanel)

 private:
  void SelectPool(int poolId);
};

}  // namespace ember
