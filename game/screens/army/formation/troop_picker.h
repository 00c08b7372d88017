// The overlay in which the troop of one slot is chosen: the owned troops that stand in no other slot, and beside them
// the values of the highlighted one.
#pragma once

#include <functional>

#include "game/framework/ui_tools.h"

namespace ember {

struct TroopPicker {
  // `troopsID` is highlighted, or none for 0.
  void SelectFrameArms(int formationId, int formationIndex, int troopsID);
  // The same slot and the same highlight, with the troops as they are now.
  void Redraw();

  void Fields(auto& v) {
    v(".", root);
    EMBER_VISIT(v, SelectTroopsTransForm, HeroNotToPlayObj, TroopsInfo, stats, chooseHint, Hero_name_Text, SelectOkBtn,
                UpButtonBtn);
  }

  Ref<Object> root, SelectTroopsTransForm, HeroNotToPlayObj, TroopsInfo, stats, chooseHint;
  Ref<Label> Hero_name_Text;
  Ref<Button> SelectOkBtn, UpButtonBtn;

  int slot = 0;
  int ShowBaesTroopid = 0;  // the highlighted troop

 private:
  void Highlight(int troopId, Ref<Object> mark);
  void showBuduiinfo() const;

  int formationId_ = 0;
  Ref<Object> highlightedMark_;
};

}  // namespace ember
