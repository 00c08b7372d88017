#include "game/combat/shots/bullet_status.h"

#include <algorithm>

#include "engine/object/types.h"
#include "engine/sound/source.h"
#include "engine/time/delayed.h"
#include "game/combat/look/vfx.h"
#include "game/combat/unit/chance.h"
#include "game/combat/unit/percent.h"
#include "game/data/tables/unit_rows.h"

namespace ember {
namespace {

const RegisterComponent<BulletStatusC> kRegistered("BulletStatusC");

constexpr int kGrowsWithAttack = 2;
constexpr int kNextLinkPercent = 60;

void Silence(const Object& object) {
  for (const auto& source : object.GetAllBelow<SoundSource>(Hidden::Include)) source->SetEnabled(false);
}

}  // namespace

Ref<BulletStatusC> MakeShot(Template shot, Vec3 place, Vec3 direction) {
  const Ref<Object> made = Instantiate(shot, {{}, place, RotationTowards(direction)});
  const Ref<BulletStatusC> bullet = made ? made->Get<BulletStatusC>() : nullptr;
  // Without a BulletStatusC nothing here would end the object's life, so it goes at once.
  if (!bullet) Destroy(made);
  return bullet;
}

void BulletStatusC::Aim(StatusC& attacker, Ref<StatusC> aim) {
  atker = attacker;
  // RecordHit compares with this copy, so a shot keeps the side it was fired for even if the
  // attacker changes sides while it flies.
  shooterTag = attacker.FightSide();
  targetStatusC = aim;
  if (aim) target = aim->Owner();
}

void BulletStatusC::Setting(StatusC& attacker, Ref<StatusC> aim, int ciyuanbo, int bounces, float tanshehurt) {
  Aim(attacker, aim);
  beginTrans = attacker.Owner();
  isCiyuanbo = ciyuanbo > 0;
  // A wave must pierce whatever its template says, while a template that pierces already keeps
  // doing so without a wave.
  canThrough = canThrough || isCiyuanbo;
  totalDamage = Round(isCiyuanbo ? attacker.totalHData.Atk * ciyuanbo / 100 : attacker.totalHData.Atk);
  const BaseSkillAttribute& has = attacker.baseSkillAttr;
  extras_ = {has.aoeAtkPercent, has.huoqiugongji, has.longji,        has.leiming,
             has.shuangxiu,     has.bingjingji,   attacker.diyuzhilu};
  tanshegongji_ = bounces;
  tansheHurt_ = tanshehurt;
}

void BulletStatusC::MagicSetting(int, Rec<Skills> skill, StatusC& caster, Ref<Object> beginPlace, Ref<StatusC> aim,
                                 int links, int percent) {
  Aim(caster, aim);
  beginTrans = beginPlace;
  skillItems = skill;
  isApAtk_ = skill->IsEffectByWisdom != kGrowsWithAttack;
  const float power = isApAtk_ ? caster.totalHData.Ap : caster.totalHData.Atk;
  // With a power of 200, a SkillFactor of 150 and a SkillBase of 30 this gives 330.
  totalDamage = Round(power * skill->SkillFactor / 100 + skill->SkillBase);
  liansuoshandian = links;
  if (links <= 0) return;
  totalDamage = PercentOf(totalDamage, percent);
  // The share left for the link after this one. At 60 percent a damage of 330 becomes 198 here,
  // and 36 percent is kept for the next.
  liansuoPercent_ = PercentOf(percent, kNextLinkPercent);
}

void BulletStatusC::AniDo(Ref<Object> aim, Ref<Object> beginPlace, bool asBeam, float vfxSize) {
  // No attacker is set, so RecordHit refuses every unit and the shot cannot do damage. BulletShotC
  // also needs this flag to let the shot home in although it pierces.
  isForDisplay_ = true;
  isLaser = asBeam;
  canThrough = true;
  hitScale = vfxSize;
  target = aim;
  beginTrans = beginPlace;
  Silence(Owner());
}

void BulletStatusC::OnStart() { DestroyAfter(Owner(), lateDestoryTime); }

void BulletStatusC::OnContact(Collider& other) {
  if (isLaser) return;
  if (other.Owner().Tag() == "Ground") {
    if (canThrough && !isCiyuanbo) HitGround(other.Owner());
    return;
  }
  const Ref<StatusC> unit = other.Owner().GetAbove<StatusC>();
  if (!unit) return;
  if (!canThrough) {
    // Other units in the way are ignored, and the shot ends only when the hit counted. Contact and
    // arrival may both report the target; struckIds_ lets just the first of them strike.
    if (unit == targetStatusC && ToDoDamage(*unit)) Destroy(Ref(Owner()));
  } else if (skillItems && skillItems->Icon == "Yunshitianjiang") {
    const auto element = static_cast<Elementala>(skillItems->MagicSys);
    if (RecordHit(*unit)) unit->OnMagicDamage(totalDamage, element, *atker, false);
  } else {
    ToDoDamage(*unit);
  }
}

void BulletStatusC::HitGround(const Object& ground) {
  const Vec3 place = Owner().Position();
  ShowHitEffect({place.x, (useZeroRotation ? ground.Position().y : place.y) + 0.5f, place.z});
  Destroy(Ref(Owner()));
}

bool BulletStatusC::TryResolveTargetHit() {
  // For show only. A display shot has no targetStatusC, so the answer below is still false.
  if (isForDisplay_ && target) {
    ShowHitEffect(isLaser ? target->Position() : Owner().Position());
    target->Send("Struck");
  }
  return targetStatusC && ToDoDamage(*targetStatusC);
}

// False for a friend. A piercing shot hits each enemy once, any other only one.
bool BulletStatusC::RecordHit(const StatusC& unit) {
  if (!atker || unit.FightSide() == shooterTag || !unit.CanBeTarget()) return false;
  if (canThrough ? std::ranges::count(struckIds_, unit.Id()) > 0 : !struckIds_.empty()) return false;
  struckIds_.push_back(unit.Id());
  return true;
}

// The shots of skills count as physical hits too.
bool BulletStatusC::ToDoDamage(StatusC& unit) {
  if (!RecordHit(unit)) return false;
  StatusC& attacker = *atker;
  // Set before the damage, so that CalDamage already finds the mark on the unit.
  if (extras_.diYuZhiLu) {
    unit.toBeDiYuZhiLu = extras_.diYuZhiLu;
    unit.toBeDiYuAtker = attacker;
  }
  totalDamage = LessPercent(totalDamage, unit.troopAddAttri.jianshefanghu);
  unit.CalDamage(attacker, false, totalDamage);
  unit.HunDunGongJi(attacker);
  InflictBuffs(attacker, unit);
  ShowHitEffect(ImpactOn(unit));
  if (isApAtk_) {
    Chain(attacker, unit);
    return true;
  }
  // MagicSetting leaves extras_ and tanshegongji_ at their defaults, so for a skill that grows
  // with Atk these three have no extras to work with.
  Splash(attacker, unit);
  StrikeWithMagic(attacker, unit);
  Bounce(attacker, unit);
  return true;
}

// The object of a beam stays with the shooter.
Vec3 BulletStatusC::ImpactOn(const StatusC& unit) const {
  return isLaser ? unit.Position() + kUp * 0.5f : Owner().Position();
}

void BulletStatusC::InflictBuffs(StatusC& attacker, StatusC& unit) {
  for (const auto& [type, buff] : attacker.myBuffDict) {
    if (type == BuffType::None || buff.buffPercent < 1) continue;
    // For this one buff a ranged attacker rolls with buffValue as the chance in place of
    // buffPercent.
    const bool entanglesFromAfar = type == BuffType::BuffChanrao && attacker.baseHData.AtkRange > kRangedAbove;
    const float chance = attacker.GetControlSkillHitChance(type, entanglesFromAfar ? buff.buffValue : buff.buffPercent);
    if (FineChance(chance)) unit.ApplyBuff(attacker, type, buff.buffDuration, buff.buffValue, buff.buffValue2);
  }
  // Not part of myBuffDict, so it gets one roll of its own for each hit, whatever the loop did.
  if (Chance(attacker.shougezhe)) unit.ApplyShouGeZheBuff(attacker);
}

void BulletStatusC::ShowHitEffect(Vec3 place) {
  const Ref<Object> shown = ShowEffect(hitEffect, {{}, place, useZeroRotation ? kUnturned : Owner().Rotation()}, 1);
  if (!shown) return;
  shown->SetLocalScale(shown->LocalScale() * hitScale);
  if (isForDisplay_) Silence(*shown);
}

}  // namespace ember
