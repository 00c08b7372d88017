#pragma once

namespace ember {

// What an attribute of equipment raises. The tables hold the numbers.
enum class EquipAddType {
  HeroHp = 1,
  HeroAtk,
  HeroDef,
  HeroAp,
  Move,
  AtkRange,
  AtkCd,
  WuKang,  // physical resistance
  DamageUp,
  MagicDamageUp,
  ApDef,
  CritAtkP,
  CirtHurt,
  HeroWuliXixue,  // life steal
  ChuanTou,       // defence ignored
  RenXing,        // toughness
  MoChuang,       // magic resistance ignored
  Dodge,
  MingZhong,  // accuracy
  Fanshang,   // damage reflected
  ZhenShang,  // true damage
  TroopsHp,
  TroopsAtk,
  TroopsDef,
  HeroHpRecover,
  TroopHpRecover,
};

// The values run from 1 to this.
inline constexpr int kEquipAddTypes = static_cast<int>(EquipAddType::TroopHpRecover);

}  // namespace ember
