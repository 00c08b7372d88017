/*
 * Drives the level from phase to phase, and looks after game speed, pause and hearts. The phase
 * objects are made on awakening, DoStart sets up the run before the first phase is entered, and
 * from then on Step updates the current phase, which asks for the next one through SwitchPhase.
 * The current phase is held twice, as a type and as a pointer, and both change together in
 * ResumeInPhase. The chosen speed is kept apart from the clock's scale, so a pause does not lose
 * it.
 */
#include "game/level/cards/game_manager.h"

#include <algorithm>

#include "engine/object/types.h"
#include "engine/store/preferences.h"
#include "game/combat/hero/example_actor.h"
#include "game/core/preference_keys.h"
#include "game/data/tables/level_rows.h"
#include "game/level/cards/board.h"
#include "game/level/cards/board_camera.h"
#include "game/level/cards/bonds.h"
#include "game/level/cards/card_effects.h"
#include "game/level/cards/random_events.h"
#include "game/level/cards/sell_place.h"
#include "game/level/level_parts.h"
#include "game/level/level_view.h"
#include "game/level/runs/floor/huanjin_map.h"
#include "game/level/runs/migong_manager.h"
#include "game/level/runs/temp_data_save.h"
#include "game/level/units/pools.h"
#include "game/level/units/unit_manager.h"
#include "game/level/units/vfx_creater.h"

namespace ember {
namespace {

const RegisterComponent<GameManager> kRegistered("GameManager");

constexpr double kGoalRefreshSeconds = 0.1;

}  // namespace

// Stores each object under its class's own kType, by which ResumeInPhase and PhaseOf look it up. A
// phase missing from the list in OnAwake makes that lookup throw.
template <class... Kinds>
void GameManager::Register() {
  ((phaseStates[Kinds::kType] = std::make_unique<Kinds>(*this)), ...);
}

void GameManager::OnAwake() {
  Register<CardUsagePhase, BattlePhase, CardRewardPhase, ExpansionPhase, ShopPhase, EventPhase, StratagemChoosePhase>();
  unitManager = FindComponent<UnitManager>(Hidden::Include);
  poolManager = FindComponent<PoolManager>(Hidden::Include);
  vfxCreater = FindComponent<VfxCreater>(Hidden::Include);
  // Hidden objects are searched too, since the map's object is active only while the floor is
  // open.
  huanJinMap = FindComponent<HuanJinMap>(Hidden::Include);
}

void GameManager::DoStart() {
  const TempDataSave& run = ThisRun();
  // Any stored value other than 2 becomes 1, and SetGameSpeed writes the result back.
  SetGameSpeed(Preferences::GetInt(PreferenceKey::kBattleSpeed, 1) == 2 ? 2 : 1);
  CurMaxRound = std::ssize(run.LevelSequences);
  _curPlayerHp = kFullHearts;
  LogMessage("{}", run.heroCurFormations);

  randomEventManager->ClearRandomEventBuffs();
  InitCardPoolsFromOuterFormation();
  InitializeThreeStarConditionProgress();
  InitializeHuanJinMode();
  if (MiGongManager::IsRealTime()) return gridSystem->Owner().SetActive(false);

  View().OpenBoard();
  gridSystem->InitMapTex(ThisLevel()->MapName);
  if (run.wanfa == WanFaType::PvpZhanGuo) {
    StartRoutine(StartPvpBattleAfterDefenderPreview());
  } else {
    SwitchPhase(GamePhase::CardUsage);
  }
}

// During Exit the type still names the old phase, so IsInPhase answers for that one until
// ResumeInPhase changes it. On the first switch there is nothing to leave.
void GameManager::SwitchPhase(GamePhase newPhase) {
  if (currentState) {
    View().LeavePhase(currentPhaseType);
    currentState->Exit();
  }
  ResumeInPhase(newPhase);
}

void GameManager::ResumeInPhase(GamePhase phase) {
  // Type and pointer are set before Enter, so code called from there already sees the new phase.
  // The view is told first as well, because phases open their panels in Enter.
  currentPhaseType = phase;
  currentState = phaseStates.at(phase).get();
  View().EnterPhase(phase);
  currentState->Enter();
  RefreshHuanJinActionButtons();
}

void GameManager::Step() {
  if (currentState) currentState->Update();
  if (!Clock::HasReached(nextThreeStarProgressRefreshTime, TimeKind::Real)) return;
  RefreshThreeStarConditionProgress();
  // Counted from now and not from the time that was due, so a long frame is not followed by a
  // burst of refreshes.
  nextThreeStarProgressRefreshTime = Clock::RealTime() + kGoalRefreshSeconds;
}

int GameManager::KindOfYear(int year) const {
  const std::vector<int>& kinds = ThisRun().LevelSequences;
  // Year 1 is entry 0; year 0 and years past the end are plain.
  return year >= 1 && year <= std::ssize(kinds) ? kinds[year - 1] : kPlainYear;
}

void GameManager::SetGameSpeed(float speed) {
  // The speed is rounded to one of two steps: 1.4 gives 1, and 1.5 gives 2.
  const int chosen = speed >= 1.5f ? 2 : 1;
  if (Battle().exActor) Battle().exActor->LetGo();
  Battle().CurGameSpeed = chosen;
  Clock::SetScale(chosen);
  Preferences::SetInt(PreferenceKey::kBattleSpeed, chosen);
}

void GameManager::PauseGame() {
  if (Battle().exActor) Battle().exActor->LetGo();
  // CurGameSpeed stays as it is, so that ContinueGame can return to it.
  GamePause = true;
  Clock::SetScale(0);
}

void GameManager::ContinueGame() {
  GamePause = false;
  Clock::SetScale(Battle().CurGameSpeed);
}

void GameManager::ChangePlayerHp(int delta) {
  // With 3 hearts, a change of -5 ends at 0. The event is raised afterwards and carries the
  // clamped number; RestorePlayerHp alone raises none.
  RestorePlayerHp(ClampedSum(_curPlayerHp, delta));
  ChangePlayerHpEvent.Raise([this] { return Owner().Path(); }, _curPlayerHp);
}

void GameManager::RestorePlayerHp(int hp) {
  _curPlayerHp = std::clamp(hp, 0, kFullHearts);
  View().ShowHearts(_curPlayerHp);
}

}  // namespace ember
