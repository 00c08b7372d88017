// The fields of a unit, by subject. StatusC is all of these together.
#pragma once

#include <array>
#include <optional>
#include <string>
#include <unordered_map>
#include <vector>

#include "engine/base/geometry.h"
#include "engine/base/ordered_map.h"
#include "engine/base/rec.h"
#include "engine/object/ref.h"
#include "game/combat/unit/stat_records.h"

namespace ember {

class StatusC;
struct Skills;

// Set by whoever makes the unit.
struct UnitIdentity {
  std::string characterName;
  std::string iconStr;
  int characterId = 0;
  int troopLeaderLv = 0;  // its tier: above 6 is high
  int quality = 0;
  int onlyId = -1;
  int myLevel = 1;
  SummonType summonType = SummonType::normalTroops;
  BattleTeam myTeam = BattleTeam::BlueTeam;
  CampTeam myCamp = CampTeam::Nature;
  int flyOrLand = 0;  // 1 flies; counts from the next SetFlyOrLand

  bool isHero = false;
  bool isBoss = false;
  bool isBuild = false;
  bool isJingYing = false;  // elite
  bool isMirrorPk = false;
  bool isPvpDefend = false;
  bool isOutGameUnit = false;  // a companion: it fights, and is never a target
  bool isAlly = false;         // escorted: the run is lost with the last one
  bool isAggress = false;
  bool isFindWay = false;
  bool isDracula = false;  // shows another figure while it moves
  bool AutoReleaseSkill = false;

  int stoneReward = 0;
  int rowIndex = 0;
  // Where a reset puts it.
  Vec3 StartPositoin{0};
  Vec3 StartAngle{0};
};

// What CalculateStatus makes the totals from, and the totals.
struct UnitValues {
  BaseHData baseHData;
  BaseHData buffHData;  // timed effects, and gains that last for the fight
  BaseHData randomEventBuffHData;
  std::optional<StoredDifference> storedDifference;  // in the arena
  BaseHData totalHData;
  int curHp = 100;
  int huDunHp = 0;  // the shield

  LvUpData lvUpData;
  std::optional<EquipValues> myEquipAddDict;  // heroes only
  int levelUpPower = 0;                       // percent
  float zhonJinTouRuPer = 0;                  // percent, bought on the board
  float geSongZheAtkAdd = 0, killApAdd = 0;   // gained by kills
  int LongTimeBeidongHpAdd = 0, LongTimeBeidongAtkAdd = 0, LongTimeBeidongDefAdd = 0, LongTimeBeidongApAdd = 0;
  float LongTimeBeidongAtkCdAdd = 0, LongTimeBeidongAtkRangeAdd = 0, LongTimeBeidongMoveAdd = 0;
  int LongTimeXueshiApAdd = 0;
  int stratagemXiXuePer = 0;
  std::array<int, kElementCount> magicUpList{};  // percent, by Elementala

  // Percents that it gives to the troops of a camp.
  int campRenZu = 0, campSenLin = 0, campShouZu = 0, campBingXue = 0, campDiYu = 0, campWangLing = 0, campJiXie = 0;
  TroopAddAttribute leaderAddTroopAttri;  // given
  TroopAddAttribute troopAddAttri;        // received
  BaseSkillAttribute baseSkillAttr;

  bool operator==(const UnitValues&) const = default;
};

// What passive skills set on the unit itself.
struct UnitTraits {
  int guangsujian = 0;      // attack speed, percent
  int zhanfa = 0;           // percent of spell power added to attack
  int tanshegongji = 0;     // bounces
  int shougezhe = 0;        // chance of a random control effect
  int cikexintiao = 0;      // its hits are never dodged, blocked, resisted or reflected
  int yilingkexing = 0;     // percent less from summons and the raised dead
  int yiruoshengqiang = 0;  // below this percent of hit points, as many percent less
  int xingzhe = 0;          // never slowed or entangled
  int shuaixin = 0;         // chance that a cast by hand starts no cooldown
  int dazhaohuanshi = 0, tuxifashi = 0, dixingdashi = 0, hebao = 0, zhanshen = 0;
  bool tulongzhe = false;  // its magic ignores resistance and immunity
  bool emobudui = false;   // its hits ignore defence
  // Immune of mind, not living, machine, undead, large, of ice, of hell.
  bool jingshenmainyi = false, feishenwu = false, jixiedanwei = false, wanglingdanwei = false, daxingdanwei = false;
  bool bingxuedanwei = false, diyudanwei = false;
  Rec<Skills> xisheng;    // cast where it dies
  Rec<Skills> diyuzhilu;  // cast where those die whom it has hit

  bool operator==(const UnitTraits&) const = default;
};

// What the rules ask about timed effects. StatusEffects sets and clears all but the first.
struct UnitConditions {
  bool backMiss = false;  // walks home, and evades everything
  bool wudi = false, silence = false, stun = false, mabi = false;
  bool isKongju = false, isMeihuo = false, isHeartControl = false, isSheep = false;
  int inChanRaoBuffs = 0;

  bool operator==(const UnitConditions&) const = default;
};

// What hits leave on the unit struck. Of each mark the last one before its death is paid.
struct HitMarks {
  std::vector<int> feifanAtkList;           // who has had its first strike, by onlyId
  std::unordered_map<int, int> diejiaDict;  // stacked hits, by onlyId

  int toBeHeiZhiJun = 0;  // chance to rise as a dark soldier
  int toBeHeiId = 0;
  Ref<StatusC> atkerHeiZhiJun;
  Vec3 toBeHeiZhiJunPos{0};
  int toBeNueDuo = 0;  // plunder
  int toBeNueDuoChance = 0;
  Ref<StatusC> toBeNueDuoAtker;
  float toBeGeSongZhe = 0;  // attack for the killer
  Ref<StatusC> toGeSongAtker;
  int toBeShouMing = 0;  // hit points for the killer
  Ref<StatusC> toShouMingAtker;
  float toBeMoFaJin = 0;  // spell power for the killer
  Ref<StatusC> toMoFaJinAtker;
  bool toBeMinMie = false;  // annihilated: never reborn
  Rec<Skills> toBeDiYuZhiLu;
  Ref<StatusC> toBeDiYuAtker;
};

}  // namespace ember
