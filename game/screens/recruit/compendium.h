// The camp's list of all troops that can be recruited, owned or not, by pool. Each leads to its detail, where an owned
// one is upgraded.
#pragma once

#include "engine/ui/scroll_view.h"
#include "game/data/tables/all_config_controller.h"
#include "game/screens/army/troop_detail.h"

namespace ember {

struct CompendiumItem {
  Ref<Object> self, lock, levelRow;
  Ref<Image> img_hero_Image, Gray_hero_Image, pinzhi_Image, zhiyeImg, exp_Image;
  Ref<Label> TroopsName_Text, TroopsLv_Text, LeaderNum_Text, exp_num_Text;
  Ref<Button> ClickTroops_Button;

  void Fields(auto& v) {
    v(".", self);
    EMBER_VISIT(v, lock, levelRow, img_hero_Image, Gray_hero_Image, pinzhi_Image, zhiyeImg, exp_Image, TroopsName_Text,
                TroopsLv_Text, LeaderNum_Text, exp_num_Text, ClickTroops_Button);
  }
};

// The troop detail, and the two texts that only the compendium's has.
struct CompendiumDetail {
  Ref<TroopDetail> panel;
  Ref<Label> nongchangroleNum, roleNumText;

  void Fields(auto& v) {
    v(".", panel);
    EMBER_VISIT(v, nongchangroleNum, roleNumText);
  }
};

struct CompendiumWidgets {
  Ref<Object> self, TroopsList;
  Ref<Button> closeBtn;
  Ref<Toggle> all_Toggle, low_Toggle, middle_Toggle, high_Toggle;
  Ref<ScrollView> troopScroll;
  CompendiumItem Troopsitem;
  CompendiumDetail Infopart;

  void Fields(auto& v) {
    v(".", self);
    EMBER_VISIT(v, TroopsList, closeBtn, all_Toggle, low_Toggle, middle_Toggle, high_Toggle, troopScroll, Troopsitem,
                Infopart);
  }
};

// Of pool 1 to 3, or with 0 of all: the owned ones first, by falling level; then by rising leadership and quality.
Rows<Creature> CompendiumTroops(int pool);
// What a farm adds to this troop, in any of its tiers: "+1", or "1/3" for one in three.
std::string GetTroopFarmRoleNumText(const Creature& tier);

class Compendium {
 public:
  explicit Compendium(CompendiumWidgets widgets);
  // With all pools, and without a detail.
  void showTuijian();

 private:
  void ShowPool(int pool);
  void showList();

  CompendiumWidgets view_;
  int selecttype = 0;
};

}  // namespace ember
