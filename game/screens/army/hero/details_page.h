// What the details tab and the level-up tab both show of a hero: his level and his values.
#pragma once

#include "game/screens/army/hero/shown_hero.h"

namespace ember {

struct DetailsPage {
  void Show(const ShownHero& hero) const;

  Ref<Label> atk_Text, ap_Text, def_Text, Mp_Text, hp_Text, move_Text, gongsu_Text, shecheng_Text;
  Ref<Label> HeroExpNum_Text, HeroLv_Text, HeroLvMax_Text, Herobtn_HeroUp_Text;
  Ref<Image> Exp_Bar;
  Ref<Button> HeroUp_Button;

  EMBER_FIELDS(atk_Text, ap_Text, def_Text, Mp_Text, hp_Text, move_Text, gongsu_Text, shecheng_Text, HeroExpNum_Text,
               HeroLv_Text, HeroLvMax_Text, Herobtn_HeroUp_Text, Exp_Bar, HeroUp_Button)

 private:
  void ShowLevel(const ShownHero& hero) const;
  void ShowValues(const ShownHero& hero) const;
};

}  // namespace ember
