// One troop: its three tiers at its level, its cards, and the button that buys the next level. A level that begins a
// new tier is previewed first and celebrated afterwards. In templates: the part TroopDetail of
// content/parts/troop_detail.xml.
#pragma once

#include <array>
#include <functional>

#include "engine/time/task.h"
#include "game/framework/ui_tools.h"
#include "game/framework/widgets/troop_stats.h"

namespace ember {

// The cards that the player holds against those that the next level needs; at the highest level a full bar.
void ShowTroopCards(Image& bar, Label& text, int troopId);

class TroopDetail : public Component {
 public:
  // By the id of its first tier. A troop that is not owned has no button.
  void Open(int troopId, std::function<void()> redrawAfterUpgrade);

  void OnCreated() override;

  GrowthColours colours;
  std::function<void(const Creature& tier)> onTierShown;  // for what a screen has added to the part

 private:
  static constexpr int kTiers = 3;

  struct Preview {
    Ref<Label> nameText, lv_before_Text, lv_up_Text, atk_Text, upatk_Text, hp_Text, uphp_Text, def_Text, updef_Text;
    Ref<Label> jinjie_resnum_Text, jinjie_buduinum_Text;
    Ref<Image> beforeIcon, troopicon, jinjie_budui_Image, cardFrame;
    Ref<Object> icon_star;
    Ref<Button> upbtn;

    EMBER_FIELDS(nameText, lv_before_Text, lv_up_Text, atk_Text, upatk_Text, hp_Text, uphp_Text, def_Text, updef_Text,
                 jinjie_resnum_Text, jinjie_buduinum_Text, beforeIcon, troopicon, jinjie_budui_Image, cardFrame,
                 icon_star, upbtn)
  };
  struct Keys {
    Ref<Label> Hero_Name_Text, LV_Text, LeaderNum_Text, exp_num_Text, Name1, Name2, Name3, upLabel, upGoldCostText;
    Ref<Image> HeroInfo_camp, exp_Image;
    Ref<Toggle> one_Toggle, two_Toggle, three_Toggle;
    Ref<Button> upbtn;
    Ref<Object> info_icongo, stats, Gold, uppanel, TroopUpAnimator;

    EMBER_FIELDS(Hero_Name_Text, LV_Text, LeaderNum_Text, exp_num_Text, Name1, Name2, Name3, upLabel, upGoldCostText,
                 HeroInfo_camp, exp_Image, one_Toggle, two_Toggle, three_Toggle, upbtn, info_icongo, stats, Gold,
                 uppanel, TroopUpAnimator)
  };

  std::array<Ref<Toggle>, kTiers> TierSwitches() const;
  int Level() const;
  void showBuduiInfo();
  void showinfo(int tierId) const;
  void ShowUpgradeButton() const;
  void showUpPanel() const;
  static Task<> Upgrade(Ref<TroopDetail> panel);
  void ShowUpgrade();
  void PlayTroopLevelUpVfx() const;

  Keys keys_;
  Preview preview_;
  int troopsid = 0;
  std::function<void()> redrawAfterUpgrade_;
};

}  // namespace ember
