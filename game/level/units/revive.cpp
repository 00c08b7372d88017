// What the factory does while its units fight: it brings the dead back, heals, counts the kills, and lets the hero
// fight by himself whenever nobody steers him.
#include <algorithm>

#include "game/combat/ai/attack_trigger.h"
#include "game/combat/look/vfx.h"
#include "game/combat/skills/skill_window.h"
#include "game/level/units/level_links.h"
#include "game/level/units/spawn_player.h"
#include "game/level/units/unit_manager.h"

namespace ember {
namespace {

constexpr float kSecondsDead = 1.5f;
constexpr float kSecondsRising = 0.3f;
constexpr float kRisingEffectSeconds = 0.8f;
constexpr int kPercentForAll = 30;

}  // namespace

void SpawnPlayerC::LateChongSheng(StatusC& unit) { StartRoutine(ChongSheng(kSecondsDead, unit)); }

Routine SpawnPlayerC::ChongSheng(float seconds, Ref<StatusC> unit) {
  const auto isAwaited = [&] { return unit && unit->isPendingRevive && Battle().isGameStart; };
  co_await Seconds(seconds);
  if (!isAwaited()) co_return;
  ShowEffect(GetSkillPerfab("ChongSheng"), {.position = unit->revivePosition}, kRisingEffectSeconds);
  co_await Seconds(kSecondsRising);
  if (!isAwaited()) co_return;

  unit->RiseAgain();
  unitManager->RestoreRevivedBattleUnit(unit);
  if (unit->myTeam == BattleTeam::RedTeam) {
    JustRefreshEnemy();
    Battle().enemyChongShengNum = std::max(Battle().enemyChongShengNum - 1, 0);
  } else {
    RejoinSquad(*unit);
    RefreshAlly();
  }
}

void SpawnPlayerC::RecoverHero() { RecoverSelf(*Battle().playerStatus, 100); }

// The hero is one of the allies, so he is healed twice.
void SpawnPlayerC::RecoverTroops() {
  for (const Ref<StatusC>& ally : Battle().GetNewestAllys(true)) RecoverSelf(*ally, kPercentForAll);
  RecoverSelf(*Battle().playerStatus, kPercentForAll);
}

void SpawnPlayerC::ChangeToNoAi() {
  if (Battle().playerAttackC) Battle().playerAttackC->ChangeToNoAi();
}

void SpawnPlayerC::ChangeToUseAi() {
  if (Battle().playerAttackC) Battle().playerAttackC->ChangeToUseAi();
}

// Who has been steered to an event stays there until he has visited it, or he would be gone before.
void SpawnPlayerC::Step() {
  const Ref<StatusC> hero = Battle().playerStatus;
  if (!Battle().IsFighting() || !hero || hero->isInController) return;
  if (Battle().isPlayerAiMove || !IsHeroAtAnEvent()) ChangeToUseAi();
}

void SpawnPlayerC::InitPlayerMobileControl() {
  Battle().playerSkillWindow->InitPlayerMobile(Battle().exActor);
  SetTroopBtnIcons();
}

void SpawnPlayerC::RefreshEnemy(StatusC& dead) {
  if (dead.summonType <= SummonType::BuyTroops && !dead.isPvpDefend) ++(dead.isBoss ? shaBossNum : shaGuaiNum);
}

void SpawnPlayerC::JustRefreshEnemy() { Battle().GetNewestEnemys(true); }

}  // namespace ember
