// Rows of the tables of levels and of what is met in a run.
#pragma once

#include <string>

#include "engine/base/fields.h"

namespace ember {

inline constexpr int kFirstCampaignLevel = 11;

// A level of any mode. A campaign level's id is chapter * 10 + place.
struct Migong {
  int MiGongID = 0;
  std::string Name;   // of its chapter or mode
  int LevelType = 0;  // the mode; 0 is the campaign
  std::string Story;  // of its chapter or mode
  std::string ChildLevelName;
  std::string LevelStory;
  std::string MapName;  // also its music
  std::string Icon;
  int ChaptersId = 0;  // 0 outside the campaign
  int DiffcultId = 0;  // place in the chapter, or a mode's step
  int NextLevel = 0;
  int StartCoin = 0;
  int ObstacleId = 0;
  int Nandu = 0;  // the difficulty that the player reads
  int Exp = 0;
  float Difficult = 0;    // factor of the enemies' strength
  int DiffXiShu = 0;      // percent of the enemies' attack, defence and magic
  std::string TroopLib;   // which enemies come; each mode has its own form
  std::string ThreeStar;  // two goals joined by "#"
  std::string BossLib;    // "creature+strength"; in the tower he is as strong as his floor
  std::string BossSkill;  // a skill list
  int BossMonsterNum = 0;
  std::string BossMonster;
  std::string BossReward;           // reward lists joined by "#"
  std::string BoxAndMonsterReward;  // "weight:kind:amount|..."
  std::string FirstSklillLib;       // skill ids joined by ":"
  std::string FirstStratagem;       // card ids joined by ":"
  std::string LevelSequence;        // a Migongzhanshi id for each year, joined by "|"
  int JuQingType = 0;

  EMBER_FIELDS(MiGongID, Name, LevelType, Story, ChildLevelName, LevelStory, MapName, Icon, ChaptersId, DiffcultId,
               NextLevel, StartCoin, ObstacleId, Nandu, Exp, Difficult, DiffXiShu, TroopLib, ThreeStar, BossLib,
               BossSkill, BossMonsterNum, BossMonster, BossReward, BoxAndMonsterReward, FirstSklillLib, FirstStratagem,
               LevelSequence, JuQingType)
};

// A kind of year, or of event in a run.
struct Migongzhanshi {
  int ShijianID = 0;
  std::string Name;
  int ChildID = 0, BuyPrice = 0;  // nobody reads them
  std::string EventIcon;
  std::string Music;
  int Close = 0;  // nobody reads it
  std::string Explain;

  EMBER_FIELDS(ShijianID, Name, ChildID, BuyPrice, EventIcon, Music, Close, Explain)
};

// A building or magic card.
struct Stratagem {
  int StaId = 0;
  std::string PoolName;
  int PoolId = 0;
  std::string PoolIcon;
  std::string CardName;
  std::string CardIcon;  // also a building's template
  int Kind = 0;          // 3 building, 4 magic
  int Qa = 0;            // quality
  int Price = 0;
  float CardValue1 = 0;    // its value in campaign and arena
  std::string CardValue2;  // each card has its own form
  int CardValue3 = 0;      // its value in the other modes
  std::string Detail;      // in campaign and arena
  std::string Detail1;     // in the other modes

  EMBER_FIELDS(StaId, PoolName, PoolId, PoolIcon, CardName, CardIcon, Kind, Qa, Price, CardValue1, CardValue2,
               CardValue3, Detail, Detail1)
};

// A pool is one random event: its first row tells the story, the others are the choices.
struct RougeEvent {
  int StaId = 0;
  int PoolId = 0;
  std::string PoolIcon;
  std::string CardName;
  std::string CardValue;  // the choice's effects
  std::string Detail;

  EMBER_FIELDS(StaId, PoolId, PoolIcon, CardName, CardValue, Detail)
};

// One set of skills for the bosses of an endless mode.
struct BattleWuJinPaTa {
  int WuJinID = 0;
  std::string BossSkill;

  EMBER_FIELDS(WuJinID, BossSkill)
};

// What the training ground yields in an hour while `PveId` is the next campaign level.
struct XunLianChang {
  int PveId = 0;
  int Money = 0;
  int ExpReward = 0;
  int Gem = 0;
  int EquipLevel = 0;  // of equipment that drops

  EMBER_FIELDS(PveId, Money, ExpReward, Gem, EquipLevel)
};

}  // namespace ember
