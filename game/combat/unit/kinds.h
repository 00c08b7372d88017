// The enumerations of a fight. Their numbers stand in the tables and in saved runs.
#pragma once

#include <string_view>

#include "game/data/tables/equip_add_type.h"

namespace ember {

// Blue is the player's side, on the left.
enum class BattleTeam { BlueTeam, RedTeam };

struct TagInGame {
  static constexpr const char* BlueTeam = "BlueTeam";
  static constexpr const char* RedTeam = "RedTeam";
};

constexpr BattleTeam Opposite(BattleTeam side) {
  return side == BattleTeam::BlueTeam ? BattleTeam::RedTeam : BattleTeam::BlueTeam;
}
constexpr const char* TagOf(BattleTeam side) {
  return side == BattleTeam::BlueTeam ? TagInGame::BlueTeam : TagInGame::RedTeam;
}
// Along x, towards the other side.
constexpr float MarchDirection(BattleTeam side) { return side == BattleTeam::BlueTeam ? 1 : -1; }

enum class CampTeam {
  Nature,
  HeroZhanshi,
  HeroFashi,
  HeroLingXiu,
  Renzu = 11,
  Senlin,
  Shouzu,
  Bingxue,
  Diyu,
  Wangling,
  JiXie = 18,
  Wall = 21,
  TowerDefense,  // never moves
};

enum class SummonType { normalTroops = 1, BuyTroops, Summon, DeathTroops };
enum class DamageType { PhysicalDamage, MagicDamage, TieJiangPu };
enum class AniStatus { move, idle, atk, hurt, die, skill, none };

enum class Elementala { Normal, Fire, Water, Earth, Wind, Light, Dark };
inline constexpr int kElementCount = 7;

enum class BuffType {
  None,
  BuffUpLevel,
  BuffWuDi,  // invulnerable
  BuffStun,
  BuffAddAtkDef,
  BuffSilence,
  BuffUpDef,
  BuffDownMove,
  BuffUpAp,
  BuffPoison,
  BuffUpMove,
  BuffUpAtk,
  BuffDownAtkRange,
  BuffUpHeroApAtk,
  BuffDownAtk,
  BuffChanrao,  // entangled
  BuffDownDef,
  BuffUpKuangRe,  // frenzy
  BuffKongJu,     // fear
  BuffMeiHuo,     // charm
  BuffBianShen,   // transformation
  BuffBianYang,   // sheep
  BuffFuhuo,      // revives dead troops
  BuffMaBi,       // paralysis
  BuffUpJiXianGongSu,
  BuffUpHpAtk,
  BuffDownAtkCd,
  BuffDownAtkPer,
  BuffBig,
  BuffXinLinZhiHuo,
  BuffHeartControl,  // mind control
  BuffHuDun,         // shield
  BuffDownGongSu,
};
inline constexpr int kBuffTypeCount = 33;
// Also the name of its effect template. Empty for a number that is no type.
std::string_view NameOf(BuffType type);

}  // namespace ember
