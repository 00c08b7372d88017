/*
 * Shows the star goals from the progress records that GameManager keeps. The list first asks
 * whether stars are tracked and hides itself if not; otherwise it hands each record to its line,
 * which sets text, brightness and star. Nothing here polls, so the lines are as fresh as the last
 * RefreshUI.
 */
#include "game/hud/three_star_conditions.h"

#include <array>

#include "engine/object/types.h"
#include "engine/ui/label.h"
#include "game/level/cards/game_manager.h"

namespace ember {
namespace {

const RegisterComponent<threeStarConditions> kListRegistered("ThreeStarConditions");
const RegisterComponent<threeStarConditionUi> kLineRegistered("ThreeStarConditionUi");

constexpr float kUnmetAlpha = 0.7f;

// By GoalType, with the present value and the target.
constexpr std::array kGoalTexts{
    "",
    "士兵数量 {0}/{1}",
    "英雄学习技能数量 {0}/{1}",
    "英雄不死",
    "集齐羁绊 {0}/{1}",
    "金币消耗 {0}/{1}",
    "使用军事策略",
    "使用暗黑学策略",
    "使用商业策略",
    "使用农业策略",
};

std::string TextOf(const ThreeStarConditionProgress& goal) {
  // The check must come before the index is used. A type outside the table gives the same empty
  // text as type 0, while type 1 with 3 of 5 gives "士兵数量 3/5".
  if (goal.conditionType < 0 || goal.conditionType >= std::ssize(kGoalTexts)) return "";
  return Format(kGoalTexts[goal.conditionType], goal.currentValue, goal.targetValue);
}

void ShowGoal(threeStarConditionUi& line, const ThreeStarConditionProgress& goal, std::string text) {
  // A goal that isn't configured hides its own line, whatever its text.
  line.Owner().SetActive(goal.isConfigured);
  line.RefreshUI(std::move(text), goal.isMet);
}

}  // namespace

void threeStarConditionUi::RefreshUI(std::string text, bool isMet) {
  StarConditionContent->SetText(std::move(text));
  StarConditionContent->color.a = isMet ? 1 : kUnmetAlpha;
  Star->SetActive(isMet);
}

void threeStarConditions::RefreshUI() {
  const Ref<GameManager> game = GameManager::Instance;
  Owner().SetActive(game && game->IsThreeStarTrackingActive());
  // This also covers the case without a GameManager, so `game` is not null below.
  if (!Owner().IsActive()) return;
  // The first goal has a fixed text and doesn't look at its type.
  ShowGoal(*threeStarConditionUi1, game->firstStarConditionProgress, "通关");
  ShowGoal(*threeStarConditionUi2, game->twoStarConditionProgress, TextOf(game->twoStarConditionProgress));
  ShowGoal(*threeStarConditionUi3, game->threeStarConditionProgress, TextOf(game->threeStarConditionProgress));
}

}  // namespace ember
