// The choice of a level of the guard war. Its runs are settled in the level.
#include "game/core/preference_keys.h"
#include "game/data/tables/all_config_controller.h"
#include "game/data/wan_fa_type.h"
#include "game/player/request_helpers.h"
#include "game/screens/modes/play/endless_mode.h"

namespace ember {
namespace {

using namespace UIToolsHelper;

// The levels are 301 to 303, as the last is firstLevel + 2. EndlessMode keeps a pointer to this
// record, so it has to outlive the view.
constexpr EndlessRules kRules{
    .mode = WanFaType::WuJing,
    .firstLevel = 301,
    .nextLevel = &PlayerBaseData::WujinShouhuMaxLevel,
    .oneEvent = OneEventEnums::ShouhuModelTongGuo,
    .difficultyKey = PreferenceKey::kGuardWarDifficulty,
    .missions = 30,
    .prizePrice = -1,
    .askForRanking = &HighPlayerHelper::OnGetHighPlayerListAsync,
    .ranking = &PlayerDataController::GetShouHuPlayerDataList,
    .ownEntry = &PlayerDataController::_highPlayerData,
};

}  // namespace

GuardWar::GuardWar() : EndlessMode(kRules) {}

// Opens on the furthest level reached.
void GuardWar::ShowLevels() { Select(kRules.NextLevel()); }

void GuardWar::Select(int levelId) {
  // The next level can lie outside the three: 304 is shown as 303, and 0 as 301. The lock is then
  // judged by the clamped level.
  levelId = std::clamp(levelId, kRules.firstLevel, kRules.LastLevel());
  const Rec<Migong> level = Tables().GetMigongDataById(levelId);
  const bool isLocked = levelId > kRules.NextLevel();
  lockgo->SetActive(isLocked);
  SetChildActiveByIndex(icon, levelId - kRules.firstLevel);
  name_Text->SetText(level->Name);
  story_Text->SetText(level->LevelStory);
  // A locked level can be looked at with the arrows but not opened.
  icon_Button->interactable = !isLocked;
  left_Button->interactable = levelId > kRules.firstLevel;
  right_Button->interactable = levelId < kRules.LastLevel();
  // Each press runs Select again, which binds both arrows and the picture anew to the level then
  // shown.
  SetListener(left_Button, [this, levelId] { Select(levelId - 1); });
  SetListener(right_Button, [this, levelId] { Select(levelId + 1); });
  SetListener(icon_Button, [this, levelId] { OpenLevelPanel(levelId); });
}

}  // namespace ember
