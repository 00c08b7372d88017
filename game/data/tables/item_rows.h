// Rows of the tables of currencies, equipment and its boxes.
#pragma once

#include <string>

#include "engine/base/fields.h"
#include "game/data/tables/equip_add_type.h"

namespace ember {

inline constexpr int kEquipTypes = 6;  // the slots of a hero
inline constexpr int kHighestItemLevel = 50;
inline constexpr int kMostItemStars = 5;

// A currency (11 to 20) or a kind of equipment (slot * 100 + number).
struct Item {
  int ID = 0;
  std::string Name;
  int Quality = 0;  // also the number of attributes that a piece rolls
  std::string Icon;
  int Type = 0;            // the slot, 1 to 6; 0 for a currency
  std::string PowerLimit;  // the EquipAddType values that it may roll, joined by "|"; repeats weigh more
  std::string EquipSkill;  // the skills that it may carry, joined by "|"

  EMBER_FIELDS(ID, Name, Quality, Icon, Type, PowerLimit, EquipSkill)
};

// An attribute that a piece can roll.
struct EquipRand {
  int RandId = 0;
  EquipAddType Type{};
  int Lv10 = 0, Lv20 = 0, Lv30 = 0, Lv40 = 0, Lv50 = 0;  // its value in each band of ten item levels
  int XiShu = 0;                                         // divides the value
  int NumValue = 0;                                      // its weight in scores and power

  EMBER_FIELDS(RandId, Type, Lv10, Lv20, Lv30, Lv40, Lv50, XiShu, NumValue)
};

struct BoxReward {
  int BoxId = 0;
  std::string boxName;
  std::string Icon;
  int Price = 0;
  int BoxPercent = 0;        // nobody reads it
  std::string EquipPercent;  // weights of the qualities from 1, joined by "|"
  std::string StarPercent;   // weights of the stars from 0
  int BoxExp = 0;            // nobody reads it

  EMBER_FIELDS(BoxId, boxName, Icon, Price, BoxPercent, EquipPercent, StarPercent, BoxExp)
};

// What the smithy offers at one of its levels.
struct EquipShop {
  int ShopId = 0;
  int ShopLv = 0;
  int BoxLv = 0;
  int Box1 = 0, Box2 = 0, Box3 = 0;

  EMBER_FIELDS(ShopId, ShopLv, BoxLv, Box1, Box2, Box3)
};

}  // namespace ember
