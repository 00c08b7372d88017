// Rows of the tables of currencies, equipment and its boxes.
#pragma once

#include <string>

#include "game/data/equip_add_type.h"

namespace ember {

// A currency (11 to 20) or a kind of equipment (slot * 100 + number).
struct Item {
  int ID = 0;
  std::string Name;
  int Quality = 0;  // also the number of attributes that a piece rolls
  std::string Icon;
  int Type = 0;            // the slot, 1 to 6; 0 for a currency
  std::string PowerLimit;  // the EquipAddType values that it may roll, joined by "|"; repeats weigh more
  std::string EquipSkill;  // the skills that it may carry, joined by "|"

  template <class V>
  void Fields(V& v) {
    v("ID", ID);
    v("Name", Name);
    v("Quality", Quality);
    v("Icon", Icon);
    v("Type", Type);
    v("PowerLimit", PowerLimit);
    v("EquipSkill", EquipSkill);
  }
};

// An attribute that a piece can roll.
struct EquipRand {
  int RandId = 0;
  EquipAddType Type{};
  int Lv10 = 0, Lv20 = 0, Lv30 = 0, Lv40 = 0, Lv50 = 0;  // its value in each band of ten item levels
  int XiShu = 0;                                         // divides the value
  int NumValue = 0;                                      // its weight in scores and power

  template <class V>
  void Fields(V& v) {
    v("RandId", RandId);
    v("Type", Type);
    v("Lv10", Lv10);
    v("Lv20", Lv20);
    v("Lv30", Lv30);
    v("Lv40", Lv40);
    v("Lv50", Lv50);
    v("XiShu", XiShu);
    v("NumValue", NumValue);
  }
};

struct BoxReward {
  int BoxId = 0;
  std::string boxName;
  std::string Icon;
  int Price = 0;
  int BoxPercent = 0;
  std::string EquipPercent;  // weights of the qualities from 1, joined by "|"
  std::string StarPercent;   // weights of the stars from 0
  int BoxExp = 0;

  template <class V>
  void Fields(V& v) {
    v("BoxId", BoxId);
    v("boxName", boxName);
    v("Icon", Icon);
    v("Price", Price);
    v("BoxPercent", BoxPercent);
    v("EquipPercent", EquipPercent);
    v("StarPercent", StarPercent);
    v("BoxExp", BoxExp);
  }
};

// What the smithy offers at one of its levels.
struct EquipShop {
  int ShopId = 0;
  int ShopLv = 0;
  int BoxLv = 0;
  int Box1 = 0, Box2 = 0, Box3 = 0;

  template <class V>
  void Fields(V& v) {
    v("ShopId", ShopId);
    v("ShopLv", ShopLv);
    v("BoxLv", BoxLv);
    v("Box1", Box1);
    v("Box2", Box2);
    v("Box3", Box3);
  }
};

}  // namespace ember
