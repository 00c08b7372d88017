/*
 * Turns a level's goals into text by splitting at "#" and "*" and looking up the kind: "3#1*30"
 * becomes "英雄不死#士兵数量≥30".
 */
#include "game/screens/modes/campaign/star_goals.h"

#include <algorithm>

#include "engine/base/number.h"
#include "engine/base/text.h"

namespace ember {
namespace {

// `withTarget` falls back to `plain`, so a kind without a target reads the same even if one is
// given.
struct GoalText {
  int kind;
  std::string_view plain;
  std::string_view withTarget = plain;
};

constexpr GoalText kGoalTexts[] = {
    {1, "士兵数量达标", "士兵数量≥{0}"},
    {2, "英雄学习技能数量达标", "英雄学习技能数量≥{0}"},
    {3, "英雄不死"},
    {4, "集齐1个羁绊"},
    {5, "金币消耗达标", "金币消耗≥{0}"},
    {6, "使用军事策略"},
    {7, "使用暗黑学策略"},
    {8, "使用商业策略"},
    {9, "使用农业策略"},
};

}  // namespace

std::string GetThreeStarConditionDescription(const std::vector<std::string>& goals, size_t index) {
  if (index >= goals.size()) return "";
  const std::vector<std::string> goal = Split(goals[index], '*');
  // A kind that is no number counts as 0, which the table lacks, so the text is empty.
  const auto text = std::ranges::find(kGoalTexts, TryParseInt(goal[0]).value_or(0), &GoalText::kind);
  if (text == std::end(kGoalTexts)) return "";
  const std::optional<int> target = goal.size() > 1 ? TryParseInt(goal[1]) : std::nullopt;
  return target ? Format(text->withTarget, *target) : std::string(text->plain);
}

std::string GetThreeStarConditionText(std::string_view threeStar) {
  const std::vector<std::string> goals = Split(threeStar, '#');
  // Any goal after the second is ignored.
  std::vector texts{GetThreeStarConditionDescription(goals, 0), GetThreeStarConditionDescription(goals, 1)};
  std::erase(texts, "");
  return Join(texts, "#");
}

}  // namespace ember
