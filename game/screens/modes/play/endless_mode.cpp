/*
 * Fills and runs the sub-view that the endless modes share; what differs between them is read from
 * the rules given at construction. Init wires the fixed buttons, Refill brings the view up to
 * date, and the derived class draws its levels in ShowLevels and calls OpenLevelPanel when one is
 * picked. From that panel a level is swept, where the award request must succeed before the
 * attempt is counted, or entered, where the attempt is counted first. Both ways pass HasAttempt,
 * which also refuses while a request kept in payment_ is open.
 */
#include "game/screens/modes/play/endless_mode.h"

#include "engine/base/number.h"
#include "engine/store/preferences.h"
#include "game/core/events.h"
#include "game/data/rewards.h"
#include "game/data/tables/all_config_controller.h"
#include "game/framework/ui_show_help.h"
#include "game/level/runs/level_entry.h"
#include "game/player/request_helpers.h"
#include "game/screens/modes/events/daily_attempts.h"

namespace ember {
namespace {

using namespace UIToolsHelper;

constexpr int kDailyAttempts = 3;
constexpr int kHighestDifficulty = 5;
constexpr int kWholeRun = -1;  // the second number of the award request

// Parsed from the record at every call and kept nowhere else, so a count raised by SpendAttempt is
// seen at once.
int AttemptsUsed(const EndlessRules& rules) { return ParseInt(rules.Record()->EventStr); }

}  // namespace

int EndlessRules::DifficultyOf(int levelId) const {
  // With a first level of 201 the last is 203, so 201 and 202 give 0 whatever difficulty is
  // stored.
  return levelId == LastLevel() ? Preferences::GetInt(difficultyKey) : 0;
}

void EndlessMode::Init(std::function<void()> leave) {
  leave_ = std::move(leave);
  SetListener(wujinpaihang_Button, [this] { paihangbpart.Show(*rules_); });
  SetListener(bianduiBtn, [] { SendEvent(UINotifEnum::OPEN_FORMATION_PANEL, int{kMainFormation}); });
}

void EndlessMode::Refill() {
  // The reply is not awaited here. EndlessRanking::Show reads the player's data when the ranking
  // button is pressed.
  rules_->askForRanking();
  ShowAttempts();
  SetGoActive(wujinpaihang_Button, rules_->NextLevel() >= rules_->LastLevel());
  ShowLevels();
}

void EndlessMode::ShowAttempts() const {
  const int left = kDailyAttempts - AttemptsUsed(*rules_);
  for (const Ref<Label>& label : {wujinpataNum_Text, attemptsText}) label->SetText(std::to_string(left));
  ShowPromise(tiaozhanBtn, left > 0);
}

void EndlessMode::OpenLevelPanel(int levelId) {
  const Rec<Migong> level = Tables().GetMigongDataById(levelId);
  levelxuanzhe->SetActive(true);
  SetOpenOneAndCloseOneObj(nandu, levelId == rules_->LastLevel(), {nomal});
  ShowDifficulty();
  TittleText->SetText(level->Name);
  StoryText->SetText(level->LevelStory);
  ShowRewardList(awardgrid, award, RewardGroup(level->BossReward, kClearReward));
  ShowAttempts();
  // Only a level below the next one can be swept. With NextLevel at 202 that is 201 alone, and
  // sweeping the last level needs a value beyond it.
  SetGoActive(saodangBtn, levelId < rules_->NextLevel());
  SetListener(saodangBtn, [this, levelId] {
    // The task is kept so that HasAttempt can refuse further presses until the reply is in.
    if (HasAttempt()) payment_ = Sweep(this, levelId);
  });
  SetListener(tiaozhanBtn, [this, levelId] {
    if (!HasAttempt()) return;
    // A run is charged when it sets out, not at its result.
    SpendAttempt();
    SetOut(levelId, false);
  });
}

void EndlessMode::ShowDifficulty() const {
  const int difficulty = rules_->DifficultyOf(rules_->LastLevel());
  // A step stores its value before the redraw, because ShowDifficulty reads the difficulty back
  // from the preferences.
  stepper.Show(UIShowHelp::getnandutext(difficulty), difficulty, 0, kHighestDifficulty, [this](int next) {
    Preferences::SetInt(rules_->difficultyKey, next);
    ShowDifficulty();
  });
}

// If the day's attempts are used up, the player is told.
bool EndlessMode::HasAttempt() const {
  // While a sweep waits, its attempt is not yet in the record, so the count below would still let
  // a second one through.
  if (IsUnderWay(payment_)) return false;
  const bool isLeft = AttemptsUsed(*rules_) < kDailyAttempts;
  if (!isLeft) ShowTips(kNoAttemptLeft);
  return isLeft;
}

// The local record is raised first, since the update to the server, the mission and the labels all
// follow from it. With 2 used the text becomes "3" and the labels show 0.
void EndlessMode::SpendAttempt() const {
  rules_->Record()->EventStr = std::to_string(AttemptsUsed(*rules_) + 1);
  Player().SingerUpDatePlayerOneEventServerDict({rules_->Record()});
  Player().MissionListStr(kDailyMissions, rules_->missions, 1, false);
  ShowAttempts();
}

// Takes no attempt itself: a fresh run pays in the button's handler, and a continued one comes
// here without paying.
void EndlessMode::SetOut(int levelId, bool continuesRun) {
  levelxuanzhe->SetActive(false);
  leave_();
  EnterLevel({.mode = rules_->mode,
              .levelId = levelId,
              .difficulty = rules_->DifficultyOf(levelId),
              .continuesRun = continuesRun});
}

// The tower is swept with the guard war's award too.
Task<> EndlessMode::Sweep(const EndlessMode* mode, int levelId) {
  // A refused or failed request ends the sweep with the attempt unspent and no award panel.
  if (!co_await PlayerBaseHelper::OnGetAwardByConfigAsync(ConfigGetAward::WujinShouhu, levelId, kWholeRun)) co_return;
  mode->SpendAttempt();
  const Rec<Migong> level = Tables().GetMigongDataById(levelId);
  // DiffcultId serves as the number of floors, so a sweep shows the pay for the whole level. The
  // tower's settlement caps its floor with the same field.
  const std::string ofFloors = Tables().GetHuanJingOrShouhuAwardByLevel(levelId, level->DiffcultId);
  SendEvent(UINotifEnum::OPEN_AWARD_PANEL, RewardGroup(level->BossReward, kClearReward) + "|" + ofFloors);
}

}  // namespace ember
