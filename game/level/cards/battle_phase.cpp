// The phase of the battle: the buildings work, both sides fight, and the outcome leads to the next year or to the end.
#include <algorithm>

#include "engine/base/text.h"
#include "engine/draw/figure/figure.h"
#include "engine/draw/floating_texts.h"
#include "game/combat/hero/example_actor.h"
#include "game/combat/skills/skill_window.h"
#include "game/framework/sound_system.h"
#include "game/level/cards/board_camera.h"
#include "game/level/cards/buildings.h"
#include "game/level/cards/game_manager.h"
#include "game/level/cards/random_events.h"
#include "game/level/level_parts.h"
#include "game/level/level_view.h"
#include "game/level/runs/migong_manager.h"
#include "game/level/runs/mode_rules.h"
#include "game/level/units/spawn_player.h"
#include "game/level/units/unit_manager.h"

namespace ember {
namespace {

constexpr int kWon = 1, kLost = 2;
constexpr float kAfterFightSeconds = 1;
constexpr float kBeforeFightSeconds = 0.5f;
constexpr float kAfterTextsSeconds = 0.05f;
constexpr int kTextsOfAFullBoard = 100;
constexpr int kGoldOfAYear = 10;
constexpr int kYearOfArenaBoard = 10;

struct Opening {
  int kind;
  GamePhase phase;
};
constexpr Opening kOpenings[] = {{kEventYear, GamePhase::EventPhase},
                                 {kStratagemYear, GamePhase::StratagemChoose},
                                 {kShopYear, GamePhase::Shop},
                                 {kExpansionYear, GamePhase::Expansion}};

// A kind outside the table, such as a plain or a boss year, opens with the choice of a reward
// card.
GamePhase OpeningOf(int kind) {
  const auto opening = std::ranges::find(kOpenings, kind, &Opening::kind);
  return opening == std::end(kOpenings) ? GamePhase::RewardCard : opening->phase;
}

// The texts float at speed 1, whatever the player has chosen; a pause does not count.
Routine WaitForYearBuildingFloatTexts(float seconds) {
  // The second condition keeps the loop going through a pause even when the time is up, as setting
  // the speed after it would end the pause.
  for (float waited = 0; waited < seconds || Clock::Scale() == 0;) {
    if (Clock::Scale() > 0) {
      // Set anew in each frame, in case the speed is changed during the wait. At speed 1 real time
      // and the texts' time run alike.
      Clock::SetScale(1);
      waited += Clock::RealDelta();
    }
    co_await NextFrame();
  }
  Clock::SetScale(Battle().CurGameSpeed);
}

Routine LetBuildingsWork(bool isBeforeFight) {
  const Ref<FloatingTexts> texts = FloatingTexts::Main();
  const int most = texts ? std::exchange(texts->most, kTextsOfAFullBoard) : 0;
  // Gives the texts their former limit back however the routine ends, also when it is stopped
  // during a wait.
  const AtExit fewerTexts([texts, most] {
    if (texts) texts->most = most;
  });
  GameManager& manager = Game();
  // In this mode the && stops before the call, so the buildings do not work at all.
  const bool hasWorked = PlayMode() != WanFaType::PvpZhanGuo && TrigerYearBuildingEddect();
  // Comes after the buildings have worked and before any wait, so the count is taken ahead of the
  // fight.
  manager.CaptureThreeStarSoldierCountBeforeBattle();
  if (hasWorked && texts) {
    // Long enough for the last text to fade, and never under the usual pause: a lifetime of 1.2
    // gives 1.25 seconds, one of 0.3 gives 0.55.
    const float seconds = std::max(texts->lifetime, kBeforeFightSeconds) + kAfterTextsSeconds;
    co_await manager.StartRoutine(WaitForYearBuildingFloatTexts(seconds));
  } else if (hasWorked || isBeforeFight) {
    // Reached before a fight in which no building worked, or when there is nothing to show texts
    // with. A round without a fight whose buildings did nothing goes on at once.
    co_await Seconds(kBeforeFightSeconds);
  }
}

void StopCountingAndAiming() {
  View().EndCounting();
  if (Battle().exActor) Battle().exActor->CancelManualSkillTargeting();
}

// Until the outcome is acted on. Only who is at rest, so that no blow is cut off.
void LetVictorsCheer() {
  for (const Ref<StatusC>& unit : Battle().ListedUnits()) {
    const Ref<Figure> figure = unit->GetSkeletonAnimator();
    // Called in each frame of the delay, so a unit that is still striking joins in once it is
    // idle. One that cheers is no longer idle and is not started over.
    if (figure && figure->CurrentAnimation() == "idle") figure->Play("cheer", {.loop = true});
  }
}

void EndLevel(bool won) {
  View().CloseBoard();
  // A normal level that is won goes on to its story or result, and the call below is left to all
  // other endings.
  if (won && PlayMode() == WanFaType::Normal) return Master().ShowStoryOrResult();
  Master().EndLevel(won);
}

void ReturnToCell(StatusC& unit) {
  unit.StopTimed();
  unit.ResetStatus(Vec3(0), true);
  // Brings back units that were switched off during the fight as well.
  unit.Owner().SetActive(true);
  unit.ClearAllTemporaryBuffs();
  unit.skillWindow->ResetSkillStates();
  unit.skillWindow->ResetTianshiZhiLiUses();
  // Last, because the steps above wipe buffs and skill states, and the passive effects have to be
  // laid on the clean unit.
  unit.skillWindow->ReapplyPassiveEffects();
}

void ClearField() {
  Armies().ClearBattleInfo();
  for (const Ref<StatusC>& unit : Armies().BoardUnits()) ReturnToCell(*unit);
  if (Battle().exActor) Battle().exActor->ResetAllCooldowns();
}

void DismissDemons() {
  for (const Ref<StatusC>& ally : Master().GetNewestAllys(true)) {
    // Looks for a part of the name, so a copy with something added to it is found too.
    if (!ally || !Contains(ally->Owner().Name(), "DemonWarrior")) continue;
    ally->RemoveProBar();
    Destroy(Ref(ally->Owner()));
  }
  // The list of allies is renewed after the removal, so that it does not go on holding the
  // dismissed ones.
  Armies().spawnPlayerC->RefreshAlly();
}

}  // namespace

bool BattlePhase::IsSettlementOnly() const {
  return PlayMode() == WanFaType::PvpFormation || manager.IsHuanJinEventRoundSettlementPending;
}

bool BattlePhase::IsBossBattle() const {
  if (manager.IsHuanJinEnemyBattleActive && Armies().IsCurrentHuanJinBossBattle()) return true;
  return manager.KindOfYear(manager.RealRound()) == kBossYear;
}

void BattlePhase::Enter() {
  if (!IsSettlementOnly()) Audio().Play("inbattle", SoundLayer::BG);
  Battleing = true;
  // Update does nothing until isFinishSpawn is set. Without that it would ask for a winner before
  // the armies stand.
  isFinishSpawn = BattleOver = false;
  curExitDelay = IsSettlementOnly() ? 0 : kAfterFightSeconds;
  // Comes after the flags are set, because the routine changes them itself when it is done.
  manager.StartRoutine(IsSettlementOnly() ? CompleteSettlementOnlyRound() : DelayEnter());
}

Routine BattlePhase::DelayEnter() {
  co_await manager.StartRoutine(LetBuildingsWork(true));
  View().MarchOut();
  Armies().BattleSpawn();
  co_await Until(
      [] { return Armies().LeftFormationComplete && Armies().RightFormationComplete && Armies().BattleReadyComplete; });
  isFinishSpawn = true;
}

Routine BattlePhase::CompleteSettlementOnlyRound() {
  co_await manager.StartRoutine(LetBuildingsWork(false));
  BattleOver = isFinishSpawn = true;
  // With nobody to fight, the round counts as won, so ActOnOutcome takes no hearts for it.
  Result = kWon;
  // The board is saved only after the buildings have worked, so the text holds what they have
  // added to it.
  if (PlayMode() == WanFaType::PvpFormation && manager.RealRound() == kYearOfArenaBoard)
    manager.SavePvpeFormationData();
}

void BattlePhase::Update() {
  if (!Battleing || !isFinishSpawn) return;
  // Without a fight the routine has set the outcome already, and the armies must not be asked to
  // overwrite it.
  if (!IsSettlementOnly()) BattleOver = Armies().BattleOver(Result);
  if (!BattleOver) return;
  StopCountingAndAiming();
  LetVictorsCheer();
  if ((curExitDelay -= Clock::Delta()) > 0) return;
  // Cleared before acting, so that the outcome of one battle is acted on once, here or in
  // EndCheers.
  Battleing = false;
  ActOnOutcome();
}

bool BattlePhase::IsTowerStop() const {
  return manager.IsHuanJinEventRoundSettlementPending || manager.IsHuanJinEnemyBattleActive;
}

// A stop in the tower is never the last year, whatever the round, as play goes back to the cards
// after it.
bool BattlePhase::IsLastYear() const { return !IsTowerStop() && manager.RealRound() >= manager.CurMaxRound; }

// Only the last fight matters where leaving neither pays nor keeps anything.
bool BattlePhase::EndCheers() {
  // Cuts the rest of the cheering short, but only for a victory that is already decided. In other
  // cases it changes nothing and gives false.
  if (!Battleing || !BattleOver || Result != kWon || !(IsLastYear() || Rules().settle)) return false;
  Battleing = false;
  ActOnOutcome();
  return Master().IsWon();
}

void BattlePhase::ActOnOutcome() {
  const bool won = Result == kWon;
  if (IsLastYear() || PlayMode() == WanFaType::PvpZhanGuo) return EndLevel(won);
  // The loss is taken before the hearts are read, so a defeat that uses up the last of them ends
  // the level in the next line.
  if (Result == kLost) manager.ChangePlayerHp(-kFullHearts);
  if (manager.CurPlayerHp() == 0) return EndLevel(false);
  if (!IsTowerStop()) return BeginNextYear();

  manager.ResumeNextCardUsage();
  manager.SwitchPhase(GamePhase::CardUsage);
  // Both come after the change of phase. Exit still asks whether the settlement is pending, and
  // would miss the year without a fight if the mark were gone by then.
  manager.FinishHuanJinEventRoundSettlement();
  manager.FinishHuanJinEnemyBattle(won);
}

void BattlePhase::BeginNextYear() {
  // Set before the switch, so that the phase that opens the year finds its kind in place.
  manager.CurLevelType = manager.KindOfYear(manager.Round());
  manager.SwitchPhase(OpeningOf(manager.CurLevelType));
  if (Rules().hasWaves) Master().wujinLevel = manager.RealRound();
}

void BattlePhase::Exit() {
  StopCountingAndAiming();
  // The calendar moves on first, as the expiry of buffs and the year shown below are to go by the
  // new date.
  manager.calendar.EndYear();
  if (manager.IsHuanJinEventRoundSettlementPending) manager.randomEventManager->PassYearWithoutFight();
  manager.randomEventManager->RemoveExpiredRandomEventBuffs();
  // Paid whether the fight was won, lost or did not take place.
  Master().AddStone(kGoldOfAYear);

  // A round without a fight has left no battle to clear, and its units stay as they are.
  if (!IsSettlementOnly()) ClearField();
  Battle().isGameStart = false;
  View().ShowYear(manager.RealRound());
  DismissDemons();
  manager.cameraManager->MoveToStartPosition();
}

}  // namespace ember
