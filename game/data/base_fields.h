// Most replies carry only some numbers of the base record; the service fills and the player model takes the same ones.
#pragma once

#include <span>

#include "game/data/player_records.h"

namespace ember {

using BaseField = int PlayerBaseDataServer::*;
using BaseFields = std::span<const BaseField>;

namespace CarriedFields {

using Base = PlayerBaseDataServer;
inline constexpr BaseField kGoldAndGems[] = {&Base::money, &Base::crystal};
inline constexpr BaseField kHeroExperience[] = {&Base::expGoin};
inline constexpr BaseField kSkillPointsAndEnergy[] = {&Base::skillPoint, &Base::energy};
inline constexpr BaseField kIcons[] = {&Base::portrait, &Base::suiChong};
inline constexpr BaseField kDayRefresh[] = {&Base::energy, &Base::crystal};
inline constexpr BaseField kGiftCode[] = {&Base::money,  &Base::crystal,     &Base::skillPoint, &Base::equipGoin,
                                          &Base::energy, &Base::playerLevel, &Base::playerExp};
inline constexpr BaseField kAward[] = {&Base::playerLevel,
                                       &Base::playerExp,
                                       &Base::money,
                                       &Base::crystal,
                                       &Base::energy,
                                       &Base::equipGoin,
                                       &Base::skillPoint,
                                       &Base::expGoin,
                                       &Base::pveMaxLevel,
                                       &Base::battleMoneyMaxLevel,
                                       &Base::battleSkillMaxLevel,
                                       &Base::battleExpMaxLevel,
                                       &Base::battleEquipMaxLevel,
                                       &Base::wujinShouhuMaxLevel,
                                       &Base::wujinPataMaxLevel};

}  // namespace CarriedFields

// One number of the base record: in a message, and in another of its forms.
template <class Form>
struct BaseTwin {
  BaseField carried;
  int Form::* own;
};

}  // namespace ember
