// The shots of an attack, and what a hit brings besides damage: marks that pay the killer, knock-back, control by
// chance.
#include <algorithm>

#include "engine/base/number.h"
#include "engine/space/agent.h"
#include "engine/space/ground.h"
#include "engine/time/clock.h"
#include "game/combat/battle_scene.h"
#include "game/combat/look/floating_text.h"
#include "game/combat/look/vfx.h"
#include "game/combat/shots/bullet_status.h"
#include "game/combat/skills/skill_buff.h"
#include "game/combat/skills/skill_window.h"
#include "game/combat/unit/ani_to_event.h"
#include "game/combat/unit/chance.h"
#include "game/combat/unit/status.h"
#include "game/combat/unit/unit_search.h"
#include "game/data/tables/all_config_controller.h"

namespace ember {
namespace {

// Lets an attacker release its shots and records on the struck unit what the hit is to bring
// later. AtkBaseNear settles the target and ReleaseShots the pattern, while AtkBuff and
// MarkForGrowth run on the victim and write marks naming the attacker. The marks pay nothing until
// the victim dies for good, when PayKiller turns them into life, stone and growth. Knock-back and
// webs share a single flinch, begun by BeginFlinch and moved on each frame by MoveFlinching.
constexpr int kPlainDarkSoldier = 6001;
constexpr int kMostLifeGained = 9999;
constexpr int kChaosRain = 503;
constexpr int kChaosThunder = 116;
constexpr float kKnockBack = 3;
constexpr float kKnockBackSeconds = 0.3f;
constexpr float kWebSeconds = 0.5f;
constexpr float kRandomControlSeconds = 2;
constexpr float kTroopControlShare = 0.2f;  // of a hero's chance
constexpr size_t kHeads = 5;
constexpr float kStepBack = 1;  // as far as one gets between the beginning of a blow and its hit moment

// The run keeps what the player's heroes gain by kills.
bool GainsForTheRun(const StatusC& killer) { return killer.isHero && killer.myTeam == BattleTeam::BlueTeam; }

// The member pointer picks which of the killer's growth fields rises, and the totals are rebuilt
// at once so that it counts. A blue hero's gain also goes into the run. Nothing happens if the
// killer is gone.
void Grow(Ref<StatusC> killer, float gain, std::string_view word, float StatusC::* own, float& ofRun) {
  if (gain <= 0 || !killer) return;
  ShowFloatingText(killer->Position() + kUp * 0.75f, std::string(word) + ShortestText(gain), kFloatingBlue);
  (*killer).*own += gain;
  killer->CalculateStatus();
  if (GainsForTheRun(*killer)) ofRun += gain;
}

void Shoot(StatusC& attacker, Vec3 from, Ref<StatusC> target, int bounces = 0) {
  if (!target) return;
  if (const auto shot = MakeShot(attacker.attackPrefab, from, attacker.Forward())) {
    shot->Setting(attacker, target, 0, bounces);
  }
}

void ShootFromHeads(StatusC& attacker, size_t count, std::span<const Ref<StatusC>> targets) {
  const std::vector<Vec3> heads = attacker.model ? attacker.model->HeadPoints() : std::vector{attacker.AttackPoint()};
  for (size_t i = 0; i < std::min(count, heads.size()); ++i) {
    // Each head draws for itself, so several may pick the same target. The caller makes sure that
    // targets is not empty.
    Shoot(attacker, heads[i], targets[RandomInt(0, std::ssize(targets))]);
  }
}

void ReleaseShots(StatusC& attacker, Ref<StatusC> target, std::span<const Ref<StatusC>> targets) {
  const BaseSkillAttribute& has = attacker.baseSkillAttr;
  // The patterns exclude one another, in this order: a single shot, then sanxianAtk, then
  // wutoulongAtk, then split shots.
  if (targets.empty() || !attacker.HasMultiTargetAttack()) {
    Shoot(attacker, attacker.AttackPoint(), target, attacker.tanshegongji);
  } else if (has.sanxianAtk > 0) {
    // A sanshe of 2 asks for 5 shots, but a model with 3 heads fires 3; a negative sum fires none.
    ShootFromHeads(attacker, std::max(has.sanshe + 3, 0), targets);
  } else if (has.wutoulongAtk > 0) {
    ShootFromHeads(attacker, kHeads, targets);
  } else {
    // One shot for each target at most: a fenlieCount of 3 with 2 targets makes 2 shots.
    for (int i = 0; i < has.fenlieCount && i < std::ssize(targets); ++i) {
      Shoot(attacker, attacker.AttackPoint(), targets[i]);
    }
  }
  // The wave comes on top of whichever pattern was fired.
  if (has.ciYuanBo <= 0) return;
  if (const auto wave = MakeShot(GetSkillPerfab("CiYuanBo"), attacker.Position() + kUp * 0.6f, attacker.Forward())) {
    wave->Setting(attacker, target, has.ciYuanBo);
  }
}

}  // namespace

// Whoever has just stepped back is still struck, but no blow goes across the field to the next target.
void StatusC::AtkBaseNear(Ref<StatusC> followTarget, std::span<const Ref<StatusC>> targets) {
  if (isDead) return;
  const float reach = totalHData.AtkRange + kStepBack;
  if (followTarget && PlanarDistance(Position(), followTarget->Position()) > reach) {
    // With a range of 2 the blow reaches 3. If the target is farther off, the nearest opponent
    // within that reach takes its place, and if there is none the blow is lost.
    followTarget = NearestUnit(Opposite(FightSide()), Position(), reach);
  }
  if (followTarget && !flinch) ReleaseShots(*this, followTarget, targets);
  // Set even when nothing was fired, or DoAtkAni would refuse every further blow.
  myAniType = AniStatus::idle;
}

// Runs on the struck unit. A later hit with the same gift overwrites the mark, so the last such
// attacker is the one rewarded.
void StatusC::AtkBuff(StatusC& attacker) {
  const BaseSkillAttribute& has = attacker.baseSkillAttr;
  if (has.heizhishu > 0) SetHeiZhiShu(attacker);
  if (has.nueduoshu > 0 && attacker.skillWindow) {
    toBeNueDuo = attacker.skillWindow->onHitMarks.plunder;
    toBeNueDuoChance = attacker.skillWindow->onHitMarks.plunderChance;
    toBeNueDuoAtker = attacker;
  }
  if (has.minmie > 0) {
    // Both are needed: the flag makes DoDeadAni skip DecideRebirth, where an angel could still
    // help, and the zero removes the unit's own rebirth.
    toBeMinMie = true;
    baseSkillAttr.chongsheng = 0;
  }
  if (has.shoumingkongzhi > 0) {
    toBeShouMing = has.shoumingkongzhi;
    toShouMingAtker = attacker;
  }
  MarkForGrowth(attacker);
}

// The two marks that magic leaves too.
void StatusC::MarkForGrowth(StatusC& attacker) {
  if (!attacker.skillWindow) return;
  const OnHitMarks& marks = attacker.skillWindow->onHitMarks;
  if (marks.geSongZhe > 0) {
    toBeGeSongZhe = marks.geSongZhe;
    toGeSongAtker = attacker;
  }
  if (marks.moFaJin > 0) {
    toBeMoFaJin = marks.moFaJin;
    toMoFaJinAtker = attacker;
  }
}

void StatusC::SetHeiZhiShu(StatusC& attacker) {
  const BaseSkillAttribute& has = attacker.baseSkillAttr;
  // An id of 6100 with a jinjiwwenshu of 2 raises 6102; without an id the plain soldier is raised.
  toBeHeiId = has.heixuquId > 0 ? has.heixuquId + has.jinjiwwenshu : kPlainDarkSoldier;
  toBeHeiZhiJun = has.heizhishu;
  atkerHeiZhiJun = attacker;
}

void StatusC::PayKiller() {
  BattleScene& battle = Battle();
  // The limit is tested before the gain, so a killer at exactly 9999 is still paid once more.
  if (StatusC* killer = toShouMingAtker.Get(); killer && toBeShouMing > 0 && killer->buffHData.Hp <= kMostLifeGained) {
    // The total grows first to give the healing room. The same amount goes into buffHData, from
    // which the next CalculateStatus builds the total anew.
    killer->totalHData.Hp = ClampedSum(killer->totalHData.Hp, toBeShouMing);
    killer->buffHData.Hp += toBeShouMing;
    killer->HealAndTell(toBeShouMing);
    if (GainsForTheRun(*killer)) battle.Run().skillHpAdd = ClampedSum(battle.Run().skillHpAdd, toBeShouMing);
  }
  const bool plundered = myTeam == BattleTeam::RedTeam && toBeNueDuo > 0 && toBeNueDuoAtker &&
                         toBeNueDuoAtker->myTeam == BattleTeam::BlueTeam;
  if (plundered && Chance(toBeNueDuoChance)) {
    battle.AddStone(toBeNueDuo);
    ShowFloatingText(toBeNueDuoAtker->Position() + kUp, "金币+" + std::to_string(toBeNueDuo), kFloatingYellow);
  }
  Grow(toMoFaJinAtker, toBeMoFaJin, "法+", &StatusC::killApAdd, battle.Run().moFaJinAdd);
  Grow(toGeSongAtker, toBeGeSongZhe, "攻+", &StatusC::geSongZheAtkAdd, battle.Run().geSongZheAdd);
}

void StatusC::FlichTarget(const StatusC& attacker) {
  if (isBuild || daxingdanwei) return;
  if (Chance(attacker.baseSkillAttr.qibingchangqiang)) Flinch(attacker);
  // A zhuwang of 30 counts in full for a hero and as 6 for a troop. If the knock-back has just
  // begun, the web does nothing.
  if (FineChance(attacker.baseSkillAttr.zhuwang * (attacker.isHero ? 1 : kTroopControlShare))) FlinchZhuWang();
}

void StatusC::Flinch(const StatusC& attacker) {
  if (flinch) return;
  Vec3 end = Position() + attacker.Forward() * kKnockBack;
  // The end is moved to the nearest ground the unit may stand on, or kept if none lies within 10.
  end = SceneMesh().Nearest(end, 10, isfly ? kFlyingArea : kWalkingArea).value_or(end);
  end.y = 0;
  // When less than 1 of the way is left, as at the edge of the ground, the unit is held for the
  // time but not moved.
  BeginFlinch(kKnockBackSeconds, glm::distance(Position(), end) >= 1 ? std::optional(end) : std::nullopt);
}

void StatusC::FlinchZhuWang() {
  if (flinch) return;
  BeginFlinch(kWebSeconds, std::nullopt);
  ShowEffectOn(GetSkillPerfab("ZhuSiShuFu"), Owner(), kWebSeconds);
}

void StatusC::BeginFlinch(float seconds, std::optional<Vec3> end) {
  flinch = true;
  flinchTime_ = seconds;
  flinchEnd_ = end;
  if (Agent* agent = UsableAgent()) agent->SetStopped(true);
}

void StatusC::MoveFlinching() {
  if (flinchTime_ <= 0) {
    flinch = false;
    // A unit that died during the flinch stays halted.
    if (Agent* agent = UsableAgent(); agent && !isDead) agent->SetStopped(false);
    return;
  }
  // The share is of the way still left, which gives an even pace: with 0.3 seconds and frames of
  // 0.1 it covers a third, then half of the rest, then all of it. The cap keeps a long frame from
  // overshooting.
  const float share = std::min(Clock::Delta() / flinchTime_, 1.f);
  if (flinchEnd_) Owner().SetPosition(Battle().CheckInBoundPos(glm::mix(Position(), *flinchEnd_, share)));
  flinchTime_ -= Clock::Delta();
}

void StatusC::ApplyShouGeZheBuff(StatusC& user) {
  static constexpr std::array kControls = {BuffType::BuffStun, BuffType::BuffMeiHuo, BuffType::BuffKongJu,
                                           BuffType::BuffChanrao};
  if (!isDead) ApplyBuff(user, kControls[RandomInt(0, kControls.size())], kRandomControlSeconds, 0);
}

float StatusC::GetControlSkillHitChance(BuffType type, float hitChance) const {
  static constexpr std::array kHard = {BuffType::BuffChanrao, BuffType::BuffKongJu, BuffType::BuffMeiHuo,
                                       BuffType::BuffBianYang, BuffType::BuffMaBi};
  // A chance of 50 becomes 10 against a troop for the listed kinds; other kinds, and heroes, keep
  // the full 50.
  return !isHero && std::ranges::count(kHard, type) > 0 ? hitChance * kTroopControlShare : hitChance;
}

void StatusC::HunDunGongJi(StatusC& attacker) {
  const bool plainTroop = attacker.summonType == SummonType::normalTroops && !attacker.isHero;
  // A hundunmofa of 30 counts as 15 for a plain troop.
  if (!Chance(attacker.baseSkillAttr.hundunmofa / (plainTroop ? 2 : 1))) return;
  const Rec<Skills> skill = Tables().GetSkillsLvid(RandomInt(0, 2) == 1 ? kChaosRain : kChaosThunder, 1);
  if (skill) CastRowAt(skill, attacker, Position(), 2);
}

}  // namespace ember
