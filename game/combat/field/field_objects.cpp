/*
 * Puts lasting areas, mines and rings of stones on the field and runs the components that make
 * them act. A Place function instantiates a template and hands the skill and caster, or just a
 * lifetime, to its component. Areas and stones are given a time of destruction as they are placed,
 * while a mine waits with a copy of its skill until something touches it.
 */
#include "game/combat/field/field_objects.h"

#include "engine/base/random.h"
#include "engine/draw/particles/particles.h"
#include "engine/object/types.h"
#include "engine/time/delayed.h"
#include "game/combat/look/vfx.h"
#include "game/combat/skills/skill_buff.h"

namespace ember {
namespace {

const RegisterComponent<ChiXuAreaControl> kArea("ChiXuAreaControl");
const RegisterComponent<DiLeiControl> kMine("DiLeiControl");
const RegisterComponent<DiXingStoneTime> kStones("DiXingStoneTime");

constexpr float kMineSpread = 2;
constexpr int kIceFieldSeconds = 10;

Ref<Object> Place(std::string_view name, Vec3 place) { return Instantiate(GetSkillPerfab(name), {.position = place}); }

// `seconds` grow with the caster's mastery of terrain, `moreSeconds` do not.
Ref<Object> PlaceArea(std::string_view name, Vec3 place, const SkillSetting& skill, StatusC& caster, int seconds,
                      int moreSeconds) {
  const Ref<Object> area = Place(name, place);
  // With dixingdashi 50, 10 seconds, magicAddTime 2 and 4 moreSeconds the area lasts 1.5 * 10 + 2
  // + 4 = 21 seconds.
  DestroyAfter(*area, (1 + caster.dixingdashi * 0.01f) * seconds + caster.baseSkillAttr.magicAddTime + moreSeconds);
  area->Get<ChiXuAreaControl>()->StartSet(skill, caster);
  return area;
}

}  // namespace

void ChiXuAreaControl::StartSet(const SkillSetting& skill, StatusC& caster) {
  thisBuffC_ = Owner().Get<SkillBuffC>();
  thisBuffC_->SetBuffData(skill, caster, true);
}

void ChiXuAreaControl::Step() {
  // The timer starts at exactly 1 and must exceed it, so the first step only adds its time and the
  // second one acts.
  if (thisBuffC_ && tempIndexTime_ > 1) {
    tempIndexTime_ = 0;
    thisBuffC_->DoBuff();
  }
  tempIndexTime_ += Clock::Delta();
}

void DiLeiControl::StartSet(const SkillSetting& skill, StatusC& caster) {
  thisSkillItem_ = skill;
  magicer_ = caster;
  // The side is fixed here, so contact compares with the side the caster had when the mine was
  // laid.
  shooterTag_ = caster.FightSide();
}

void DiLeiControl::OnContact(Collider& other) {
  // Emptied before any check, so a friend or a thing without StatusC spends the mine too, and
  // later contacts stop at the missing caster.
  const Ref<StatusC> caster = std::exchange(magicer_, {});
  const Ref<StatusC> unit = other.Owner().Get<StatusC>();
  if (!caster || !unit || unit->FightSide() == shooterTag_) return;
  ShowEffect(hitEffect, {.position = Owner().Position(), .rotation = Owner().Rotation()}, 1);
  Owner().Get<SkillBuffC>()->SetBuffData(thisSkillItem_, *caster, false);
}

void DiXingStoneTime::PaStart(float lifetime) {
  if (!dixingPa) return;
  // The object may still be inactive here, so hidden particles must be included; it is switched on
  // once they have their lifetime.
  for (const Ref<Particles>& particles : dixingPa->GetAllBelow<Particles>(Hidden::Include)) {
    particles->SetLifetime(lifetime);
  }
  dixingPa->SetActive(true);
}

std::vector<Ref<Object>> PlaceMines(Vec3 around, const SkillSetting& skill, StatusC& caster, int count) {
  std::vector<Ref<Object>> mines;
  for (int i = 0; i < count; ++i) {
    // Both axes are drawn separately, which fills a square: a mine in its corner lies about 2.8
    // away.
    const float x = RandomFloat(-kMineSpread, kMineSpread);
    const float z = RandomFloat(-kMineSpread, kMineSpread);
    mines.push_back(Place("DileiObject", around + Vec3(x, 0, z)));
    mines.back()->Get<DiLeiControl>()->StartSet(skill, caster);
  }
  return mines;
}

Ref<Object> PlaceSwamp(Vec3 place, const SkillSetting& skill, StatusC& caster) {
  return PlaceArea("ZaozediObject", place, skill, caster, skill.skillBase, 0);
}

Ref<Object> PlaceIceField(Vec3 place, const SkillSetting& skill, StatusC& caster) {
  return PlaceArea("BingYuObject", place, skill, caster, kIceFieldSeconds, caster.baseSkillAttr.xueguo);
}

Ref<Object> PlaceStones(Vec3 place, float lifetime) {
  const Ref<Object> stones = Place("DiXingStone", place);
  DestroyAfter(*stones, lifetime + 1);
  stones->Get<DiXingStoneTime>()->PaStart(lifetime);
  return stones;
}

}  // namespace ember
