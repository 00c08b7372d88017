// The cards of the formation's first tab. Each shows what it is given; what its buttons do is the screen's business.
#pragma once

#include "game/framework/ui_tools.h"

namespace ember {

struct MainHeroCard {
  void Show(int heroId) const;

  Ref<Label> Hero_name_Text, Hero_Lv_Text, Leader_Text;
  Ref<Image> Hero_camp_Image, havehero_img_hero;
  Ref<Object> herostraobjSet, herostraobj;
  Ref<Button> HaveClickHero_Btn, genghuan_Button;

  EMBER_FIELDS(Hero_name_Text, Hero_Lv_Text, Leader_Text, Hero_camp_Image, havehero_img_hero, herostraobjSet,
               herostraobj, HaveClickHero_Btn, genghuan_Button)
};

struct SubHeroSlot {
  // 0 is an empty slot. A locked one hides its hero.
  void Show(int heroId, bool locked) const;

  Ref<Object> HaveHero, NotAddHero, LockHero;
  Ref<Button> Hero1_Button, Add_Hero1_Button;
  Ref<Image> HaveTroops_card;
  Ref<Label> NameText;

  EMBER_FIELDS(HaveHero, NotAddHero, LockHero, Hero1_Button, Add_Hero1_Button, HaveTroops_card, NameText)
};

struct TroopSlot {
  // 0 is an empty slot. The number of units is what this hero can lead.
  void Show(int troopId, int mainHeroId) const;

  Ref<Object> HaveHero, NotAddHero, leveup_tips;
  Ref<Button> Add_Troops_Button, Troops_Button, HaveHero_xiazhenButton_Button, HaveHero_UpButton_Button;
  Ref<Label> Hero_name_Text, Hero_Lv_Text, HaveHero_renkou_text, arms_number_Text;
  Ref<Image> HaveHero_arms_camp_Image, HaveTroops_card, pinzhi_Image;

  EMBER_FIELDS(HaveHero, NotAddHero, leveup_tips, Add_Troops_Button, Troops_Button, HaveHero_xiazhenButton_Button,
               HaveHero_UpButton_Button, Hero_name_Text, Hero_Lv_Text, HaveHero_renkou_text, arms_number_Text,
               HaveHero_arms_camp_Image, HaveTroops_card, pinzhi_Image)
};

}  // namespace ember
