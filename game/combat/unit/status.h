// A unit in a fight: hero, soldier, monster, summon or building. It holds the values and the rules of being struck,
// healed, buffed and killed; what it does next is decided by other components of its object, which only call this one.
// Its fields are in unit_fields.h, and docs/combat.md follows one hit from the decision to the death.
#pragma once

#include <span>
#include <string>
#include <string_view>
#include <vector>

#include "engine/object/object.h"
#include "engine/store/template.h"
#include "game/combat/step_order.h"
#include "game/combat/unit/unit_fields.h"

namespace ember {

class Agent;
class AniToEvent;
class Animator;
class Figure;
class SkillWindowC;
class Slider;
class SoundSource;
class StatusEffects;

class StatusC : public Component,
                public UnitIdentity,
                public UnitValues,
                public UnitTraits,
                public UnitConditions,
                public HitMarks {
 public:
  static constexpr int kOrder = kStatusOrder;

  Vec3 Position() const { return Owner().Position(); }
  // Sets `myTeam`, the object's tag and the facing with which that side starts.
  void JoinSide(BattleTeam side);
  // The side that it strikes for: not its own while its mind is controlled.
  BattleTeam FightSide() const { return isHeartControl ? Opposite(myTeam) : myTeam; }
  bool CanBeTarget() const { return !isDead && !isOutGameUnit && Owner().IsActiveInScene(); }
  bool CanStrike(const StatusC& other) const { return other.FightSide() != FightSide() && other.CanBeTarget(); }
  bool HasMultiTargetAttack() const;

  // Values (status_values.cpp). Whoever changes a layer calls CalculateStatus, which keeps the share of hit points.
  void CalculateStatus(bool calUp = false);
  void CopyStatus(StatusC& source);
  // The totals without what the run's random events gave.
  BaseHData GetPvpTotalHData() const;
  void SetLvUpData(float upLeader, float upHp, float upAtk, float upDef, float upAp, float upMp);
  void LevelUpRecover();
  bool CheckCanUseMagic() const;
  bool CheckCanBianShen(int skillId) const;
  // A factor: 1.3 for 30 % more. 1 for a number that is no element.
  float MagicFactor(Elementala element) const;

  // Being struck and healed (status_damage.cpp). `aoePercent` is 0 for a direct hit.
  void CalDamage(StatusC& attacker, bool isApDamage, int totalDamage, int aoePercent = 0, int skillIndex = 0,
                 Elementala magicSys = Elementala::Normal);
  // The damage after defence and strikes; 0 when it was evaded.
  int OnDamage(StatusC& attacker, int damage, int aoePercent, int realDamage);
  void OnMagicDamage(int amount, Elementala magicSys, StatusC& user, bool isAoe);
  // What shield and hit points really lost.
  int ReduceHp(int amount, bool showBaoji = false);
  void Heal(int hp);
  // The dead too, without raising them.
  void HealPercent(float hpPercent, bool showHealText);
  void RecordDamageStatistics(StatusC& attacker, int damage, DamageType kind);

  // What comes with hits (status_on_hit.cpp).
  void SetHeiZhiShu(StatusC& attacker);
  void Flinch(const StatusC& attacker);
  void FlinchZhuWang();
  // Stun, charm, fear or entanglement, by chance.
  void ApplyShouGeZheBuff(StatusC& user);
  void HunDunGongJi(StatusC& attacker);
  // Asked of the caster.
  float GetControlSkillHitChance(BuffType type, float hitChance) const;
  // The hit moment of its own attack: makes the shots.
  void AtkBaseNear(Ref<StatusC> followTarget, std::span<const Ref<StatusC>> targets);

  // Buffs (status_buffs.cpp). The one way in: works out time and amounts, and starts the effect.
  void ApplyBuff(StatusC& caster, BuffType type, float dur, int amount, int amount2 = 0, float strength = 1);
  void ClearAllTemporaryBuffs();
  // Ends the unit's routines, then undoes its timed effects.
  void StopTimed();

  // Life (status_life.cpp). Death sets `isDead` itself, and does nothing to the dead.
  void Death();
  // The moment of rebirth: it stands at `revivePosition` again, with `chongsheng` percent of its hit points, and has
  // used its rebirth up. The level puts it back into its list.
  void RiseAgain();
  void ResetStatus(Vec3 targetPosition, bool isGridunit);
  // From now on it is a summon that vanishes after this time.
  void LimitLife(float seconds);
  void SummonTimeOut();
  void ShowHealthBar(float fill);
  void RefreshHp(float fill) { ShowHealthBar(fill); }
  void UpdateHpShow();
  void RemoveProBar();

  // Figure and movement (status_motion.cpp). ChangeModel leaves the old figure where it is; none when there is no
  // template.
  Ref<AniToEvent> ChangeModel(std::string_view icon, int creatureId);
  // Takes animator, attack and sounds from this figure, mirrors it, and has it sorted among the others.
  void GetNewModelInfo(Ref<AniToEvent> relay);
  Ref<Figure> GetSkeletonAnimator() const;
  // Where single shots and casts start.
  Vec3 AttackPoint() const;
  // The direction that it faced last.
  Vec3 Forward() const { return forward_; }
  // Mirrors the figure: right for a positive number, else left.
  void Face(float directionX);
  // Turns the whole object on the ground, and mirrors the figure accordingly.
  void TurnTo(Vec3 direction);
  void SetFlyOrLand();
  void ApplyCurrentNavMeshArea();
  void SetBattleFlyingNavMeshEnabled(bool enabled);
  // The agent while it is enabled and on the mesh; else null.
  Agent* UsableAgent() const;
  void SetDestination(Vec3 position);
  // Brakes where it is.
  void Stand();
  // Stops dead, and stays so until it is given a destination.
  void Halt();
  // Whether it gives way to those who stand.
  void AgentChange(bool givesWay);
  void DoSkillAni();
  void DoAtkAni(bool asHero);
  void DoMoveAni();
  void DoIdleAni();
  void DoHurtAni();

  void OnCreated() override;
  void OnEnabled() override;
  void OnDisabled() override;
  void Step() override;
  void OnMoved() override;

  EMBER_FIELDS(isHero, isBuild, uiPos, ChooseRed, ChooseGreen, buildDeadTrans, enemyMiniMap, myMiniMap, allMiniMap)

  OrderedMap<BuffType, BuffInfo> myBuffDict;    // what its hits inflict
  OrderedMap<BuffType, BuffInfo> myBeBuffDict;  // what it inflicts on whoever hits it

  Ref<StatusC> myTarget;
  AniStatus myAniType = AniStatus::idle;
  bool isfly = false;
  bool battleFlyingNavMeshEnabled = true;  // false while it waits on the board
  bool isInController = false;             // the player is steering it
  bool isUseHuiDaoGuoQu = false;           // on its way back in time
  bool flinch = false;                     // knocked back or bound: it does not strike

  bool isDead = false;
  bool isPendingRevive = false;
  bool isUseWangLingChongSheng = false;  // an undead has had its chance
  Vec3 revivePosition{0};
  bool isSumHasTime = false;
  float sumAliveTime = -1;
  float maxSumTim = -1;
  std::vector<Ref<Object>> myFuYouObjList;  // its companions, which go when it dies for good

  // The other components of its object. Each may be missing.
  Ref<StatusEffects> effects;
  Ref<SkillWindowC> skillWindow;
  Ref<Agent> myAgent;
  Ref<SoundSource> mySource;

  // Of the figure that it shows.
  Ref<AniToEvent> model;
  Ref<Animator> animator;
  Template attackPrefab = nullptr;
  std::string atkClip, dieClip;

  // Only seen: every rule runs without them.
  Ref<Object> uiPos;  // holds nothing but the pictures of timed effects
  Ref<Object> ChooseRed, ChooseGreen;
  Ref<Object> heroModel, moveChangeModel;  // the two figures of `isDracula`
  Ref<Object> ChongShengLoopVfx, TianShiZhiLiVfx;
  Ref<Object> buildDeadTrans;
  Ref<Object> enemyMiniMap, myMiniMap, allMiniMap;  // its marks on the minimap: as enemy, as the player's, as an ally
  Ref<Slider> myProgress, summonProgress;           // shown and hidden with their objects
  Ref<Object> worldSpaceUi;

 private:
  bool Evades(bool isAoe);
  int AfterStrikes(const StatusC& attacker, int damage, std::string_view& shownAs);
  void StealLife(int dealt, int percent);
  void FaShuXiXueHp(int dealt);
  void HealAndTell(int hp);
  void TakePhysicalHit(StatusC& attacker, int totalDamage, int aoePercent);
  void AtkBuff(StatusC& attacker);
  void MarkForGrowth(StatusC& attacker);
  void FlichTarget(const StatusC& attacker);
  void PayKiller();
  void BeginFlinch(float seconds, std::optional<Vec3> end);
  void DoDeadAni();
  void DecideRebirth();
  Routine LateDead();
  void CastAtDeath();
  void LeaveForGood();
  void RaiseDarkSoldier();
  void Regenerate();
  void MoveFlinching();
  void CountLifeDown();
  void EnterState(AniStatus state, std::string_view trigger);
  void MirrorFigures();
  void ShowMovingFigure(bool moving);
  void SortFigure(const Object& figure);
  bool WalksByAgent() const;
  void ReturnToStart();
  void ShowFloating(std::string_view text, Color color, float age) const;

  Vec3 forward_ = kRight;
  float hpFactor_ = 1;
  float regenerationTime_ = 0;
  float flinchTime_ = 0;
  std::optional<Vec3> flinchEnd_;
  bool hasLoggedWay_ = false;
};

// On the ground: heights do not count.
inline float PlanarDistance(Vec3 a, Vec3 b) { return glm::length(Vec2(a.x - b.x, a.z - b.z)); }

}  // namespace ember
