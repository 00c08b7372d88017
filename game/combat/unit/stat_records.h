// The plain records of a unit's values. Percents are whole numbers: 20 means 20 %.
#pragma once

#include <array>
#include <map>

#include "game/combat/unit/kinds.h"
#include "game/data/tables/equip_add_type.h"

namespace ember {

// A unit whose range is above this shoots from afar.
inline constexpr float kRangedAbove = 5;
// The defence that takes off half of a physical hit.
inline constexpr int kDefenceForHalf = 602;

// One layer of values.
struct BaseHData {
  int Leader = 0;
  float Atk = 0;
  int Def = 0;
  float Ap = 0;   // spell power
  int ApDef = 0;  // magic resistance, in percent
  int Hp = 0;
  float Move = 0;
  float AtkRange = 0;
  float AtkCd = 1;  // seconds between attacks
  int Hp_P = 0;
  int Atk_P = 0;
  int AtkSpeed_P = 0;
  int Range_P = 0;  // these two are added, not percents
  int Move_P = 0;

  bool operator==(const BaseHData&) const = default;
};

// By how much the values that an arena board has stored for a unit differ from those that its layers give.
struct StoredDifference {
  float Atk = 0, Ap = 0, AtkCd = 0;
  int Hp = 0, Def = 0, ApDef = 0;

  bool operator==(const StoredDifference&) const = default;
};

// What a hero gains with a level.
struct LvUpData {
  int upLeader = 0, upHp = 0, upAtk = 0, upDef = 0, upAp = 0, upMp = 0;

  bool operator==(const LvUpData&) const = default;
};

// An effect that a unit inflicts by its hits, or on whoever hits it.
struct BuffInfo {
  BuffType buffid = BuffType::None;
  int buffDuration = 0;
  int buffPercent = 0;  // its chance
  int buffValue = 0;
  int buffValue2 = 0;

  bool operator==(const BuffInfo&) const = default;
};

// Magic that follows each of a unit's hits. There is none while skillBase is 0.
struct effectBuff {
  int skillBase = 0;
  int skillFactor = 0;
  Elementala magicSys = Elementala::Normal;
  // The slow of the ice strike.
  int hitPercent = 0;
  BuffType buffId = BuffType::None;
  int dur = 0;
  int buffBase1 = 0;
  int buffBase2 = 0;

  bool operator==(const effectBuff&) const = default;
};

// What a leader gives to its troops, and what a troop has been given.
struct TroopAddAttribute {
  std::map<int, int> troopIdDict;  // a percent for each kind of troop

  // Percents of attack, defence, spell power and hit points together.
  int troopIdAdd = 0, campAdd = 0, qiDaoAdd = 0, tuanzhanlaojiang = 0, jingyingzhanshu = 0;
  int GetAddPower() const { return troopIdAdd + campAdd + qiDaoAdd + tuanzhanlaojiang + jingyingzhanshu; }

  int atkAdd = 0, diyujiahu = 0;                // attack
  int moveAdd = 0, rangeAdd = 0;                // speed, range
  int farAtkUp = 0;                             // attack, percent
  int nearHpAdd = 0, shouzujiahu = 0;           // hit points, percent
  int allHpUp = 0, allAtkUp = 0, allDefUp = 0;  // percents, for units without equipment
  int bingxuejiahu = 0;                         // attack speed, percent
  int senlinjiahu = 0;                          // life steal, percent
  int renzujiahuP = 0, renzujiahu = 0;          // critical chance and damage
  int kezhijingying = 0;                        // damage to high tiers, tenths
  int moji = 0;                                 // chance of a random control effect
  int wanglingjiahu = 0;                        // chance of an undead to rise again
  int hpRecover = 0;                            // a second
  // Percents less damage taken; the last is from shots and areas.
  int farDamageDown = 0, nearDamageDown = 0, magicDamageDown = 0, jianshefanghu = 0;

  bool operator==(const TroopAddAttribute&) const = default;
};

// What passive skills, equipment and some timed effects give to one unit.
struct BaseSkillAttribute {
  // Values.
  int gongsutisheng = 0, kuangreBuff = 0, jixiangongsuBuff = 0;  // attack speed, percent
  int canfeiDebuff = 0, downGongsSu = 0;                         // longer between attacks, percent
  float xuruoDebuff = 0;                                         // share of attack lost
  float fashibihu = 0, upApFactor = 0;                           // shares of defence and spell power gained
  int hpRecover = 0;                                             // a second

  // The shots of an attack.
  int sanxianAtk = 0, sanshe = 0;   // three lines, and how many more
  int wutoulongAtk = 0;             // one from each head, at this percent of the damage
  int fenlie = 0, fenlieCount = 0;  // split: percent of the damage, and how many
  int ciYuanBo = 0;                 // a piercing wave besides, percent
  int aoeAtkPercent = 0;            // splash
  effectBuff shuangxiu, leiming, bingjingji, huoqiugongji, longji;

  // Damage dealt.
  int critAtkPercent = 0, critAtkHurt = 200;
  int huixinPercent = 0, huixinHurt = 0;  // heart strike
  int apCritPercent = 0;
  int damageUp = 0, dafashi = 0, shanghaiUp = 0;  // percent more: physical, magic, both
  int magicDamageUp = 0;
  int chuanTou = 0, mochuan = 0;  // penetration of defence and of magic resistance
  int mingzhong = 0;              // taken off the target's dodge
  int zhenshang = 0;              // true damage
  float hundungongji = 0;         // share of attack as true damage
  float linghundaji = 0;          // percent of the target's hit points as true damage,
  int linghundajiP = 0;           // at this chance
  int feifanyiji = 0;             // factor of the first hit on each target
  int diejiagongji = 0;           // more for each hit on the same target
  // In tenths, against: flyers, bosses, high tiers, low tiers, the living, buildings.
  int chuanci = 0, yongzhe = 0, wujuqiangzhe = 0, nvwang = 0, shengzhehuigui = 0, gongchengshu = 0;
  int xianfachaodu = 0, shenggongji = 0;  // times more, against sheep; against summons and the undead
  int sishenliandao = 0;                  // double against targets down to this percent of their hit points

  // What else a hit does.
  int xixue = 0, fashuxixue = 0;          // life steal, physical and magic
  int qibingchangqiang = 0, zhuwang = 0;  // chances of knock-back and web
  int hundunmofa = 0;                     // chance of chaos magic
  int minmie = 0;                         // the target is never reborn
  int nueduoshu = 0;                      // plunder
  int shoumingkongzhi = 0;                // hit points gained by a kill
  // No rule reads these two: such a kill pays by OnHitMarks.
  float mofajin = 0, gesongzhe = 0;
  int heizhishu = 0, heixuquId = 0, jinjiwwenshu = 0;  // dark arts: chance, creature, what is added to its id

  // Damage taken.
  int dodge = 0, gedang = 0;              // chances to dodge and to block a physical hit
  int yuzhiweilai = 0, zhinengfenxi = 0;  // chances to evade any hit, and an area's
  int wukang = 0, longjiashu = 0;         // percent less physical damage: all, from afar
  int fanshang = 0;                       // percent reflected
  int renxing = 0;                        // percent shorter control and debuffs
  int chongsheng = 0;                     // reborn with this percent of hit points
  int tianshizhili = 0;                   // how many friends it may still save

  // Casts.
  int magicAddTime = 0;              // seconds more for buffs and summons
  int mofachilun = 0, zhihuiyu = 0;  // shorter cooldowns: percent, seconds
  int shengqianghua = 0, ziranwuyu = 0, nvlei = 0, mofajiazu = 0, chuangyuezhe = 0, xueguo = 0;
  int zhaohuanzhili = 0, zhaohuandashi = 0, zhaohuanmiwen = 0, zhaohuanqiyue = 0;  // strength, tier, time, count
  std::array<int, 2> jingshenli{};
  int gulonghun = 0, duilijingjie = 0, xinzhijicheng = 0;

  // The run.
  int xunbaozhe = 0, caifushu = 0, jingjixue = 0, maoxianjia = 0, buchaqian = 0, tiancishenbing = 0;
  float jijiushu = 0;
  int feixingmofa = 0;

  bool operator==(const BaseSkillAttribute&) const = default;
};

// Sums of a hero's equipment; a kind that is missing counts 0.
using EquipValues = std::map<EquipAddType, float>;

}  // namespace ember
