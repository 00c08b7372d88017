// The records that only the player model holds. Those that also travel in messages: game/data/player_records.h.
#pragma once

#include <cstdint>
#include <string>
#include <vector>

#include "game/data/player_records.h"

namespace ember {

// Each ...MaxLevel is the id of the next level to beat in its mode.
struct PlayerBaseData {
  int64_t userid = 0;
  std::string nickName;
  int PlayerLevel = 0;
  int PlayerExp = 0;
  int portrait = 0;
  int money = 0;
  int crystal = 0;  // gems
  int energy = 0;
  int EquipGoin = 0;  // equipment currency
  int skillPoint = 0;
  int ExpGoin = 0;   // experience for heroes
  int SuiChong = 0;  // the follower
  int pveMaxLevel = 0;
  int BattleMoneyMaxLevel = 0;
  int BattleSkillMaxLevel = 0;
  int BattleExpMaxLevel = 0;
  int BattleEquipMaxLevel = 0;
  int WujinShouhuMaxLevel = 0;  // guard war
  int WujinPataMaxLevel = 0;    // endless tower

  EMBER_FIELDS(userid, nickName, PlayerLevel, PlayerExp, portrait, money, crystal, energy, EquipGoin, skillPoint,
               ExpGoin, SuiChong, pveMaxLevel, BattleMoneyMaxLevel, BattleSkillMaxLevel, BattleExpMaxLevel,
               BattleEquipMaxLevel, WujinShouhuMaxLevel, WujinPataMaxLevel)
};

// A numbered piece of progress: a text and a number, whose meaning goes by the id.
struct PlayerOneEventData {
  int OneEventId = 0;
  std::string EventStr;
  int Extend = 0;
};

namespace OneEventEnums {

inline constexpr int newPlayerGuide = 1;      // the tutorial's state
inline constexpr int ShouhuModelTongGuo = 2;  // best score of the guard war
inline constexpr int ThreeStarPass = 3;       // a mark for each campaign level
inline constexpr int RuchangjuanNum = 4;      // entry tickets
inline constexpr int Xunlianchang = 5;        // training ground
inline constexpr int DeliayTask = 6;          // daily missions
inline constexpr int CommonTask = 7;          // chapter missions, and the group that is shown
inline constexpr int AchievementTask = 8;
inline constexpr int SuiCongList = 9;    // followers
inline constexpr int QianDaoTimes = 10;  // sign-in
inline constexpr int PortraitList = 12;
inline constexpr int ExchangeCode = 13;   // gift codes that were redeemed
inline constexpr int WujinPataDate = 14;  // best score of the endless tower
inline constexpr int JiJinData = 16;      // growth fund
inline constexpr int YuekaData = 17;      // month cards
inline constexpr int PlayerPVPData = 18;  // arena tickets
inline constexpr int PVEKunNan = 19;      // the hard campaign's marks and next level
inline constexpr int RMBGETData = 20;     // welcome track
inline constexpr int GuoQingData = 21;    // autumn festival
inline constexpr int ChunjieData = 22;    // spring festival
inline constexpr int ShopBuduiData = 23;  // troop packs
inline constexpr int HuodongData = 24;    // attempts left in the daily modes
inline constexpr int ZhuxianJJData = 25;  // chapter fund
inline constexpr int ZhaomuJJData = 26;   // recruitment fund
inline constexpr int ZhucheTime = 28;     // the first day of play
inline constexpr int killRewnuData = 29;  // bosses (text) and monsters (number) killed

}  // namespace OneEventEnums

// An opponent in the arena.
struct FightInfo {
  std::vector<Rec<PlayerHeroData>> heroList;
  std::vector<Rec<PlayerBuduiData>> troopsList;
  std::string NickName;
  int Power = 0;
  int Rank = 0;
  std::string Formation3;  // the snapshot of his board
};

}  // namespace ember
