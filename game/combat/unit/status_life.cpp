// A unit's life: its frame, its death and what follows, rebirth, and the reset for the next fight.
#include <algorithm>

#include "engine/draw/figure/animator.h"
#include "engine/object/types.h"
#include "engine/sound/source.h"
#include "engine/space/agent.h"
#include "engine/space/collider.h"
#include "engine/time/routine.h"
#include "engine/ui/point_follower.h"
#include "engine/ui/slider.h"
#include "game/combat/ai/ai_set.h"
#include "game/combat/battle_scene.h"
#include "game/combat/effects/status_effects.h"
#include "game/combat/look/vfx.h"
#include "game/combat/skills/skill_buff.h"
#include "game/combat/skills/skill_window.h"
#include "game/combat/unit/chance.h"
#include "game/combat/unit/status.h"
#include "game/combat/unit/unit_search.h"

namespace ember {
namespace {

// Carries a unit from its per-frame upkeep through death to removal, rebirth or a fresh start.
// Death takes the unit off the battle's lists and hands over to DoDeadAni, which settles whether
// it will rise again before LateDead starts, because that routine branches on isPendingRevive. The
// share of life to come back with travels in baseSkillAttr.chongsheng, written by DecideRebirth
// and spent by RiseAgain. ResetStatus wipes what a fight has left behind and rebuilds the totals
// from the remaining layers.
const RegisterComponent<StatusC> kRegistered("StatusC");

constexpr int kUndeadChance = 10;
constexpr int kDarkSoldiersAtLevel0 = 7;

void Show(Ref<Slider> bar, bool shown) {
  if (bar) bar->Owner().SetActive(shown);
}

// The first angel of the side that still can gives up one of its charges.
bool AngelSaves(BattleTeam side) {
  UnitList& angels = Battle().canFuhuoList;
  const auto found = std::ranges::find_if(angels, [&](Ref<StatusC> unit) { return unit && unit->myTeam == side; });
  if (found == angels.end()) return false;
  StatusC& angel = **found;
  // The last charge still saves: with 2 charges the first death leaves 1 and the angel stays
  // listed, the second leaves 0, hides its effect and strikes it off the list.
  if (--angel.baseSkillAttr.tianshizhili > 0) return true;
  if (angel.TianShiZhiLiVfx) angel.TianShiZhiLiVfx->SetActive(false);
  angels.erase(found);
  return true;
}

}  // namespace

void StatusC::OnCreated() {
  effects = Owner().Get<StatusEffects>();
  skillWindow = Owner().Get<SkillWindowC>();
  myAgent = Owner().Get<Agent>();
  mySource = Owner().Get<SoundSource>();
  if (const auto body = Owner().Get<Collider>()) body->SetSubject(this);
}

void StatusC::OnEnabled() { EnterSearches(*this); }

void StatusC::OnDisabled() {
  LeaveSearches(*this);
  // A unit that is merely switched off drops its effects here; one that is being destroyed skips
  // the undoing.
  if (effects && !Owner().IsDying()) effects->UndoAll();
}

void StatusC::OnMoved() {
  if (!isOutGameUnit) NoteUnitMoved();
}

void StatusC::Step() {
  // RiseAgain clears isDead but leaves myAniType at die, so the first step after a rebirth brings
  // the figure back to idle here.
  if (!isDead && myAniType == AniStatus::die) EnterState(AniStatus::idle, "ToIdle");
  Regenerate();
  if (flinch) MoveFlinching();
  if (isSumHasTime) CountLifeDown();
}

void StatusC::Regenerate() {
  // The unit's own recovery replaces the troop's, they do not add up: 5 of its own and 8 from the
  // troop heal 5.
  const int hp = baseSkillAttr.hpRecover > 0 ? baseSkillAttr.hpRecover : troopAddAttri.hpRecover;
  if (hp <= 0) return;
  regenerationTime_ += Clock::Delta();
  if (regenerationTime_ <= 1) return;
  regenerationTime_ = 0;
  if (curHp < totalHData.Hp) Heal(hp);  // which would show a number on a hale unit too
}

// With a bar that shows what is left of it.
void StatusC::LimitLife(float seconds) {
  // Set before the checks for a bar, so that a unit without one still runs out of time.
  isSumHasTime = true;
  sumAliveTime = maxSumTim = seconds;
  if (!Battle().UIPlaceObj) return;
  worldSpaceUi = ShowEffect(FindTemplate("Prefabs/UI/SummonUIBar"), {Battle().UIPlaceObj});
  if (!worldSpaceUi) return;
  worldSpaceUi->Get<PointFollower>()->Follow(uiPos);
  summonProgress = worldSpaceUi->Get<Slider>();
}

void StatusC::CountLifeDown() {
  sumAliveTime -= Clock::Delta();
  if (sumAliveTime <= 0) return SummonTimeOut();
  if (!summonProgress) return;
  summonProgress->SetRange(0, maxSumTim);
  summonProgress->Set(sumAliveTime);
}

// An expired summon does not pass through Death, so there is no die clip, no rebirth and no pay
// for a killer. The side is read first because the last line still needs it after the owner has
// been handed to Destroy.
void StatusC::SummonTimeOut() {
  BattleScene& battle = Battle();
  const bool left = myTeam == BattleTeam::BlueTeam;
  isSumHasTime = false;
  battle.UnregisterBattleUnit(*this, left);
  RemoveProBar();
  Destroy(Ref(Owner()));
  left ? battle.GetNewestAllys(true) : battle.GetNewestEnemys(true);
}

void StatusC::Death() {
  if (isDead) return;
  // Set before anything else, so that further calls for the same unit turn back at the check
  // above.
  isDead = true;
  curHp = 0;
  if (effects) effects->End(BuffType::BuffHeartControl);
  Halt();
  BattleScene& battle = Battle();
  battle.RequestAttackSound(dieClip, 1, 0.05f);
  DoDeadAni();
  const bool left = myTeam == BattleTeam::BlueTeam;
  battle.UnregisterBattleUnit(*this, left);
  if (left && isHero) ++battle.heroDeathCount;
}

void StatusC::DoDeadAni() {
  BattleScene& battle = Battle();
  RemoveProBar();
  // Buildings go without the die state and never reach DecideRebirth.
  if (isBuild) {
    ++(myTeam == BattleTeam::BlueTeam ? battle.canAtkInCastlePlayer : battle.canAtkInCastleEnemy);
    battle.ShowCastleDestory(buildDeadTrans ? buildDeadTrans->Position() : Position());
  } else {
    myAniType = AniStatus::die;
    ShowMovingFigure(false);
    if (animator) animator->SetTrigger("Die");
    ShowFalling(*this);
    if (!toBeMinMie && summonType != SummonType::Summon) DecideRebirth();
  }
  // Has to follow DecideRebirth: a boss that is about to return keeps its place on the boss bar.
  if (battle.shownBoss.Get() == this && !isPendingRevive) battle.ShowNextBoss();
  StartRoutine(LateDead());
}

void StatusC::DecideRebirth() {
  // A reference into the attributes, so a share set here lasts until RiseAgain takes it.
  int& percent = baseSkillAttr.chongsheng;
  // AngelSaves spends a charge, so it is asked last and only for a unit without a rebirth of its
  // own.
  if (percent == 0 && !isAlly && AngelSaves(myTeam)) percent = 100;
  // Succeeds once a fight at most, until ResetStatus clears the flag. A wanglingjiahu of 15 rolls
  // with 25, and success lifts a smaller share, say 30, to 100.
  if (wanglingdanwei && !isUseWangLingChongSheng && Chance(troopAddAttri.wanglingjiahu + kUndeadChance)) {
    isUseWangLingChongSheng = true;
    percent = 100;
  }
  if (percent <= 0) return;
  revivePosition = Position();
  isPendingRevive = true;
  Battle().LateChongSheng(*this);
}

// Both branches end by switching the owner off. Only a unit that stays dead leaves its side's
// count, raises a dark soldier and pays its killer; one that will rise keeps those for a later
// death.
Routine StatusC::LateDead() {
  CastAtDeath();
  if (isPendingRevive) {
    if (myTeam == BattleTeam::RedTeam) {
      ++Battle().enemyChongShengNum;
      Battle().JustRefreshEnemy();
    } else {
      Battle().RefreshAlly();
    }
    co_await Seconds(0.3f);
  } else {
    LeaveForGood();
    co_await Seconds(0.05f);
    RaiseDarkSoldier();
    PayKiller();
    co_await Seconds(1);
  }
  Owner().SetActive(false);
}

void StatusC::CastAtDeath() {
  if (xisheng) CastRowAt(xisheng, *this, Position(), 1);
  if (toBeDiYuZhiLu && toBeDiYuAtker) CastRowAt(toBeDiYuZhiLu, *toBeDiYuAtker, Position(), 1);
}

void StatusC::LeaveForGood() {
  for (; !myFuYouObjList.empty(); myFuYouObjList.pop_back()) Destroy(myFuYouObjList.back());
  if (isHero) return;
  BattleScene& battle = Battle();
  if (myTeam == BattleTeam::RedTeam) return battle.RefreshEnemy(*this);
  // The count drops only for allies, as the left operand is tested first; the last one to fall
  // ends the fight.
  if (isAlly && --battle.AllyCount == 0) battle.EndShow(false);
  battle.RefreshAlly();
}

// The player may keep only so many; the enemy any number.
void StatusC::RaiseDarkSoldier() {
  if (!atkerHeiZhiJun || !Chance(toBeHeiZhiJun)) return;
  BattleScene& battle = Battle();
  StatusC& raiser = *atkerHeiZhiJun;
  const bool forPlayer = raiser.myTeam == BattleTeam::BlueTeam;
  // A raiser of level 25 has a limit of 25 / 10 + 7 = 9, so at a count of 9 nothing more is
  // raised.
  if (forPlayer && battle.GetAllDeathNum() >= raiser.myLevel / 10 + kDarkSoldiersAtLevel0) return;
  toBeHeiZhiJunPos = Position();
  battle.SpawnHeiZhiJun(*this, raiser);
  forPlayer ? battle.GetNewestAllys(true) : battle.GetNewestEnemys(true);
}

void StatusC::RiseAgain() {
  // A LateDead still waiting would otherwise switch the risen unit off again.
  StopRoutines();
  Owner().SetPosition(revivePosition);
  Owner().SetActive(true);
  isDead = isPendingRevive = flinch = false;
  // Taking the share and leaving 0 keeps one grant from serving two deaths.
  HealPercent(std::exchange(baseSkillAttr.chongsheng, 0), false);
  // A small share could round down to nothing, and a living unit must have at least 1.
  curHp = std::max(curHp, 1);
  if (ChongShengLoopVfx) ChongShengLoopVfx->SetActive(false);
  if (skillWindow) skillWindow->UseUpRebirth();
}

void StatusC::ResetStatus(Vec3 targetPosition, bool isGridunit) {
  StopRoutines();
  if (effects) effects->UndoAll();
  if (skillWindow) {
    skillWindow->GiveBackKeptRebirth();
    skillWindow->RemovePassiveEffects(true);
  }
  // A fight sets it to 0 or 100 whatever the passives gave; they add theirs again.
  baseSkillAttr.chongsheng = 0;

  static_cast<HitMarks&>(*this) = {};
  static_cast<UnitConditions&>(*this) = {};
  myBuffDict.clear();
  myBeBuffDict.clear();
  buffHData = {};
  // The line above has wiped the life gained by kills, and the run's own record restores it for
  // the player's unit.
  if (Battle().playerStatus.Get() == this) buffHData.Hp = Battle().Run().skillHpAdd;
  isDead = isPendingRevive = isUseWangLingChongSheng = isUseHuiDaoGuoQu = flinch = hasLoggedWay_ = false;
  huDunHp = 0;
  revivePosition = Vec3(0);
  myAniType = AniStatus::idle;
  myTarget = {};
  if (const auto ai = Owner().Get<AIsetC>()) ai->ResetAIState();

  if (myAgent && !isGridunit) StartPositoin = targetPosition;
  ReturnToStart();
  // Filling up against the old total makes CalculateStatus see a share of 1: from 30 of 100 this
  // goes to 100, and with a new total of 120 the unit starts at 120.
  curHp = totalHData.Hp;
  CalculateStatus();
  ShowHealthBar(1);
  if (animator) {
    animator->Rebind();
    animator->SetTrigger("ToIdle");
  }
  if (summonType != SummonType::Summon) {
    isSumHasTime = false;
    sumAliveTime = maxSumTim = -1;
  }
  // SetFlyOrLand reads this flag, so it must be set first.
  battleFlyingNavMeshEnabled = !isGridunit;
  SetFlyOrLand();
}

void StatusC::UpdateHpShow() { ShowHealthBar(static_cast<float>(curHp) / std::max(totalHData.Hp, 1)); }

void StatusC::ShowHealthBar(float fill) {
  if (isDead) return;
  Show(myProgress, fill != 1);
  if (myProgress) myProgress->Set(fill);
  BattleScene& battle = Battle();
  if (battle.shownBoss.Get() == this && fill > 0) battle.ShowBossHp(fmt::format("{}/{}", curHp, totalHData.Hp), fill);
}

void StatusC::RemoveProBar() {
  Show(myProgress, false);
  if (summonProgress) Destroy(Ref(summonProgress->Owner()));
}

}  // namespace ember
