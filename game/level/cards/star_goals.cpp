/*
 * Keeps score of the three star goals of a level. They are read from the level's text at its
 * start, and only in the normal mode; from then on each method that records something ends in a
 * refresh, which works out the configured goals again and shows them. A question about a single
 * goal takes its value in the same way or, where nothing is tracked, from what can be read off the
 * field.
 */
#include "game/level/cards/star_goals.h"

#include <algorithm>

#include "engine/base/number.h"
#include "engine/base/text.h"
#include "game/combat/skills/skill_window.h"
#include "game/data/tables/level_rows.h"
#include "game/level/cards/board.h"
#include "game/level/cards/bonds.h"
#include "game/level/cards/game_manager.h"
#include "game/level/level_parts.h"
#include "game/level/level_view.h"
#include "game/level/runs/temp_data_save.h"
#include "game/level/units/unit_manager.h"

namespace ember {
namespace {

struct PoolGoal {
  int type;
  int pool;
};
constexpr PoolGoal kPoolGoals[] = {{kMilitaryGoal, 2}, {kDarkArtsGoal, 4}, {kTradeGoal, 3}, {kFarmingGoal, 1}};

}  // namespace

ThreeStarConditionProgress ParseThreeStarCondition(const std::vector<std::string>& goals, size_t index) {
  if (index >= goals.size()) return {};
  const std::vector<std::string> goal = Split(goals[index], '*');
  const int type = TryParseInt(goal[0]).value_or(kPassGoal);
  // In "3#1*30" the first goal has no number and gets 0, which GetThreeStarConditionTarget raises
  // to 1, while the second needs 30 soldiers. A number that cannot be read leaves the goal
  // unconfigured.
  const std::optional<int> target = goal.size() > 1 ? TryParseInt(goal[1]) : 0;
  // An unreadable type has become kPassGoal and is refused here with it.
  if (type <= kPassGoal || type > kFarmingGoal || !target) return {};
  return {.isConfigured = true, .conditionType = type, .targetValue = GetThreeStarConditionTarget(type, *target)};
}

int GetThreeStarConditionTarget(int type, int configuredTarget) {
  const bool counts = type == kSoldiersGoal || type == kHeroSkillsGoal || type == kGoldSpentGoal;
  // The other goals would be met by a value of 0 if their target could be 0.
  return counts ? configuredTarget : std::max(configuredTarget, 1);
}

void GameManager::InitializeThreeStarConditionProgress() {
  Battle().heroDeathCount = 0;
  threeStarInitialStratagemPoolId = ThisRun().CurStratagemPoolId;
  // The hero deaths are reset above in any mode, as UntrackedValue reads them without tracking.
  threeStarTrackingInitialized = PlayMode() == WanFaType::Normal;
  if (!threeStarTrackingInitialized) return;
  const std::vector<std::string> goals = Split(ThisLevel()->ThreeStar, '#');
  firstStarConditionProgress = {.isConfigured = true, .conditionType = kPassGoal, .targetValue = 1};
  twoStarConditionProgress = ParseThreeStarCondition(goals, 0);
  threeStarConditionProgress = ParseThreeStarCondition(goals, 1);
  RefreshThreeStarConditionProgress();
}

void GameManager::RefreshThreeStarConditionProgress() {
  if (!threeStarTrackingInitialized) return;
  for (auto* goal : {&firstStarConditionProgress, &twoStarConditionProgress, &threeStarConditionProgress}) {
    if (!goal->isConfigured) continue;
    goal->currentValue = GetThreeStarConditionCurrentValue(goal->conditionType);
    goal->isMet = goal->currentValue >= goal->targetValue;
  }
  View().ShowGoals();
}

int GameManager::GetThreeStarConditionCurrentValue(int type) const {
  switch (type) {
    case kPassGoal: return threeStarLevelPassed;
    case kSoldiersGoal:
      // During the fight the count from before it holds, so fallen soldiers do not undo the goal.
      if (IsInPhase(GamePhase::Battle) && threeStarSoldierCountBeforeBattle) return *threeStarSoldierCountBeforeBattle;
      return GetGridThreeStarSoldierCount();
    case kHeroSkillsGoal: return std::ssize(threeStarHeroLearnedSkillIds);
    case kHeroLivesGoal: return Battle().heroDeathCount == 0;
    case kBondsGoal: return skillGroupManager->GetActiveSkillGroup();
    case kGoldSpentGoal: return threeStarGoldSpent;
  }
  const auto goal = std::ranges::find(kPoolGoals, type, &PoolGoal::type);
  // 1 when the level was begun with the goal's pool, otherwise 0, also for an unknown type.
  return goal != std::end(kPoolGoals) && goal->pool == threeStarInitialStratagemPoolId;
}

// Where nothing was counted, some goals can still be read off the field.
std::optional<int> GameManager::UntrackedValue(int type) const {
  const Ref<SkillWindowC> book = Battle().playerSkillWindow;
  if (type == kSoldiersGoal) return unitManager->GetAliveLeftSoldierCount();
  if (type == kHeroSkillsGoal && book) return book->mySkillDict.size();
  if (type == kHeroLivesGoal || type == kBondsGoal) return GetThreeStarConditionCurrentValue(type);
  // No value means that the goal cannot be told, and IsThreeStarConditionMet takes it as not met.
  return {};
}

bool GameManager::IsThreeStarConditionMet(int type, int configuredTarget) {
  RefreshThreeStarConditionProgress();
  const auto value = threeStarTrackingInitialized ? GetThreeStarConditionCurrentValue(type) : UntrackedValue(type);
  return value && *value >= GetThreeStarConditionTarget(type, configuredTarget);
}

int GameManager::GetGridThreeStarSoldierCount() const {
  int soldiers = 0;
  // A troop counts each of its units; heroes and buildings count nothing.
  for (const Ref<MyGrid>& cell : gridSystem->AllGrids) soldiers += cell->HoldsTroop() ? std::ssize(cell->Units) : 0;
  return soldiers;
}

void GameManager::CaptureThreeStarSoldierCountBeforeBattle() {
  threeStarSoldierCountBeforeBattle = GetGridThreeStarSoldierCount();
  RefreshThreeStarConditionProgress();
}

void GameManager::RecordThreeStarHeroLearnedSkill(int skillId) {
  if (skillId > 0) threeStarHeroLearnedSkillIds.insert(skillId);
  RefreshThreeStarConditionProgress();
}

void GameManager::RecordThreeStarGoldSpent(int amount) {
  // A negative amount counts as 0, and the sum stops at the limit of int instead of overflowing.
  threeStarGoldSpent = ClampedSum(threeStarGoldSpent, std::max(amount, 0));
  RefreshThreeStarConditionProgress();
}

void GameManager::MarkThreeStarLevelPassed() {
  threeStarLevelPassed = true;
  RefreshThreeStarConditionProgress();
}

}  // namespace ember
