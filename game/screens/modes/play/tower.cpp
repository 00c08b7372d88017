// The choice of a tower level, and the settlement of a run that is given up from here.
#include "engine/base/log.h"
#include "engine/base/number.h"
#include "engine/base/text.h"
#include "engine/store/preferences.h"
#include "game/core/event_bodies.h"
#include "game/core/events.h"
#include "game/core/preference_keys.h"
#include "game/data/tables/all_config_controller.h"
#include "game/level/runs/temp_data_save.h"
#include "game/player/request_helpers.h"
#include "game/screens/modes/play/endless_mode.h"

namespace ember {
namespace {

// Names the mode of a run and also picks the preference keys under which an unfinished run is
// saved.
constexpr int kMode = WanFaType::HuanJin;
// The levels are 201 to 203. Static storage matters, as EndlessMode keeps only a pointer to this
// record.
constexpr EndlessRules kRules{
    .mode = kMode,
    .firstLevel = 201,
    .nextLevel = &PlayerBaseData::WujinPataMaxLevel,
    .oneEvent = OneEventEnums::WujinPataDate,
    .difficultyKey = PreferenceKey::kTowerDifficulty,
    .missions = 31,
    .prizePrice = -2,
    .askForRanking = &WujinpataHelper::OnGetHighPlayerListAsync,
    .ranking = &PlayerDataController::GetPataPlayerDataList,
    .ownEntry = &PlayerDataController::_wujinpatahighPlayerData,
};

// 0 stands for no unfinished run; ShowLevels and Choose both rely on it.
int SavedLevel() { return Preferences::GetInt(PreferenceKey::SavedLevel(kMode)); }

// As a ranking carries it. A run whose army cannot be read still keeps its score and its pay.
std::string SavedArmy() try {
  // Saved skills are split at '|' and only the part before '+' is kept: "12+3|15+1" gives 12 and
  // 15. Joined behind '#', they take the form that RankedFormation::Show splits again.
  std::vector<int> skills;
  for (const std::string& entry : Split(Preferences::GetText(PreferenceKey::SavedSkillIds(kMode)), '|')) {
    if (!entry.empty()) skills.push_back(ParseInt(Split(entry, '+').front()));
  }
  const std::string formation = Preferences::GetText(PreferenceKey::SavedFormation(kMode));
  return TempDataSave::GetBattleFormation(formation) + "#" + JoinInts(skills, '|');
} catch (const Failure& failure) {
  LogWarning("幻境存档中的阵容无法读取：{}", failure.what());
  // An empty army is a valid entry: the ranking then opens no formation for it.
  return "";
}

}  // namespace

Tower::Tower() : EndlessMode(kRules) {}

void Tower::ShowLevels() {
  // With the next level at 202 the second storey is open and the third still locked.
  knLock->SetActive(kRules.NextLevel() < kRules.firstLevel + 1);
  emngLock->SetActive(kRules.NextLevel() < kRules.LastLevel());
  unfinishedNote->SetActive(SavedLevel() != 0);
  int levelId = kRules.firstLevel;
  for (const Ref<Button>& storey : {ptBtn, kunnanBtn, emengBtn}) {
    // The level's distance from the first is its index, so 203 lights the third ribbon.
    ribbons[levelId - kRules.firstLevel]->SetActive(levelId == SavedLevel());
    UIToolsHelper::SetListener(storey, [this, levelId] { Choose(levelId); });
    ++levelId;
  }
}

void Tower::Choose(int levelId) {
  // A press is also ignored while a settlement waits, since the saved run is cleared only after
  // the reply.
  if (levelId > kRules.NextLevel() || IsUnderWay(payment_)) return;
  if (SavedLevel() == 0) return OpenLevelPanel(levelId);
  // While a run is saved, the other storeys do not react; only its own offers to continue or give
  // up.
  if (SavedLevel() != levelId) return;
  // Continuing goes straight to SetOut and so costs no further attempt. Giving up starts the
  // settlement, kept in payment_ to block presses until it is done.
  ShowNotice({.centent = "当前拥有进度，是否继续游戏\n放弃会结束探险，按已过的层数发奖，本层拾得的作废",
              .quxiaotext = "放弃",
              .yes = [this, levelId] { SetOut(levelId, true); },
              .no = [this] { payment_ = ClearWujinpataAndJiesuan(this); }});
}

Task<> Tower::ClearWujinpataAndJiesuan(Tower* tower) {
  // Both are read before the wait and before the saved level is set to 0 below, as the pay and the
  // score still need them.
  const int levelId = SavedLevel(), floor = Preferences::GetInt(PreferenceKey::SavedFloor(kMode));
  const bool isPaid = floor > 0;
  // A run with no floor behind it sends no request and is simply cleared. If the request fails,
  // the save stays as it was and the player can choose again.
  if (isPaid && !co_await PlayerBaseHelper::OnGetAwardByConfigAsync(ConfigGetAward::ShenyuanTongguan, levelId, floor)) {
    co_return;
  }
  Preferences::SetInt(PreferenceKey::SavedLevel(kMode), 0);
  TempDataSave::ScoreTowerRun(levelId, floor, kRules.DifficultyOf(levelId), SavedArmy);
  // The award shown stops at the level's number of floors: with 30 floors, a saved floor of 31
  // counts as 30.
  const int paidFloors = std::min(floor, Tables().GetMigongDataById(levelId)->DiffcultId);
  if (isPaid) SendEvent(UINotifEnum::OPEN_AWARD_PANEL, Tables().GetHuanJingOrShouhuAwardByLevel(levelId, paidFloors));
  // Takes away the ribbon and the note of the run that has just been cleared.
  tower->ShowLevels();
}

}  // namespace ember
