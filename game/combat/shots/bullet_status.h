// What a shot does when it hits. Every attack is a shot, that of a close fighter too; how it flies is BulletShotC's
// business. A plain shot strikes only whom it was aimed at and needs no collider; a piercing one strikes every enemy
// that its collider touches, once. When the attacker no longer exists, the shot vanishes without a hit.
#pragma once

#include <vector>

#include "engine/space/collider.h"
#include "game/combat/unit/status.h"

namespace ember {

class BulletStatusC : public Component, public ContactListener {
 public:
  static constexpr int kOrder = kShotsOrder;

  // An attack. `ciyuanbo` above 0 makes it a wave of that percent; `tanshehurt` scales the magic that follows the hit.
  void Setting(StatusC& attacker, Ref<StatusC> aim, int ciyuanbo = 0, int bounces = 0, float tanshehurt = 1);
  // A skill. With `links` above 0 it is chain lightning, at `percent` of the skill's damage; a cast passes the
  // template's own `liansuoshandian`. A beam stays with `beginPlace`.
  void MagicSetting(int slot, Rec<Skills> skill, StatusC& caster, Ref<Object> beginPlace, Ref<StatusC> aim, int links,
                    int percent);
  // A silent shot for display, without attacker.
  void AniDo(Ref<Object> aim, Ref<Object> beginPlace, bool asBeam, float vfxSize);

  // Strikes the unit aimed at, if it lives, and answers whether that was a hit.
  bool TryResolveTargetHit();
  bool ToDoDamage(StatusC& unit);
  bool IsForDisplay() const { return isForDisplay_; }

  void OnStart() override;
  void OnContact(Collider& other) override;

  EMBER_FIELDS(canThrough, isLaser, useZeroRotation, hitEffect, lateDestoryTime, liansuoshandian)

  bool canThrough = false;  // piercing
  bool isLaser = false;     // a beam: it hits at once
  bool useZeroRotation = false;
  Template hitEffect = nullptr;
  float lateDestoryTime = 3;
  int liansuoshandian = 0;  // how many units chain lightning still strikes

  Ref<StatusC> atker;
  BattleTeam shooterTag = BattleTeam::BlueTeam;
  int totalDamage = 0;
  Ref<Object> target;
  Ref<StatusC> targetStatusC;
  Ref<Object> beginTrans;
  Rec<Skills> skillItems;   // of a skill's shot
  bool isCiyuanbo = false;  // a wave: it flies level, and the ground does not stop it
  float hitScale = 1;

 private:
  void Aim(StatusC& attacker, Ref<StatusC> aim);
  bool RecordHit(const StatusC& unit);
  void HitGround(const Object& ground);
  void InflictBuffs(StatusC& attacker, StatusC& unit);
  void ShowHitEffect(Vec3 place);
  Vec3 ImpactOn(const StatusC& unit) const;

  // What follows a hit (bullet_extras.cpp).
  void Splash(StatusC& attacker, StatusC& unit);
  void StrikeWithMagic(StatusC& attacker, StatusC& unit);
  void Bounce(StatusC& attacker, StatusC& unit);
  void Chain(StatusC& attacker, StatusC& unit);
  std::vector<Ref<StatusC>> EnemiesAround(Vec3 center, float radius, Ref<StatusC> except = {}) const;

  // The attacker's, as they were when the shot left.
  struct Extras {
    int aoeAtkPercent = 0;
    effectBuff huoqiugongji, longji, leiming, shuangxiu, bingJingJi;
    Rec<Skills> diYuZhiLu;
  };
  Extras extras_;
  bool isApAtk_ = false;
  bool isForDisplay_ = false;
  int tanshegongji_ = 0;
  float tansheHurt_ = 1;
  int liansuoPercent_ = 100;
  std::vector<int> struckIds_;
};

// Makes the template there, turned in this direction. None when it is missing or no shot.
Ref<BulletStatusC> MakeShot(Template shot, Vec3 place, Vec3 direction);

}  // namespace ember
