/*
 * Steers a unit that looks for enemies, chases and strikes them, and otherwise walks to its place.
 * Step handles the dead, then the units that hover at their master, then the rest, for whom Decide
 * runs three states; Moving is the one that fights. FindClosest refreshes followTarget and the
 * list of further targets, and chasing and attacking rely on its having just run. tempAtkTime
 * counts the time since the last attack began.
 */
#include "game/combat/ai/ai_friend.h"

#include "engine/object/types.h"
#include "engine/time/clock.h"
#include "game/combat/ai/attack_trigger.h"
#include "game/combat/battle_scene.h"
#include "game/combat/unit/unit_search.h"

namespace ember {
namespace {

const RegisterComponent<AIfriendC> kRegistered("AIfriendC");

constexpr float kAggressiveSight = 999;
constexpr float kSightWhileHeroFights = 4;  // more
constexpr float kHeartDistance = 3;
constexpr float kAtPlaceWithin = 1;
constexpr float kChasePeriod = 0.5f;
constexpr float kTurnsBeyond = 0.1f;  // or who walks straight up the screen would flicker

bool IsHeld(const StatusC& unit) { return unit.flinch || unit.stun || unit.mabi; }
bool IsLedAstray(const StatusC& unit) { return unit.isMeihuo || unit.isKongju; }

void WalkTo(StatusC& unit, Vec3 place) {
  unit.SetDestination(place);
  if (const float aside = place.x - unit.Position().x; std::abs(aside) > kTurnsBeyond) unit.Face(aside);
  unit.DoMoveAni();
}

// Until a building has fallen, no building draws it from a target in range; then units come first.
Ref<StatusC> TargetAtCastle(const StatusC& unit, float sight) {
  const BattleTeam enemies = Opposite(unit.FightSide());
  if (Battle().canAtkInCastleEnemy > 0) return NearestUnitOrElseBuilding(enemies, unit.Position(), sight);
  Ref<StatusC> chosen;
  float best = sight;
  for (const Ref<StatusC>& other : UnitsWithin(enemies, unit.Position(), sight)) {
    const float distance = PlanarDistance(unit.Position(), other->Position());
    if (distance >= best) continue;
    // With a range of 5 and a target already chosen at 4, a building at 3 is passed over; had the
    // chosen one stood at 7, the building would be taken.
    if (!other->isBuild || !chosen || best > unit.totalHData.AtkRange) chosen = other;
    best = distance;
  }
  return chosen;
}

}  // namespace

void AIfriendC::SetAllyInControl(Vec3 startPos) {
  isInControll = true;
  // From now on this place goes before master, group and hero in GetMasterPosition.
  sentTo_ = startPos;
}

void AIfriendC::CancelControl() {
  isInControll = false;
  sentTo_.reset();
  // Idle makes the next Decide look for a target again, where FollowHero would first finish the
  // walk.
  myStatus = AIStatus::Idle;
}

void AIfriendC::OnStart() {
  // Sight must reach at least as far as the attack, or enemies within range would go unnoticed.
  searchEnemyRange = std::max(searchEnemyRange, MyStatusC()->totalHData.AtkRange);
  myStatus = AIStatus::Idle;
}

bool AIfriendC::OnMessage(std::string_view name) {
  if (!IsEnabled() || (name != "AtkNear" && name != "AtkNearEvent")) return false;
  // Fight merely starts the animation; the strike is made when one of these messages comes, at
  // whatever FindClosest chose last.
  MyStatusC()->AtkBaseNear(followTarget, fenlieTargetList_);
  return true;
}

void AIfriendC::Step() {
  if (!Battle().IsFighting()) return;
  StatusC& unit = *MyStatusC();
  if (unit.isDead) return GiveUpPlace(unit);
  if (isFuYouZhiXin && master) {
    StepAsHeart(unit);
  } else {
    // Does not replace Decide: it sets tempAtkTime to 0, so no attack begins while AtkCd is above
    // 0, and the walking methods test the same conditions themselves.
    ShowControlEffects(unit);
    Decide(unit);
  }
  tempAtkTime += Clock::Delta();
}

void AIfriendC::GiveUpPlace(const StatusC& unit) {
  const bool followsHeroHimself = unit.summonType == SummonType::Summon || unit.summonType == SummonType::DeathTroops;
  // The master of a Summon or DeathTroops unit outlives it. That of any other goes with the unit,
  // unless chongsheng is not 0.
  if (!followsHeroHimself && unit.baseSkillAttr.chongsheng == 0) Destroy(master);
}

void AIfriendC::StepAsHeart(StatusC& unit) {
  myStatus = AIStatus::Moving;
  const Vec3 hero = GetMasterPosition();
  if (PlanarDistance(hero, unit.Position()) > kHeartDistance) {
    // Aims at the point 3 away from the hero on the unit's own side: with the hero at x 0 and the
    // unit at x 10, it walks to x 3.
    WalkTo(unit, MoveTowards(hero, unit.Position(), kHeartDistance));
  } else {
    unit.Halt();
  }
  // BeginsAttack comes last because a true answer uses up the waiting time, which a flinching unit
  // should keep. The strike follows at once, without waiting for a message.
  if (FindClosest(unit) && !unit.flinch && BeginsAttack(unit)) {
    unit.AtkBaseNear(followTarget, fenlieTargetList_);
  }
}

void AIfriendC::ShowControlEffects(StatusC& unit) {
  if (IsHeld(unit)) {
    unit.Stand();
    unit.DoIdleAni();
  } else if (IsLedAstray(unit)) {
    unit.DoMoveAni();
  } else {
    return;
  }
  tempAtkTime = 0;
}

void AIfriendC::Decide(StatusC& unit) {
  if (unit.isAggress) {
    searchEnemyRange = kAggressiveSight;
    // Frees the unit from the distance limit in Fight, which would otherwise call it back from so
    // wide a search.
    isAlly = true;
  }
  switch (myStatus) {
    case AIStatus::Idle:
      FindClosest(unit);
      if (!followTarget) WalkToPlace(unit);
      // Goes on even without a target; Fight then returns to Idle. With nobody in sight the two
      // states alternate, and the walk home is renewed on each Idle step.
      myStatus = AIStatus::Moving;
      return;
    case AIStatus::FollowHero:
      // A unit under control stays in this state after arriving, and so seeks no targets until
      // CancelControl.
      if (WalkToPlace(unit) && !isInControll) myStatus = AIStatus::Idle;
      return;
    case AIStatus::Moving: return Fight(unit);
  }
}

void AIfriendC::Fight(StatusC& unit) {
  if (isInControll || (!isAlly && glm::distance(unit.Position(), GetMasterPosition()) > heroLeaderRange)) {
    myStatus = AIStatus::FollowHero;
    followTarget = {};
    return;
  }
  const bool isInRange = FindClosest(unit);
  if (!followTarget) {
    myStatus = AIStatus::Idle;
  } else if (!isInRange) {
    Chase(unit);
  } else if (BeginsAttack(unit)) {
    // Makes the unit's own position its destination, so that it does not walk on during the
    // attack.
    unit.SetDestination(unit.Position());
    unit.DoAtkAni(false);
  }
}

void AIfriendC::Chase(StatusC& unit) {
  // Lets a stroke play out: no walking while its animation runs and the waiting time has not
  // passed.
  const bool isStriking = unit.myAniType == AniStatus::atk && tempAtkTime < unit.totalHData.AtkCd;
  if (isStriking || IsHeld(unit) || IsLedAstray(unit)) return;
  xunluWait_ -= Clock::Delta();
  // Between two choices of an approach point the unit keeps its old destination. A building gets a
  // fresh one on each call.
  if (xunluWait_ > 0 && !followTarget->isBuild) return unit.DoMoveAni();
  xunluWait_ = kChasePeriod;
  WalkTo(unit, ApproachPoint(unit, *followTarget));
}

// Chooses the target, and answers whether it is in range.
bool AIfriendC::FindClosest(StatusC& unit) {
  const Ref<AttackTriggerC> hero = Battle().playerAttackC;
  const bool heroFights = !isInControll && !isFuYouZhiXin && hero && hero->tempAtkTime > 0;
  const BattleTeam enemies = Opposite(unit.FightSide());
  const float range = unit.totalHData.AtkRange;
  // While the hero attacks, a sight of 6 becomes 10. Units under control and those that hover at
  // their master do not get this.
  const float sight = searchEnemyRange + (heroFights ? kSightWhileHeroFights : 0);
  followTarget = Battle().isAtkCastle ? TargetAtCastle(unit, sight) : NearestUnit(enemies, unit.Position(), sight);
  unit.myTarget = followTarget;
  const bool isInRange = followTarget && PlanarDistance(unit.Position(), followTarget->Position()) <= range;

  fenlieTargetList_.clear();
  if (isInRange && unit.HasMultiTargetAttack()) fenlieTargetList_ = UnitsWithin(enemies, unit.Position(), range);
  // Buildings count only where there is nobody else.
  const auto isBuilding = [](const Ref<StatusC>& other) { return other->isBuild; };
  // For an empty list all_of is true and nothing is erased. Two units and a building lose the
  // building; two buildings alone both stay.
  if (!std::ranges::all_of(fenlieTargetList_, isBuilding)) std::erase_if(fenlieTargetList_, isBuilding);
  return isInRange;
}

// When the time has come it turns to the target and answers true.
bool AIfriendC::BeginsAttack(StatusC& unit) {
  // Needs a followTarget, so callers ask FindClosest first and come here only when it answers
  // true.
  if (unit.isSheep || tempAtkTime < unit.totalHData.AtkCd) return false;
  tempAtkTime = 0;
  unit.TurnTo(followTarget->Position() - unit.Position());
  return true;
}

// At its own height. Without a master that of its group, else the hero's; without a hero where it stands.
Vec3 AIfriendC::GetMasterPosition() const {
  const BattleScene& level = Battle();
  Ref<Object> anchor = master;
  if (!anchor && troopIndex >= 0 && troopIndex < std::ssize(level.TeamTranList))
    anchor = level.TeamTranList[troopIndex];
  if (!anchor) anchor = level.playerStatus ? level.playerStatus->Owner() : Owner();
  const Vec3 place = sentTo_.value_or(anchor->Position());
  // Taking the unit's own height keeps a difference in level out of the distance that Fight
  // measures in three dimensions.
  return {place.x, Owner().Position().y, place.z};
}

// Answers whether it is there.
bool AIfriendC::WalkToPlace(StatusC& unit) {
  if (IsHeld(unit) || IsLedAstray(unit)) return false;
  const Vec3 place = GetMasterPosition();
  // Arriving within 1 is enough; the unit then halts instead of pressing on to the exact point.
  if (PlanarDistance(place, unit.Position()) > kAtPlaceWithin) {
    WalkTo(unit, place);
    return false;
  }
  unit.Halt();
  unit.DoIdleAni();
  return true;
}

}  // namespace ember
