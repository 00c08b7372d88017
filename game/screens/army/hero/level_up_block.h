// The level-up tab: it pays levels from the player's pool of hero experience, and for gems gives them all back.
#pragma once

#include "game/screens/army/hero/shown_hero.h"

namespace ember {

struct LevelUpBlock {
  // `rose` follows the redrawing when he has gained a level.
  void OpenLevelUp(const ShownHero& hero, std::function<void()> rose) const;

  Ref<Label> ExpcoinNum_Text;
  Ref<Image> expFrame, iconimg;
  Ref<Button> upbtn, yijianshengji_btn, gem_xilian_btn;

  EMBER_FIELDS(ExpcoinNum_Text, expFrame, iconimg, upbtn, yijianshengji_btn, gem_xilian_btn)
};

}  // namespace ember
