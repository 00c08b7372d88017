// A campaign level gives one star for the win and one for each of the two goals of its `ThreeStar`, "3#1*30".
#pragma once

#include <string>
#include <vector>

namespace ember {

enum GoalType {
  kPassGoal,
  kSoldiersGoal,
  kHeroSkillsGoal,
  kHeroLivesGoal,
  kBondsGoal,
  kGoldSpentGoal,
  kMilitaryGoal,  // the level was begun with this stratagem pool
  kDarkArtsGoal,
  kTradeGoal,
  kFarmingGoal,
};

struct ThreeStarConditionProgress {
  bool isConfigured = false;
  int conditionType = 0;
  int targetValue = 0;
  int currentValue = 0;
  bool isMet = false;

  bool operator==(const ThreeStarConditionProgress&) const = default;
};

// Not configured when the goal is missing or malformed.
ThreeStarConditionProgress ParseThreeStarCondition(const std::vector<std::string>& goals, size_t index);
// A goal that is only met or not needs 1, unless it names more.
int GetThreeStarConditionTarget(int type, int configuredTarget);

}  // namespace ember
