// The overlay in which a hero is chosen for one position of a formation. It offers those who hold none.
#pragma once

#include <functional>

#include "game/framework/ui_tools.h"

namespace ember {

struct HeroPicker {
  struct Card {
    Ref<Button> HeroClick_Button;
    Ref<Image> HeroICon_Image, camp_Image;
    Ref<Label> HeroName_Text, Hero_Lv_Text;
    Ref<Object> herostraobj, Select;

    EMBER_FIELDS(HeroClick_Button, HeroICon_Image, camp_Image, HeroName_Text, Hero_Lv_Text, herostraobj, Select)
  };

  // Position 0 is the main hero's, and cannot be emptied. `place` gets the confirmed hero, or 0 to empty the position.
  void Open(int formationId, int position, std::function<void(int heroId)> place);

  void Fields(auto& v) {
    v(".", root);
    EMBER_VISIT(v, heroCardTranform, heroCardObj, nobodyLeft, SelectFrame_heroOk_Button, xiexia_Button);
  }

  Ref<Object> root, heroCardTranform, heroCardObj, nobodyLeft;
  Ref<Button> SelectFrame_heroOk_Button, xiexia_Button;

 private:
  void Choose(int heroId, Ref<Object> mark);

  int chosen_ = 0;
  Ref<Object> chosenMark_;
};

}  // namespace ember
