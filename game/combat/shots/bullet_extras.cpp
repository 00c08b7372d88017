// What follows a hit: splash, the attacker's magic, a bounce, the next link of chain lightning. Bounces and links are
// new shots, so they take their time to arrive.
#include "engine/base/number.h"
#include "game/combat/battle_scene.h"
#include "game/combat/effects/status_effects.h"
#include "game/combat/look/vfx.h"
#include "game/combat/shots/bullet_status.h"
#include "game/combat/unit/chance.h"
#include "game/combat/unit/unit_search.h"

namespace ember {
namespace {

constexpr float kSplashRadius = 1.5f;
constexpr float kBlastRadius = 0.5f;
constexpr float kJumpRadius = 5;
constexpr float kBounceFactor = 0.8f;

Ref<StatusC> AnyOf(const std::vector<Ref<StatusC>>& units) {
  // The upper bound is left out of the draw, so the index stays within the list.
  return units.empty() ? nullptr : units[RandomInt(0, std::ssize(units))];
}

void SlowByIce(const effectBuff& ice, StatusC& attacker, StatusC& unit) {
  // The roll comes last, only for units that can be slowed at all.
  if (unit.isBuild || unit.isDead || unit.totalHData.ApDef >= 100 || !unit.effects || !Chance(ice.hitPercent)) return;
  // With renxing 25 a dur of 4 lasts 75 * 4 / 100 = 3 seconds; at 100 nothing is left of it.
  const float seconds = (100 - unit.baseSkillAttr.renxing) * ice.dur / 100.f;
  unit.effects->Start(
      {BuffType::BuffDownMove, attacker, seconds, ice.buffBase1, 0, GetSkillPerfab(NameOf(ice.buffId))});
}

}  // namespace

// Callers pass the struck unit as `except`, so that splash does not add to its own hit and a
// bounce or link does not pick it again at once.
std::vector<Ref<StatusC>> BulletStatusC::EnemiesAround(Vec3 center, float radius, Ref<StatusC> except) const {
  std::vector<Ref<StatusC>> enemies = UnitsTouched(Opposite(shooterTag), center, radius);
  std::erase(enemies, except);
  return enemies;
}

void BulletStatusC::Splash(StatusC& attacker, StatusC& unit) {
  if (extras_.aoeAtkPercent <= 0) return;
  for (const Ref<StatusC>& other : EnemiesAround(ImpactOn(unit), kSplashRadius, unit)) {
    if (other) other->CalDamage(attacker, false, totalDamage, extras_.aoeAtkPercent);
  }
}

void BulletStatusC::StrikeWithMagic(StatusC& attacker, StatusC& unit) {
  enum class Kind { Blast, Single, ByAttack };
  struct Strike {
    const effectBuff& magic;
    std::string_view picture;
    Kind kind;
  };
  // A row is off while its skillBase is 0 or less, and several can strike on the same hit. Blast
  // reaches the enemies around the unit, the other kinds the unit alone.
  const Strike strikes[] = {
      {extras_.huoqiugongji, "HuoQiuDaJi", Kind::Blast}, {extras_.longji, "Longji", Kind::Blast},
      {extras_.leiming, "leiming", Kind::Single},        {extras_.shuangxiu, "shuangxiu", Kind::ByAttack},
      {extras_.bingJingJi, "BingZhuVfx", Kind::Single},
  };
  const BaseHData& total = attacker.totalHData;
  for (const auto& [magic, picture, kind] : strikes) {
    if (magic.skillBase <= 0) continue;
    const bool blasts = kind == Kind::Blast;
    ShowEffect(GetSkillPerfab(picture), {{}, blasts ? ImpactOn(unit) : unit.Position()}, blasts ? 2 : 1);
    // By attack: 0.8 * 200 Atk * (50 + 100) / 100 = 240. Otherwise: 0.8 * (100 Ap * 60 / 100 + 40)
    // = 80. The leading 0.8 is tansheHurt_ after one bounce from 1.
    const int damage =
        Round(kind == Kind::ByAttack ? tansheHurt_ * total.Atk * (magic.skillBase + 100) / 100
                                     : tansheHurt_ * (total.Ap * magic.skillFactor / 100 + magic.skillBase));
    for (const Ref<StatusC>& victim : blasts ? EnemiesAround(unit.Position(), kBlastRadius) : UnitList{unit}) {
      if (victim) victim->OnMagicDamage(damage, magic.magicSys, attacker, blasts);
    }
  }
  // Follows the damage, so that SlowByIce can see whether the unit has died of it.
  if (extras_.bingJingJi.skillBase > 0) SlowByIce(extras_.bingJingJi, attacker, unit);
}

// A bounce deals the whole attack again; only the magic that follows it grows weaker.
void BulletStatusC::Bounce(StatusC& attacker, StatusC& unit) {
  if (tanshegongji_ <= 0 || attacker.HasMultiTargetAttack()) return;
  // Each bounce costs this amount, which differs for heroes and others, and one more on handing
  // over: from 4 with a cost of 1, 3 is left here and the next shot gets 2.
  tanshegongji_ -= Battle().tanSheXiShouList[attacker.isHero ? 1 : 0];
  if (tanshegongji_ <= 0) return;
  const Vec3 place = ImpactOn(unit);
  const Ref<StatusC> next = AnyOf(EnemiesAround(place, kJumpRadius, unit));
  if (const auto shot = next ? MakeShot(GetSkillPerfab("Tanshe"), place, kForward) : nullptr) {
    // The factor shrinks with each bounce: 1, 0.8, 0.64.
    shot->Setting(attacker, next, 0, tanshegongji_ - 1, tansheHurt_ * kBounceFactor);
  }
}

void BulletStatusC::Chain(StatusC& attacker, StatusC& unit) {
  // Counted down before the test, and the link carries the lower count on: 3 makes a link with 2,
  // that one a link with 1, and there the chain ends. Only the unit just struck is left out of the
  // search, so the lightning can return to an earlier one.
  if (--liansuoshandian <= 0) return;
  const Ref<StatusC> next = AnyOf(EnemiesAround(unit.Position(), kJumpRadius, unit));
  if (const auto link = next ? MakeShot(GetSkillPerfab("Liansuoshandian"), ImpactOn(unit), kForward) : nullptr) {
    link->MagicSetting(-1, skillItems, attacker, unit.Owner(), next, liansuoshandian, liansuoPercent_);
  }
}

}  // namespace ember
