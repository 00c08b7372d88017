// The play modes. Their numbers stand in the table of levels, as LevelType, and in the keys of saved runs. How each is
// played, game/level/runs/mode_rules.h says.
#pragma once

namespace ember {
namespace WanFaType {

inline constexpr int Normal = 0;   // the campaign
inline constexpr int HuanJin = 1;  // the tower
inline constexpr int WuJing = 2;   // the guard war
inline constexpr int GoldDungeon = 3;
inline constexpr int SkillDungeon = 4;
inline constexpr int ExpDungeon = 5;
inline constexpr int EquipDungeon = 6;
inline constexpr int OnlyTroop = 7;  // the daily modes: the troop of the day,
inline constexpr int OnlyBoss = 8;
inline constexpr int JiXieWuJing = 9;  // the field of endless waves
inline constexpr int OnlyBossEquip = 10;
inline constexpr int PvpFormation = 98;  // building the arena board
inline constexpr int PvpZhanGuo = 99;    // an attack in the arena

}  // namespace WanFaType

constexpr bool IsDungeonMode(int mode) { return mode >= WanFaType::GoldDungeon && mode <= WanFaType::EquipDungeon; }
constexpr bool IsArenaMode(int mode) { return mode == WanFaType::PvpFormation || mode == WanFaType::PvpZhanGuo; }

}  // namespace ember
