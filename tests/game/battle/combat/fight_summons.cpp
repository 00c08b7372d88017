// What the scene of the tests summons. Every summon is listed and decides like a soldier.
#include <algorithm>

#include "engine/base/random.h"
#include "engine/time/routine.h"
#include "game/battle/combat/ai/ai_set.h"
#include "game/battle/combat/field/field_objects.h"
#include "game/battle/combat/unit/percent.h"
#include "game/data/tables/all_config_controller.h"
#include "tests/game/battle/combat/fight_scene.h"

namespace ember {
namespace {

// Up to six stand in a pattern, more are scattered.
std::vector<Vec3> CalSumPosList(Vec3 center, int count) {
  // Row n holds n offsets, so the count itself picks the row, and the empty first row keeps the
  // two in step.
  constexpr float d = 0.56f;
  static const std::vector<Vec2> kPatterns[] = {
      {},
      {{0, 0}},
      {{-0.35f, 0}, {0.35f, 0}},
      {{-d, 0}, {d, 0}, {0, 0}},
      {{d, d}, {-d, d}, {d, -d}, {-d, -d}},
      {{d, d}, {-d, d}, {d, -d}, {-d, -d}, {0, 0}},
      {{d, d}, {-d, d}, {0, d}, {d, -d}, {-d, -d}, {0, -d}},
  };
  std::vector<Vec3> places;
  for (int i = 0; i < count; ++i) {
    Vec2 offset;
    // The table has seven rows, for 0 to 6 units. From 7 on each offset is drawn at random, at
    // most 1.05 (0.7 * 1.5) from the centre along either axis.
    if (count < std::ssize(kPatterns)) {
      offset = kPatterns[count][i];
    } else {
      offset.x = 0.7f * RandomFloat(-1.5f, 1.5f);
      offset.y = 0.7f * RandomFloat(-1.5f, 1.5f);
    }
    places.push_back(center + Vec3(offset.x, 0, offset.y));
  }
  return places;
}

// Strength scales attack, defence, Ap and life. The last three are converted from the whole
// numbers of the tables and stay as they are: a Move of 350 becomes 3.5, an AtkCd of 15 becomes
// 1.5 whatever the strength.
BaseHData ValuesTimes(const Creature& creature, float strength) {
  return {.Atk = creature.Atk * strength,
          .Def = Round(creature.Def * strength),
          .Ap = creature.Ap * strength,
          .Hp = Round(creature.HP * strength),
          .Move = creature.Move * 0.01f,
          .AtkRange = creature.Range * 0.01f,
          .AtkCd = creature.AtkCd / 10.f};
}

// Starts from a full copy, so that pace, range and cooldown stay whole. The two attacks and two
// defences are kept at 1 or more: an Atk of 50 at 30 percent gives 15, an Atk of 2 gives 0.6 and
// is raised to 1.
BaseHData ShareOf(const BaseHData& own, int percent) {
  BaseHData share = own;
  share.Atk = std::max(own.Atk * percent / 100, 1.f);
  share.Ap = std::max(own.Ap * percent / 100, 1.f);
  share.Def = std::max(PercentOf(own.Def, percent), 1);
  share.ApDef = std::max(PercentOf(own.ApDef, percent), 1);
  share.Hp = PercentOf(own.Hp, percent);
  return share;
}

// What makes the attacks of the original special.
void JiChengSkill(StatusC& unit, const StatusC& original, bool isHeart) {
  using A = BaseSkillAttribute;
  // Copies the named fields one by one over those of the summon. They replace what MakeSummon has
  // put there, and a field not named keeps its value.
  const auto take = [&](auto... fields) { ((unit.baseSkillAttr.*fields = original.baseSkillAttr.*fields), ...); };
  take(&A::critAtkPercent, &A::critAtkHurt, &A::huixinPercent, &A::huixinHurt, &A::damageUp, &A::aoeAtkPercent,
       &A::chuanTou, &A::fenlie, &A::fenlieCount, &A::shenggongji, &A::shuangxiu, &A::leiming, &A::bingjingji,
       &A::huoqiugongji, &A::longji, &A::heizhishu, &A::heixuquId, &A::dafashi, &A::gongchengshu, &A::nueduoshu,
       &A::minmie, &A::gesongzhe, &A::gongsutisheng, &A::yongzhe, &A::wujuqiangzhe, &A::chuanci, &A::sishenliandao,
       &A::zhuwang, &A::nvwang, &A::xianfachaodu, &A::apCritPercent, &A::diejiagongji, &A::xuruoDebuff,
       &A::canfeiDebuff, &A::shengzhehuigui, &A::shanghaiUp, &A::mingzhong);
  // A heart goes without these six, while an image takes them too.
  if (!isHeart) take(&A::xixue, &A::fashuxixue, &A::fanshang, &A::ciYuanBo, &A::hundunmofa, &A::hpRecover);
  unit.tanshegongji = original.tanshegongji;
  // MakeSummon has calculated already, but before these fields were changed.
  unit.CalculateStatus();
}

}  // namespace

// Takes the order by value because it changes it: the summon joins the side of its caster whatever
// the order says. A type other than the default is kept, which SpawnHeiZhiJun needs for its
// DeathTroops. The caster acts as leader here, after Make has done the same with the leader of the
// side, if there is one; hence the second calculation.
StatusC& FightScene::MakeSummon(const StatusC& caster, UnitOrder order) {
  order.side = caster.myTeam;
  if (order.summonType == SummonType::normalTroops) order.summonType = SummonType::Summon;
  StatusC& unit = Make(order);
  unit.Owner().SetName("Summon_" + unit.iconStr);
  TroopAddAttriDo(caster, unit);
  unit.CalculateStatus();
  return unit;
}

// The id must be in the tables, as the record is read before Make could refuse it. A lifetime of
// zero or less sets no limit.
UnitList FightScene::SummonCreature(StatusC& caster, Vec3 place, int creatureId, int count, float strength,
                                    float lifetime) {
  const BaseHData values = ValuesTimes(*Tables().GetBaseCreatureDataByID(creatureId), strength);
  UnitList summons;
  for (const Vec3 spot : CalSumPosList(place, count)) {
    summons.push_back(MakeSummon(caster, {.creatureId = creatureId, .place = spot, .values = values}));
    if (lifetime > 0) summons.back()->LimitLife(lifetime);
  }
  return summons;
}

// The share is taken of the caster's base values, not of his totals, and duilijingjie is added to
// the percent: 30 and 10 give 40 percent. All images start at the same place.
void FightScene::SummonHuanXiang(Vec3 place, StatusC& caster, int count, int percent, float lifetime) {
  const BaseHData values = ShareOf(caster.baseHData, percent + caster.baseSkillAttr.duilijingjie);
  for (int i = 0; i < count; ++i) {
    // Naming the figure makes the image of a hero a soldier; by his id alone Make would build a
    // second hero.
    StatusC& image = MakeSummon(
        caster,
        {.creatureId = caster.characterId, .place = place, .skills = "", .values = values, .figure = caster.iconStr});
    image.Owner().SetName("SummonBlack_" + caster.iconStr);
    JiChengSkill(image, caster, false);
    image.LimitLife(lifetime);
  }
}

void FightScene::SummonFuYouZhiXin(Vec3 place, StatusC& caster, int count, int percent) {
  const BaseHData share = ShareOf(caster.baseHData, percent);
  // Attack and Ap depend on the caster, the rest is fixed: a heart has 100 life however strong he
  // is.
  const BaseHData values{.Atk = share.Atk, .Ap = share.Ap, .ApDef = 100, .Hp = 100, .Move = 7, .AtkRange = 7};
  for (const Vec3 spot : CalSumPosList(place, count)) {
    StatusC& heart = MakeSummon(
        caster,
        {.creatureId = caster.characterId, .place = spot, .skills = "", .values = values, .figure = "FuYouZhiXinObj"});
    heart.Owner().SetName("FuYouZhiXin_" + caster.iconStr);
    heart.isOutGameUnit = true;
    // Make has called SetFlyOrLand with the creature's own value, so it has to be called again
    // after the change.
    heart.flyOrLand = 1;
    heart.SetFlyOrLand();
    if (caster.baseSkillAttr.xinzhijicheng > 0) JiChengSkill(heart, caster, true);
    AIsetC& ai = *heart.Owner().Get<AIsetC>();
    ai.master = caster.Owner();
    ai.isFuYouZhiXin = true;
    ai.followState = AIsetC::AIState::Moving;
    StartRoutine(WatchFuYouZhiXinOwner(caster, heart));
  }
}

// Looks ten times a second, until the owner is dead or gone or the heart itself is gone. One such
// routine runs for each heart.
Routine FightScene::WatchFuYouZhiXinOwner(Ref<StatusC> owner, Ref<StatusC> heart) {
  while (heart && owner && !owner->isDead) co_await Seconds(0.1f);
  if (heart) heart->SummonTimeOut();
}

void FightScene::SpawnHeiZhiJun(StatusC& dead, StatusC& raiser) {
  // At an Ap of 50 and a factor of 1 this is 2 * 50 / 100 + 1 = 2, twice the values of the table.
  // Without any Ap it is 1.
  const float strength = 2 * raiser.totalHData.Ap * raiser.MagicFactor(Elementala::Dark) / 100 + 1;
  MakeSummon(raiser, {.creatureId = dead.toBeHeiId,
                      .place = dead.toBeHeiZhiJunPos,
                      .values = ValuesTimes(*Tables().GetBaseCreatureDataByID(dead.toBeHeiId), strength),
                      .summonType = SummonType::DeathTroops});
}

void FightScene::SummonDilei(Vec3 place, const SkillSetting& skill, StatusC& caster, int count) {
  PlaceMines(place, skill, caster, count);
}

void FightScene::SummonZaoZeDi(Vec3 place, const SkillSetting& skill, StatusC& caster) {
  PlaceSwamp(place, skill, caster);
}

void FightScene::SummonBingYu(Vec3 place, const SkillSetting& skill, StatusC& caster) {
  PlaceIceField(place, skill, caster);
}

void FightScene::SummonStone(Vec3 place, float lifetime) { PlaceStones(place, lifetime); }

int FightScene::GetRanDonMosId(int level) {
  // Levels above 8 share the pool of level 8. A level that has no pool makes at() throw.
  const std::vector<int> pool = Tables().GetMonsPollDict().at(std::min(level, 8));
  return pool.at(RandomInt(0, std::ssize(pool)));
}

}  // namespace ember
