// Rows of the tables of units, their skills and their growth.
#pragma once

#include <string>

#include "engine/base/fields.h"

namespace ember {

inline constexpr int kHeroIdsBelow = 200;

// A hero, a troop or a fixed object of the battlefield. A troop's id is race * 1000 + tier * 100 + kind.
struct Creature {
  int ID = 0;
  std::string Name;
  int Camp = 0;       // below 10 a hero, 11 to 18 a race, above that a fixed object
  int BuDuiLv = 0;    // a troop's tier, 0 to 2
  int IsUse = 0;      // 1: offered, drawn and met as a monster
  float CSize = 0;    // scale of the figure
  int BaseType = 0;   // 1 fights from afar, 2 from near
  int FlyOrLand = 0;  // 1 flies
  int LockLv = 0;     // the chapter from which the tavern sells a hero
  int GachaPool = 0;  // 1 to 3; 0 cannot be drawn
  int Quality = 0;
  std::string Icon;
  int Shop = 0;        // a hero's price in gems, a troop card's in a run
  int Persent = 0;     // weight in a draw
  int Leader = 0;      // a hero's leadership; what one unit of a troop takes of it
  float UpLeader = 0;  // a hero's leadership per level; a troop's people for one more unit
  int HP = 0;
  float UpHP = 0;  // each Up is the growth per level
  int Atk = 0;
  float UpAtk = 0;
  int Def = 0;
  float UpDef = 0;
  int Ap = 0;
  float UpAp = 0;
  int Mp = 0;
  float UpMp = 0;
  int Range = 0, Move = 0;  // hundredths
  int AtkCd = 0;            // tenths of a second
  std::string Skill;        // a skill list
  std::string SplashTalk;   // its line when it enters as a boss

  EMBER_FIELDS(ID, Name, Camp, BuDuiLv, IsUse, CSize, BaseType, FlyOrLand, LockLv, GachaPool, Quality, Icon, Shop,
               Persent, Leader, UpLeader, HP, UpHP, Atk, UpAtk, Def, UpDef, Ap, UpAp, Mp, UpMp, Range, Move, AtkCd,
               Skill, SplashTalk)
};

// Cards and gold that take a troop from `Level` to the next: pair 1 for quality 2, up to pair 4 for quality 5.
struct CreatureUp {
  int UpId = 0;
  int Level = 0;
  int Pool = 0;
  int NeedNum1 = 0, NeedCoin1 = 0;
  int NeedNum2 = 0, NeedCoin2 = 0;
  int NeedNum3 = 0, NeedCoin3 = 0;
  int NeedNum4 = 0, NeedCoin4 = 0;

  EMBER_FIELDS(UpId, Level, Pool, NeedNum1, NeedCoin1, NeedNum2, NeedCoin2, NeedNum3, NeedCoin3, NeedNum4, NeedCoin4)
};

// One level of a skill.
struct Skills {
  enum Kind { kActive = 1, kPassive, kAura };

  int ID = 0;
  std::string Name;
  int LimitUnit = 0;  // 0 for anyone, 1 heroes, 2 troops
  int BuyPrice = 0;   // in a run
  int Quality = 0;
  std::string Icon;  // also chooses the effect
  int PoolKind = 0;  // 1 to 4 can be learnt
  int Level = 0;
  int MaxLv = 0;
  int UseKind = 0;        // a Kind
  int GetSkillPoint = 0;  // nobody reads it
  int MagicSys = 0;       // its element
  int LearnCost = 0;      // skill points for the next level
  int Repay = 0;          // skill points that a reset gives back
  int Cooldown = 0;       // seconds
  int SpawnPlace = 0;     // 0 at the caster, else at the target
  int Range = 0;
  float AOERange = 0;
  int IsEffectByWisdom = 0;  // 2 grows with attack, else with magic power
  int SkillFactor = 0, SkillBase = 0;
  int BuffHitChance = 0;  // percent
  int BuffBase = 0, BuffBase2 = 0;
  int BuffDuration = 0;  // seconds
  int BuffID = 0;
  int ImpactType = 0;  // 0 acts on friends, else on enemies
  std::string Detail;
  std::string MaxDetail;  // that of the highest level; nobody reads it

  EMBER_FIELDS(ID, Name, LimitUnit, BuyPrice, Quality, Icon, PoolKind, Level, MaxLv, UseKind, GetSkillPoint, MagicSys,
               LearnCost, Repay, Cooldown, SpawnPlace, Range, AOERange, IsEffectByWisdom, SkillFactor, SkillBase,
               BuffHitChance, BuffBase, BuffBase2, BuffDuration, BuffID, ImpactType, Detail, MaxDetail)
};

// A bond: whoever has `SkillNum` of its children gains `DoSkill`.
struct SkillGroup {
  int ID = 0;
  int IsUse = 0;
  int DoSkill = 0;  // formations name a bond by this
  std::string Name;
  int Quality = 0;
  std::string Icon;
  int SkillNum = 0;
  std::string SkillChild;  // ids joined by "+"

  EMBER_FIELDS(ID, IsUse, DoSkill, Name, Quality, Icon, SkillNum, SkillChild)
};

// The experience that leaves a level.
struct EXP {
  int Level = 0;
  int Exp = 0;

  EMBER_FIELDS(Level, Exp)
};
using PlayerEXP = EXP;

// A follower.
struct Entourage {
  int SuiChongId = 0;
  std::string Name;
  std::string Icon;     // figure, sprite and clip
  std::string Camp;     // the race's name
  int BuffByLevel = 0;  // the skill that he gives
  std::string Story;
  int UnLock = 0;  // the campaign level that brings him

  EMBER_FIELDS(SuiChongId, Name, Icon, Camp, BuffByLevel, Story, UnLock)
};

}  // namespace ember
