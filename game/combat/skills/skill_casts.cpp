// When a unit casts, and what a cast is: the slot's template is made, and each component on it is told of the skill.
#include <algorithm>

#include "engine/base/random.h"
#include "engine/base/text.h"
#include "engine/object/scene.h"
#include "engine/sound/source.h"
#include "engine/time/routine.h"
#include "game/combat/battle_scene.h"
#include "game/combat/field/spawn_pet.h"
#include "game/combat/hero/example_actor.h"
#include "game/combat/look/vfx.h"
#include "game/combat/shots/bullet_multiple_spawn.h"
#include "game/combat/shots/bullet_status.h"
#include "game/combat/skills/skill_buff.h"
#include "game/combat/skills/skill_window.h"
#include "game/combat/unit/unit_search.h"

namespace ember {
namespace {

constexpr float kCastReach = 9;       // for those whose attacks reach less far
constexpr int kLastShapeSkill = 400;  // a machine may be told to cast it, but never does so by itself
constexpr float kCastByHandSeconds = 0.4f;
constexpr int kLeastCooldown = 3;
constexpr int kBossCooldownCut = 5;
constexpr int kSummonsAbove = 900;  // ids

struct Cast {
  StatusC& caster;
  SkillSetting slot;
  Ref<StatusC> target;
  Vec3 place;

  Placement Spot() const {
    if (slot.skillSpawn == BSpawnType::AtMouse) return {.position = place, .rotation = caster.Owner().Rotation()};
    return {.position = caster.AttackPoint(), .rotation = RotationTowards(caster.Forward())};
  }
};

void TurnTimeBack(const Cast& cast) {
  ++Battle().Run().timeBackNum;
  cast.caster.isUseHuiDaoGuoQu = true;
  Battle().TimeBackGo(-(1 + cast.caster.baseSkillAttr.chuangyuezhe));
}

// The new envoys take the place of those that the side has.
void CallEnvoys(const Cast& cast) {
  StatusC& caster = cast.caster;
  ShowEffect(cast.slot.skillPrefab, cast.Spot(), 2);
  if (!caster.isHero && !caster.isBoss) return;
  for (const Ref<Object>& object : FindTagged(TagOf(caster.myTeam))) {
    const Ref<StatusC> envoy = object && Contains(object->Name(), "DemonWarrior") ? object->Get<StatusC>() : nullptr;
    if (envoy && envoy != Ref(caster)) envoy->SummonTimeOut();
  }
  Battle().RefreshAlly();
  const float strength = (1 + caster.baseSkillAttr.zhaohuanzhili / 100.f) *
                         (1 + caster.totalHData.Ap * cast.slot.skillBase / 1000 + caster.tuxifashi * 0.01f);
  Battle().SummonCreature(caster, cast.place, cast.slot.buffValue1, cast.slot.skillLv, strength, -1);
}

void Blink(const Cast& cast) {
  ShowEffect(cast.slot.skillPrefab, cast.Spot(), 1);
  ShowEffect(cast.slot.skillPrefab, {.position = cast.caster.Position()}, 1);
  Battle().SitPlace(cast.caster.isfly, cast.caster.Owner(), cast.place);
}

void SpawnTemplate(const Cast& cast) {
  const SkillSetting& slot = cast.slot;
  const Ref<Object> object = Instantiate(slot.skillPrefab, cast.Spot());
  if (!object) return;
  // Each may remove the object.
  const auto shot = object->Get<BulletStatusC>();
  const auto effect = object->Get<SkillBuffC>();
  const auto rain = object->Get<BulletMultipleSpawnC>();
  const auto summons = object->Get<SpawnPetC>();
  if (shot) {
    shot->MagicSetting(slot.skillIndex, slot.row, cast.caster, cast.caster.Owner(), cast.target, shot->liansuoshandian,
                       100);
  }
  if (effect) effect->SetBuffData(slot, cast.caster, false);
  if (rain) rain->BeginSet(slot.skillIndex, slot.row, cast.caster);
  if (summons) summons->InitSpawn(slot, cast.caster);
}

struct SpecialCast {
  std::string_view icon;
  void (*carryOut)(const Cast& cast);
};
constexpr SpecialCast kSpecialCasts[] = {{"HuiDaoGuoQu", TurnTimeBack}, {"DiYuShiZhe", CallEnvoys}, {"Shunyi", Blink}};

}  // namespace

void SkillWindowC::Step() {
  if (chixuSkillDict.empty() && zhudongSkillDict.empty()) return;
  if (Clock::Scale() == 0 || !Battle().IsFighting()) return;
  const float delta = Clock::Delta();
  const StatusC& unit = *myStatuss;

  if (timeIndex_ >= 1) {
    timeIndex_ = 0;
    TickAuras();
  } else if (!chixuSkillDict.empty()) {
    timeIndex_ += delta;
  }

  if ((unit.AutoReleaseSkill || unit.isBoss) && unit.myTarget) {
    CastWhenDue();
    aiTimeIndex_ += delta;
  }

  // All others cast each of their skills once a fight.
  if (!unit.isHero && !unit.isBoss) return;
  for (float& cooldown : skillCdList) cooldown = std::max(cooldown - delta, 0.f);
}

void SkillWindowC::CastWhenDue() {
  if (aiTimeIndex_ <= 1) return;
  aiTimeIndex_ = 0;
  const StatusC& unit = *myStatuss;
  const float distance = glm::distance(unit.Position(), unit.myTarget->Position());
  if (distance <= std::max(unit.totalHData.AtkRange, kCastReach)) AIMagicDo();
}

bool SkillWindowC::IsUsable(int slot) const {
  const int id = skill[slot].skillId;
  if (id <= 0 || id == kTimeBackSkill || skillCdList[slot] > 0) return false;
  if (exActor && exActor->IsManualSkillTargeting(slot)) return false;
  if (id == kReviveSkill) return Battle().HasReviveableBattleTroop(myStatuss->myTeam);
  return myStatuss->CheckCanBianShen(id) && !(myStatuss->jixiedanwei && id == kLastShapeSkill);
}

std::vector<Ref<StatusC>> SkillWindowC::FindInRangeUnit(int magicRange, bool isFineEnemy) const {
  const BattleTeam own = myStatuss->myTeam;
  return UnitsTouched(isFineEnemy ? Opposite(own) : own, myStatuss->Position(), static_cast<float>(magicRange));
}

int SkillWindowC::CooldownOf(const SkillSetting& slot) const {
  const StatusC& unit = *myStatuss;
  const int seconds = slot.coolDown + Battle().zhiYueMoFaList[unit.isHero ? 1 : 0] - unit.baseSkillAttr.zhihuiyu -
                      (unit.isBoss ? kBossCooldownCut : 0);
  return std::max(seconds * (100 - unit.baseSkillAttr.mofachilun) / 100, kLeastCooldown);
}

void SkillWindowC::AIMagicDo() {
  const StatusC& unit = *myStatuss;
  if (unit.isDead || !unit.CheckCanUseMagic()) return;
  std::vector<int> usable;
  for (int slot = 0; slot < kSlots; ++slot) {
    if (IsUsable(slot)) usable.push_back(slot);
  }
  if (usable.empty()) return;

  const int slot = usable[RandomInt(0, static_cast<int>(usable.size()))];
  const bool isAtTarget = skill[slot].impactType != 0 || skill[slot].skillId > kSummonsAbove;
  skillSpawnPos = isAtTarget && unit.myTarget ? unit.myTarget->Position() : unit.Position();
  MagicSkill(slot);
  skillCdList[slot] = static_cast<float>(CooldownOf(skill[slot]));
  if (exActor && unit.isHero) exActor->SetCooldown(slot, skillCdList[slot]);
}

void SkillWindowC::SetManualSkillTarget(int slot, Ref<StatusC> target) {
  manualSkillTargetIndex_ = slot;
  manualSkillTarget_ = target;
}

// A target chosen by hand counts for one cast.
Ref<StatusC> SkillWindowC::TakeTarget(int slot) {
  if (slot != manualSkillTargetIndex_) return myStatuss->myTarget;
  const Ref<StatusC> chosen = manualSkillTarget_;
  SetManualSkillTarget(-1, {});
  return chosen ? chosen : myStatuss->myTarget;
}

void SkillWindowC::DoMagic() { StartRoutine(LateDoMagic(magicIndex, magicPos)); }

Routine SkillWindowC::LateDoMagic(int slot, Vec3 place) {
  co_await Seconds(kCastByHandSeconds);
  StatusC& unit = *myStatuss;
  if (unit.isDead) co_return;
  skillSpawnPos = place;
  MagicSkill(slot);
  if (!unit.isDead) unit.myAniType = AniStatus::idle;
}

void SkillWindowC::MagicSkill(int slot) {
  StatusC& unit = *myStatuss;
  if (!skill.at(slot).row || !unit.CheckCanUseMagic()) return;
  const Cast cast{unit, skill[slot], TakeTarget(slot), skillSpawnPos};
  ShowEffectOn(cast.slot.castEffect, Owner(), 2);
  if (!cast.slot.soundEffect.empty() && unit.mySource) unit.mySource->PlayOver(cast.slot.soundEffect);

  const auto special = std::ranges::find(kSpecialCasts, cast.slot.skillIcon, &SpecialCast::icon);
  (special == std::end(kSpecialCasts) ? SpawnTemplate : special->carryOut)(cast);
}

}  // namespace ember
