// Units that come in the middle of a fight: creatures, raised dead, mirror images and floating hearts. All fight for
// the side of their maker.
#include <algorithm>

#include "engine/base/log.h"
#include "game/combat/ai/ai_friend.h"
#include "game/combat/ai/ai_set.h"
#include "game/combat/look/vfx.h"
#include "game/combat/skills/skill_window.h"
#include "game/combat/unit/percent.h"
#include "game/data/tables/all_config_controller.h"
#include "game/level/runs/temp_data_save.h"
#include "game/level/units/level_links.h"
#include "game/level/units/spawn_player.h"
#include "game/level/units/troop_rules.h"
#include "game/level/units/unit_manager.h"

namespace ember {
namespace {

// The double of the hero has 160 percent of his base values: an attack of 50 becomes 80.
constexpr int kMirrorMatchPercent = 160;
// Atk and Ap are left out because each heart gets them from its maker; the rest is the same
// whoever makes it.
constexpr BaseHData kHeartValues{.ApDef = 100, .Hp = 100, .Move = 7, .AtkRange = 7};
// In seconds; a heart may outlast its owner by about this long.
constexpr float kHeartWatchPeriod = 0.1f;

bool IsLeft(const StatusC& unit) { return unit.myTeam == BattleTeam::BlueTeam; }

// Without the percents of `own`.
BaseHData ShareOf(const BaseHData& own, int percent) {
  // Attack and defence never fall below 1: an Atk of 1 at 50 percent would be 0.5 and is raised to
  // 1. Health has no such floor, and speed, range and cooldown are not scaled.
  return {.Atk = std::max(own.Atk * percent / 100, 1.f),
          .Def = std::max(PercentOf(own.Def, percent), 1),
          .Ap = std::max(own.Ap * percent / 100, 1.f),
          .ApDef = std::max(PercentOf(own.ApDef, percent), 1),
          .Hp = PercentOf(own.Hp, percent),
          .Move = own.Move,
          .AtkRange = own.AtkRange,
          .AtkCd = own.AtkCd};
}

Template FigureOf(const StatusC& unit) {
  return unit.isHero ? TempDataSave::GetGridBattleHeroPrefab(Tables().GetBaseCreatureDataByID(unit.characterId))
                     : TempDataSave::GetUnitPrefab(unit.iconStr, unit.characterId);
}

// Comes after all that changes attributes, since health is filled from the total just calculated.
void Finish(StatusC& unit) {
  unit.CalculateStatus();
  unit.curHp = unit.totalHData.Hp;
}

}  // namespace

// Values, skills and bonuses come first, so that Finish counts them all. The unit is registered
// last, when it is ready to fight.
StatusC& SpawnPlayerC::MakeSummon(StatusC& caster, const Rec<Creature>& creature, Vec3 place, float strength,
                                  SummonType type) {
  const Template figure = TempDataSave::GetUnitPrefab(creature->Icon, creature->ID);
  StatusC& unit = BaseSpawnOneMonster(place, kUnturned, figure, IsLeft(caster), false, creature->CSize);
  unit.Owner().SetName("Summon_" + creature->Icon);
  unit.summonType = type;
  JustSetMoBaseData(unit, creature, true, strength, 1);
  unit.skillWindow->InitCreatureSkill(unit, creature->Skill);
  TroopAddAttriDo(caster, unit);
  // Only summons of the left side get the team's bonuses, and only in a card fight.
  if (IsLeft(unit) && Battle().inCardFight) ApplyTeamBonuses(unit);
  Finish(unit);
  // The spawn has switched on AIfriendC for the blue side; a summon of either side is to act
  // through AIsetC.
  LetFight(unit);
  unitManager->RegisterBattleSummon(unit, IsLeft(unit), Battle().isGameStart);
  return unit;
}

// A lifetime of 0 or less sets no limit. A count of 0 gives an empty list.
UnitList SpawnPlayerC::SummonCreature(StatusC& caster, Vec3 center, int creatureId, int count, float strength,
                                      float lifetime) {
  LogMessage("召唤怪物ID：<color=red>{}</color>，数量<color=red>{}</color>,强度<color=red>{}</color>", creatureId,
             count, strength);
  const Rec<Creature> creature = Tables().GetBaseCreatureDataByID(creatureId);
  UnitList summons;
  for (const Vec3 place : CalSumPosList(center, count)) {
    summons.push_back(MakeSummon(caster, creature, place, strength, SummonType::Summon));
    if (lifetime > 0) summons.back()->LimitLife(lifetime);
  }
  return summons;
}

void SpawnPlayerC::SpawnHeiZhiJun(StatusC& dead, StatusC& caster) {
  // With an Ap of 150 and a factor of 1 this is 2 * 150 / 100 + 1 = 4.
  const float strength = 2 * caster.totalHData.Ap * caster.MagicFactor(Elementala::Dark) / 100 + 1;
  // Place and creature are read from the dead unit, so both must have been set on it before.
  SummonHeiZhiJun(caster, dead.toBeHeiZhiJunPos, dead.toBeHeiId, 1, strength, {});
}

// All stand at the same place, unlike those of SummonCreature, which are spread out.
void SpawnPlayerC::SummonHeiZhiJun(StatusC& caster, Vec3 place, int creatureId, int count, float strength,
                                   const SoldierHps& hps) {
  const Rec<Creature> creature = Tables().GetBaseCreatureDataByID(creatureId);
  for (int i = 0; i < count; ++i) {
    StatusC& unit = MakeSummon(caster, creature, place, strength, SummonType::DeathTroops);
    // After MakeSummon, which fills the health. Units beyond the end of `hps` stay at full health.
    if (i < std::ssize(hps)) StartHurt(unit, hps[i]);
  }
}

// Copies who the unit is but gives it an onlyId of its own. Callers set base values and flyOrLand
// before this and call Finish after it, as the original's bonuses are added here.
void SpawnPlayerC::TakeAfter(StatusC& unit, const StatusC& original) {
  unit.summonType = SummonType::Summon;
  unit.characterId = original.characterId;
  unit.quality = original.quality;
  unit.myCamp = original.myCamp;
  unit.onlyId = GetOnlyId();
  unit.levelUpPower = original.levelUpPower;
  unit.SetFlyOrLand();
  TroopAddAttriDo(original, unit);
}

// There is no LetFight here, so the image keeps the decider of its side: AIfriendC on the blue,
// AIsetC on the red.
StatusC& SpawnPlayerC::MakeImage(StatusC& original, BattleTeam side, Vec3 place, int percent) {
  StatusC& image = BaseSpawnOneMonster(place, kUnturned, FigureOf(original), side == BattleTeam::BlueTeam, true, 1);
  image.Owner().SetName("SummonBlack_" + original.iconStr);
  image.Owner().SetLocalScale(Vec3(unitSize));
  image.flyOrLand = original.flyOrLand;
  // The share is of the base values alone; bonuses are added on top by TakeAfter and counted in
  // Finish.
  image.baseHData = ShareOf(original.baseHData, percent);
  TakeAfter(image, original);
  JiChengSkill(image, original, false);
  Finish(image);
  // The master is the player's hero, whoever the original is.
  if (const Ref<StatusC> hero = Battle().playerStatus) image.Owner().Get<AIfriendC>()->master = hero->Owner();
  if (Battle().inCardFight) unitManager->RegisterBattleSummon(image, IsLeft(image), false);
  return image;
}

void SpawnPlayerC::SummonHuanXiang(Vec3 center, StatusC& caster, int count, int percent, float lifetime) {
  for (int i = 0; i < count; ++i) {
    // The caster's duilijingjie adds to the percentage: 40 and 10 make images of 50 percent. All
    // appear at the centre.
    MakeImage(caster, caster.myTeam, center, percent + caster.baseSkillAttr.duilijingjie).LimitLife(lifetime);
  }
}

void SpawnPlayerC::SummonPkHuanXiang(Vec3 place) {
  MakeImage(*Battle().playerStatus, BattleTeam::RedTeam, place, kMirrorMatchPercent).isMirrorPk = true;
}

// Without the figure nothing is made. A heart takes its attack from the caster's share and, only
// if he has xinzhijicheng, part of his special attacks.
void SpawnPlayerC::SummonFuYouZhiXin(Vec3 center, StatusC& caster, int count, int percent) {
  const Template figure = TempDataSave::GetHeroPerfab("FuYouZhiXinObj");
  if (!figure) return LogError("未找到浮游之心模型：Prefabs/Role_Heroes/Battle_Q/FuYouZhiXinObj");
  const BaseHData share = ShareOf(caster.baseHData, percent);
  for (const Vec3 place : CalSumPosList(center, count)) {
    StatusC& heart = BaseSpawnOneMonster(place, kUnturned, figure, IsLeft(caster), false, 1);
    heart.Owner().SetName("FuYouZhiXin_" + caster.iconStr);
    heart.isOutGameUnit = true;
    heart.flyOrLand = 1;
    heart.baseHData = kHeartValues;
    heart.baseHData.Atk = share.Atk;
    heart.baseHData.Ap = share.Ap;
    TakeAfter(heart, caster);
    if (caster.baseSkillAttr.xinzhijicheng > 0) JiChengSkill(heart, caster, true);
    Finish(heart);

    // Switches on AIsetC, which is then told whom to follow.
    LetFight(heart);
    AIsetC& ai = *heart.Owner().Get<AIsetC>();
    ai.master = caster.Owner();
    ai.isFuYouZhiXin = true;
    ai.followState = AIsetC::AIState::Moving;
    unitManager->RegisterBattleSummon(heart, IsLeft(heart), true);
    // The routine holds references that turn null when a unit is destroyed, so it can outlive
    // either of them.
    StartRoutine(WatchFuYouZhiXinOwner(caster, heart));
  }
}

// Everything is checked anew after each wait. It ends quietly when the heart is gone or the fight
// is over, and it needs isGameStart to be set already, or it ends at once.
Routine SpawnPlayerC::WatchFuYouZhiXinOwner(Ref<StatusC> owner, Ref<StatusC> heart) {
  while (heart && Battle().isGameStart) {
    if (!owner || owner->isDead) co_return heart->SummonTimeOut();
    co_await Seconds(kHeartWatchPeriod);
  }
}

// What makes the hero's attacks special.
void SpawnPlayerC::JiChengSkill(StatusC& unit, const StatusC& hero, bool isFuYouZhiXin) {
  using A = BaseSkillAttribute;
  // Overwrites each listed field instead of adding to it, so what TakeAfter put there before is
  // replaced by the hero's own value. Must run before Finish.
  const auto take = [&](auto... fields) { ((unit.baseSkillAttr.*fields = hero.baseSkillAttr.*fields), ...); };
  take(&A::critAtkPercent, &A::critAtkHurt, &A::huixinPercent, &A::huixinHurt, &A::damageUp, &A::aoeAtkPercent,
       &A::chuanTou, &A::fenlie, &A::fenlieCount, &A::shenggongji, &A::shuangxiu, &A::leiming, &A::bingjingji,
       &A::huoqiugongji, &A::longji, &A::heizhishu, &A::heixuquId, &A::dafashi, &A::gongchengshu, &A::nueduoshu,
       &A::minmie, &A::gesongzhe, &A::gongsutisheng, &A::yongzhe, &A::wujuqiangzhe, &A::chuanci, &A::sishenliandao,
       &A::zhuwang, &A::nvwang, &A::xianfachaodu, &A::apCritPercent, &A::diejiagongji, &A::xuruoDebuff,
       &A::canfeiDebuff, &A::shengzhehuigui, &A::shanghaiUp, &A::mingzhong);
  // Images take these as well, hearts don't.
  if (!isFuYouZhiXin) take(&A::xixue, &A::fashuxixue, &A::fanshang, &A::ciYuanBo, &A::hundunmofa, &A::hpRecover);
  unit.tanshegongji = hero.tanshegongji;
}

}  // namespace ember
