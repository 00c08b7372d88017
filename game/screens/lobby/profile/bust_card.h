// A portrait or a follower in a picker: the part BustCard of content/parts/lobby.xml.
#pragma once

#include <string>

#include "engine/ui/button.h"
#include "engine/ui/image.h"
#include "engine/ui/label.h"

namespace ember {

struct BustCard {
  // A copy of `original` at the end of the grid.
  static BustCard Add(Ref<Object> grid, Ref<Object> original, const std::string& name, const std::string& icon);
  // The text says how to get it; the empty one unlocks the card.
  void ShowLock(const std::string& text) const;
  // The others of its grid lose their marks.
  void MarkAsChosen() const;

  Ref<Object> self, lock;
  Ref<Image> img_hero_Image, gray_hero_Image;
  Ref<Label> heroName_Text, lock_Text;
  Ref<Button> heroClick_Button;

  void Fields(auto& v) {
    v(".", self);
    EMBER_VISIT(v, lock, img_hero_Image, gray_hero_Image, heroName_Text, lock_Text, heroClick_Button);
  }
};

}  // namespace ember
