// The events that act on the hero's army. All but the shrine of revival are used up by their one use.
#pragma once

#include "engine/base/ordered_map.h"
#include "engine/ui/image.h"
#include "game/hud/events/panel_stage.h"

namespace ember {

struct Creature;
struct RunTroop;

// The part TroopPortrait.
struct TroopPortrait {
  void Show(const Creature& troop, int level) const;

  EMBER_FIELDS(bg_allIcon, camp_Image, pinzhi_Image, nametext, Hero_Lv_Text)

  Ref<Image> bg_allIcon, camp_Image, pinzhi_Image;
  Ref<Label> nametext, Hero_Lv_Text;
};

// Healing, and the way back by a floor: a picture and one button.
struct BlessingPanel : VisitPanel {
  void Fill() override;

  void Fields(auto& v) {
    VisitPanel::Fields(v);
    EMBER_VISIT(v, EventIcon, OkBtn);
  }

  Ref<Image> EventIcon;
  Ref<Button> OkBtn;

 private:
  void Accept() const;
};

struct MirrorDuelPanel : VisitPanel {
  void Fill() override;

  void Fields(auto& v) {
    VisitPanel::Fields(v);
    EMBER_VISIT(v, HeroIcon, camp_Image, nametext, Hero_Lv_Text, OkBtn);
  }

  Ref<Image> HeroIcon, camp_Image;
  Ref<Label> nametext, Hero_Lv_Text;
  Ref<Button> OkBtn;
};

// The part TroopWindow: up to three troops side by side.
struct TroopListPanel : VisitPanel {
  void Fields(auto& v) {
    VisitPanel::Fields(v);
    EMBER_VISIT(v, Grid, ItemSK, noTroops);
  }

  Ref<Object> Grid, ItemSK, noTroops;

 protected:
  void KeepRows(size_t count) const;
};

struct TroopPurchasePanel : TroopListPanel {
  void Fill() override;
};

struct TroopDuelPanel : TroopListPanel {
  void Fill() override;
};

struct RevivalPanel : TroopListPanel {
  void Fill() override;
  void OnCloseButton() override;

  OrderedMap<int, int> fuhuoTroop;  // paid for, by troop; they rise when the close button is used

 private:
  void ShowRow(Object& object, const RunTroop& slot);
  void BuyBack(int baseTroopId, int soldiers, int price);
};

// How many soldiers of this leadership a bought troop has in a run of that much.
int BoughtSoldiers(int runLeadership, int leader);
// The slots of the run's formation that hold a troop.
std::vector<RunTroop> TroopsInFormation();

}  // namespace ember
