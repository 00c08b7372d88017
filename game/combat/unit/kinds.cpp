/*
 * Turns a buff type into its name by using the type's number as the position in a fixed table. The
 * table and the enumeration are tied together by order alone, so a change to one has to be made in
 * the other at the same place.
 */
#include "game/combat/unit/kinds.h"

#include <array>

namespace ember {

// BuffStun has number 3 and so reads the fourth entry. Swapping two entries would compile and
// return wrong names. The array has kBuffTypeCount places: with more names than that it does not
// compile, with fewer the last places are silently empty. A new type therefore needs its name here
// and a higher count. The views point to string literals, so callers may keep them for as long as
// they like.
std::string_view NameOf(BuffType type) {
  static constexpr std::array<std::string_view, kBuffTypeCount> kNames = {"None",
                                                                          "BuffUpLevel",
                                                                          "BuffWuDi",
                                                                          "BuffStun",
                                                                          "BuffAddAtkDef",
                                                                          "BuffSilence",
                                                                          "BuffUpDef",
                                                                          "BuffDownMove",
                                                                          "BuffUpAp",
                                                                          "BuffPoison",
                                                                          "BuffUpMove",
                                                                          "BuffUpAtk",
                                                                          "BuffDownAtkRange",
                                                                          "BuffUpHeroApAtk",
                                                                          "BuffDownAtk",
                                                                          "BuffChanrao",
                                                                          "BuffDownDef",
                                                                          "BuffUpKuangRe",
                                                                          "BuffKongJu",
                                                                          "BuffMeiHuo",
                                                                          "BuffBianShen",
                                                                          "BuffBianYang",
                                                                          "BuffFuhuo",
                                                                          "BuffMaBi",
                                                                          "BuffUpJiXianGongSu",
                                                                          "BuffUpHpAtk",
                                                                          "BuffDownAtkCd",
                                                                          "BuffDownAtkPer",
                                                                          "BuffBig",
                                                                          "BuffXinLinZhiHuo",
                                                                          "BuffHeartControl",
                                                                          "BuffHuDun",
                                                                          "BuffDownGongSu"};
  // The cast is unsigned, so a negative number becomes a huge one and a single comparison covers
  // both ends: 32 gives "BuffDownGongSu", while 33 and -1 give an empty name. This matters for
  // numbers that were cast to the type without a check.
  const auto index = static_cast<size_t>(type);
  return index < kNames.size() ? kNames[index] : "";
}

}  // namespace ember
