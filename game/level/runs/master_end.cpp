// The ways out of a level, and how a fight in real time is decided.
#include <algorithm>
#include <tuple>

#include "engine/app/application.h"
#include "engine/base/number.h"
#include "engine/object/scene.h"
#include "engine/store/preferences.h"
#include "game/combat/unit/status.h"
#include "game/core/events.h"
#include "game/core/preference_keys.h"
#include "game/data/tables/all_config_controller.h"
#include "game/framework/scene_system.h"
#include "game/level/cards/board_save.h"
#include "game/level/cards/game_manager.h"
#include "game/level/level_parts.h"
#include "game/level/level_view.h"
#include "game/level/runs/map_spawner.h"
#include "game/level/runs/migong_manager.h"
#include "game/level/runs/mode_rules.h"
#include "game/level/runs/temp_data_save.h"
#include "game/level/units/spawn_player.h"
#include "game/player/player_data_controller.h"
#include "game/player/request_helpers.h"

namespace ember {
namespace {

using namespace UINotifEnum;

// None before the first stage is passed.
std::optional<std::string> Award(ConfigGetAward kind, int stages) {
  if (stages == 0) return {};
  PlayerBaseHelper::OnGetAwardByConfigAsync(kind, ThisRun().migongId, stages);
  return Tables().GetHuanJingOrShouhuAwardByLevel(ThisRun().migongId, stages);
}

void GoHome(const std::vector<EventName>& events, const std::optional<std::string>& reward = {}) {
  if (Application::IsQuitting()) return;
  Scenes().CurrentSceneName = "GameHall";
  for (const EventName event : events) {
    if (event != OPEN_AWARD_PANEL) {
      SendEvent(event);
    } else if (reward) {
      SendEvent(OPEN_AWARD_PANEL, *reward);
    }
  }
}

// Where a reward may be shown, the page opens before the hall is loaded. The arena's lies over the main page.
std::vector<EventName> WayHome(const ModeRules& rules) {
  if (rules.settle) return {rules.home, OPEN_AWARD_PANEL, OPEN_LOADING_PANEL};
  if (IsArenaMode(rules.mode)) return {OPEN_LOADING_PANEL, OPEN_MAIN_PANEL, rules.home};
  return {OPEN_LOADING_PANEL, rules.home};
}

void ReportToArena(bool won) {
  const auto user = [](std::string_view key) { return TryParseLong(Preferences::GetText(key)).value_or(0); };
  PlayerPvpHelper::OnSetPvpFightReslutAsync(
      user(PreferenceKey::kArenaDefender), Preferences::GetInt(PreferenceKey::kArenaFightType),
      user(PreferenceKey::kArenaCityOwner), won, Preferences::GetInt(PreferenceKey::kArenaPosition));
}

bool StillFights(const Ref<StatusC>& unit) {
  return unit->myTeam == BattleTeam::BlueTeam && !unit->isBuild && !unit->isOutGameUnit &&
         (unit->isPendingRevive || (!unit->isDead && unit->Owner().IsActiveInScene()));
}

// Whoever waits for his rebirth is hidden, and so in no list of allies.
bool IsArmyGone(const UnitList& allies) {
  return std::ranges::none_of(allies, StillFights) &&
         std::ranges::none_of(FindComponents<StatusC>(Hidden::Include), StillFights);
}

}  // namespace

void MiGongManager::OnAwake() {
  quitHandler_ = Application::QuitNotice().Add([this] { LeaveWithProgram(); });
}

void MiGongManager::OnDestroyed() { Application::QuitNotice().Remove(quitHandler_); }

// Behind the loading screen nothing has happened yet, and what is won is paid already.
void MiGongManager::LeaveWithProgram() {
  if (IsChangingScene()) return;
  Game().PhaseOf<BattlePhase>().EndCheers();
  if (IsWon()) return;
  IsTower() ? ExitLevel() : GiveUpLevel();
}

// `isGameOver` cannot be the guard: a lost level is given up after the result screen has set it.
bool MiGongManager::BeginLeaving() {
  if (std::exchange(isLeaving_, true)) return false;
  if (Rules().hasWaves) TempDataSave::HandOverKills();  // few such runs are won, and their kills count all the same
  Battle().isGameOver = true;
  Clock::SetScale(1);
  StopRoutines();
  Game().StopRoutines();
  return true;
}

// Nothing else in the scene gets to start.
void MiGongManager::Refuse(std::string_view reason) {
  LogError("level {} of mode {} cannot start: {}", ThisRun().migongId, PlayMode(), reason);
  BeginLeaving();
  for (const Ref<Object>& root : SceneRootObjects()) root->SetActive(false);
  ShowTips(reason);
  GoHome(WayHome(Rules()));
}

// The hero's cast may land when the fight is won already.
void MiGongManager::TimeBackGo(int backNum) {
  Game().PhaseOf<BattlePhase>().EndCheers();
  if (IsWon() || !BeginLeaving()) return;
  GoToNextLevel(backNum);
  LevelPassUpdateToServer();
  ChangeScene("MiGong");
}

void MiGongManager::RestartLevel() {
  if (!BeginLeaving()) return;
  if (!IsTower()) ThisRun().ClearCardGameState();
  ChangeScene("MiGong");
}

void MiGongManager::GiveUpLevel() {
  if (!BeginLeaving()) return;
  ThisRun().ClearCardGameState();
  const ModeRules& rules = Rules();
  const bool isOwed = rules.settle && !IsWon();
  GoHome(WayHome(rules), isOwed ? (this->*rules.settle)() : std::nullopt);
}

std::optional<std::string> MiGongManager::SettleTower() {
  Preferences::SetInt(PreferenceKey::SavedLevel(WanFaType::HuanJin), 0);
  ThisRun().UpdateHuanJinLevelServer();
  TempDataSave::HandOverKills();
  return Award(ConfigGetAward::ShenyuanTongguan, ThisRun().migongFloor + 1);
}

std::optional<std::string> MiGongManager::SettleGuardWar() {
  LogMessage("无尽失败");
  ThisRun().UpdateWujinShouhuLevelServer();
  return Award(ConfigGetAward::WujinShouhu, wujinLevel);
}

std::optional<std::string> MiGongManager::SettleEndlessField() {
  ThisRun().UpdateJixieWujinShouhuLevelServer();
  Player().huodongkouchishu(*Rules().attempt);
  return Award(ConfigGetAward::WujinShouhu, wujinLevel);
}

void MiGongManager::ExitLevel() {
  const bool isRunning = !Battle().isGameOver;
  if (!BeginLeaving()) return;
  Battle().isGameStart = false;
  if (isRunning) SaveExitLevelProgress();
  if (PlayMode() == WanFaType::Normal) return GoHome({OPEN_LOADING_PANEL, OPEN_MAIN_PANEL});
  GoHome({OPEN_MAIN_PANEL, OPEN_WANFA_PANEL, OPEN_LOADING_PANEL});
}

void MiGongManager::SaveExitLevelProgress() {
  if (Game().CanBeSaved()) KeepRun();
  std::tie(spawnPlayerC->shaBossNum, spawnPlayerC->shaGuaiNum) = keptKills_;
  TempDataSave::HandOverKills();
  ThisRun().GoBackToKept();
  ThisRun().WuJinBattleEndSaveData();
}

void MiGongManager::KeepRun() {
  WriteRunBack();
  CardGameSaveLoad::Save();
  ThisRun().Keep();
  keptKills_ = {spawnPlayerC->shaBossNum, spawnPlayerC->shaGuaiNum};
}

const LevelPass& MiGongManager::Win() {
  if (pass_) return *pass_;
  if (GameManager::Instance) Game().MarkThreeStarLevelPassed();
  return pass_.emplace(IsArenaMode(PlayMode()) ? LevelPass() : PassLevel(*ThisLevel()));
}

void MiGongManager::EndLevel(bool won) {
  if (std::exchange(hasEnded_, true)) return;
  if (won) Win();
  Battle().isGameOver = true;
  EndCloseUI();
  if (PlayMode() == WanFaType::PvpZhanGuo) ReportToArena(won);
  View().ShowResult();
}

void MiGongManager::ShowStoryOrResult() {
  if (!Win().hasStory) return EndLevel(true);
  const int id = ThisRun().migongId;
  SendEvent(SHOW_JUQING_STEP, fmt::format("{}_{}_end", id / 10, id % 10));
}

// A death asks at once whether the fight is won. A summon that runs out is no death, so it is also asked once a second.
Routine MiGongManager::WatchForTheEnd() {
  co_await Until([] { return Battle().isGameStart; });
  MapSpawner& map = *mapSpawner;
  for (double nextLook = Clock::Time() + 1; !Battle().isGameOver; co_await NextFrame()) {
    const bool isDue = Clock::Time() >= nextLook;
    if (isDue) ++nextLook;
    const bool isAsked = std::exchange(map.isGoToCheckWin, false) || isDue;
    if (isAsked && map.isLastSpawnMonster && map.CheckAliveEnemyToWin()) co_return map.DoEndShow();
    if (isDue && IsArmyGone(GetNewestAllys(true))) co_return EndLevel(false);
  }
}

}  // namespace ember
