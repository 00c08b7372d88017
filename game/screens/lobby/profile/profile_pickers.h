// The profile's two pickers. Each builds its cards anew when it opens, and keeps its choice until it closes.
#pragma once

#include <functional>

#include "engine/ui/button.h"
#include "engine/ui/image.h"
#include "engine/ui/label.h"

namespace ember {

// The part Hearts with its bar.
struct IntimacyWidgets {
  Ref<Object> herostraobjSet, herostraobj;
  Ref<Image> exp_Image;

  void Show(int followerId) const;

  EMBER_FIELDS(herostraobjSet, herostraobj, exp_Image)
};

// Told the chosen id when the player confirms.
using Confirmed = std::function<void(int id)>;

struct KingPicker {
  void Open(Confirmed confirmed) const;

  Ref<Object> self, kingGrid, kingCardObj;
  Ref<Button> close_Button, queding_Button;
  Ref<Label> king_name_Text, version_Text, Id_text;
  Ref<Image> guowang_img;

  void Fields(auto& v) {
    v(".", self);
    EMBER_VISIT(v, kingGrid, kingCardObj, close_Button, queding_Button, king_name_Text, version_Text, Id_text,
                guowang_img);
  }
};

struct FollowerPicker {
  // Whoever is due by the campaign and has not joined yet, joins now.
  void Open(Confirmed confirmed) const;
  void ShowChosen(int followerId) const;

  Ref<Object> self, suicongView_Content, suicongCardObj;
  Ref<Button> close_Button, queding_Button;
  Ref<Label> Skillname_Text, Skill_Text;
  Ref<Image> suicong_skillicon;

  void Fields(auto& v) {
    v(".", self);
    EMBER_VISIT(v, suicongView_Content, suicongCardObj, close_Button, queding_Button, Skillname_Text, Skill_Text,
                suicong_skillicon);
  }
};

}  // namespace ember
