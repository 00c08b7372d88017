#include "game/combat/skills/skill_buff.h"

#include "engine/object/types.h"
#include "engine/time/delayed.h"
#include "game/combat/look/vfx.h"
#include "game/combat/shots/bullet_multiple_spawn.h"
#include "game/combat/unit/chance.h"
#include "game/combat/unit/percent.h"
#include "game/combat/unit/unit_search.h"
#include "game/data/tables/unit_rows.h"

namespace ember {
namespace {

const RegisterComponent<SkillBuffC> kRegistered("SkillBuffC");

bool GrowsWithAttack(const SkillSetting& slot) { return slot.isEffectByWisdom == 2; }

bool CanBeHealed(const StatusC& unit) {
  return !unit.wanglingdanwei && !unit.feishenwu && !unit.isBuild && !unit.jixiedanwei;
}

}  // namespace

void SkillBuffC::SetBuffData(Rec<Skills> skill, StatusC& caster, float desTime) {
  Take(SlotOf(skill), caster);
  isShenFa_ = skill->Icon == "Shenfa";
  if (isShenFa_ && caster.baseSkillAttr.nvlei > 0) aoeRange += 2;
  if (skill->Icon == "Huoyanfengbao" && caster.baseSkillAttr.mofajiazu > 0) aoeRange += 3;
  if (skill->Icon == "Xisheng" && caster.hebao > 0) {
    hpChange_ = PercentOf(hpChange_, 100 + caster.hebao);
    aoeRange += 2;
  }
  DestroyAfter(Owner(), destoryTime = desTime);
  DoBuff();
}

void SkillBuffC::SetBuffData(const SkillSetting& slot, StatusC& caster, bool neverDestory) {
  Take(slot, caster);
  if (slot.skillIcon == "Shenshengqianghua") {
    mySkills_.buffValue1 = mySkills_.buffValue2 = slot.buffValue1 + caster.myLevel * slot.buffValue2;
  }
  if (!neverDestory) DestroyAfter(Owner(), destoryTime);
  DoBuff();
}

void SkillBuffC::Take(const SkillSetting& slot, StatusC& caster) {
  mySkills_ = slot;
  magicer_ = caster;
  aoeRange = slot.AOERange;
  magicSys = slot.MagicSys;
  const float power = GrowsWithAttack(slot) ? caster.totalHData.Atk : caster.totalHData.Ap;
  hpChange_ = Round(power * slot.skillFactor / 100 + slot.skillBase);
}

Ref<StatusC> SkillBuffC::OnlyTarget() const {
  if (aoeRange > 0 || !magicer_) return {};
  return IsForFriends() ? magicer_ : magicer_->myTarget;
}

void SkillBuffC::DoBuff() {
  if (!magicer_) return;
  StatusC& caster = *magicer_;
  const BattleTeam side = IsForFriends() ? caster.FightSide() : Opposite(caster.FightSide());
  const std::vector<Ref<StatusC>> units =
      aoeRange > 0 ? UnitsTouched(side, Owner().Position(), Reach()) : std::vector{OnlyTarget()};
  for (const Ref<StatusC>& unit : units) {
    if (unit && unit->CanBeTarget() && unit->FightSide() == side) ApplyEffect(caster, *unit);
  }
}

void SkillBuffC::ApplyEffect(StatusC& caster, StatusC& unit) {
  if (hpChange_ > 0) {
    if (IsForFriends() && !CanBeHealed(unit)) return;
    IsForFriends() ? Heal(caster, unit) : Harm(caster, unit);
    ShowEffectOn(hitEffect, unit.Owner(), hitEffectTime, {0, posYUp, 0});
  }
  TryBuff(caster, unit);
  if (!IsForFriends() && caster.shougezhe > 0) unit.ApplyShouGeZheBuff(caster);
}

void SkillBuffC::Heal(const StatusC& caster, StatusC& unit) const {
  unit.Heal(Truncate(caster.MagicFactor(magicSys) * hpChange_));
  if (caster.baseSkillAttr.ziranwuyu > 0) unit.HealPercent(static_cast<float>(caster.baseSkillAttr.ziranwuyu), false);
}

void SkillBuffC::Harm(StatusC& caster, StatusC& unit) const {
  const bool devours = mySkills_.skillIcon == "TunShi" && !caster.isBoss && !caster.isHero;
  const bool isMagic = !GrowsWithAttack(mySkills_);
  if (!devours) return unit.CalDamage(caster, isMagic, hpChange_, 0, mySkills_.skillIndex, magicSys);
  unit.Death();
  RecoverSelf(caster, static_cast<float>(mySkills_.skillBase));
}

void SkillBuffC::TryBuff(StatusC& caster, StatusC& unit) const {
  const SkillSetting& slot = mySkills_;
  const auto apply = [&](BuffType type, int seconds) {
    unit.ApplyBuff(caster, type, static_cast<float>(seconds), slot.buffValue1, slot.buffValue2, dafashiUp);
  };
  if (slot.buffId != BuffType::None) {
    const float chance = caster.GetControlSkillHitChance(slot.buffId, static_cast<float>(slot.buffHitChance));
    if (FineChance(chance)) apply(slot.buffId, slot.buffDuration);
  } else if (isShenFa_ && Chance(caster.baseSkillAttr.nvlei)) {
    apply(BuffType::BuffMaBi, 2);
  }
}

Ref<Object> CastRowAt(Rec<Skills> skill, StatusC& caster, Vec3 place, float seconds) {
  const Ref<Object> object = Instantiate(SlotOf(skill).skillPrefab, {.position = place});
  if (!object) return {};
  if (const auto rain = object->Get<BulletMultipleSpawnC>()) rain->BeginSet(-1, skill, caster);
  if (const auto effect = object->Get<SkillBuffC>()) effect->SetBuffData(skill, caster, seconds);
  return object;
}

}  // namespace ember
