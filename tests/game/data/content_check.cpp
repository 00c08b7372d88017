/*
 * Reports broken rules of the tables and holds the questions that such rules ask. InRow sets a
 * file-wide prefix for the row at hand, and CheckRule puts it before each failure; both turn
 * exceptions into failures, so a parse error inside a question counts against its row and the test
 * goes on.
 */
#include "tests/game/data/content_check.h"

#include <cmath>

namespace ember {
namespace {

std::string currentRow;

// Both rows are looked up before the type is known; only the case that needs one tests it.
bool CanBeGranted(const RewardEntry& reward) {
  const Rec<Creature> creature = Tables().GetBaseCreatureDataByID(reward.id);
  const Rec<Skills> skill = Tables().GetSkillsLvid(reward.id, 1);
  switch (reward.type) {
    case RewardType::Item: return OneOf(reward.id, {kGems, kGold, kEnergy, kSkillPoints, kPlayerExp, kHeroExp});
    case RewardType::Hero: return creature && creature->Camp < 10 && reward.count == 1;
    // The book of an innate skill would reset the level that was paid for its slot.
    case RewardType::Skill: return skill && In(skill->PoolKind, 1, 4) && reward.count == 1;
    case RewardType::Troop: return creature && creature->IsUse == 1 && creature->GachaPool > 0;
    default: return false;
  }
}

}  // namespace

void CheckRule(const std::function<bool()>& holds, const char* rule, const char* file, int line) {
  try {
    if (!holds()) ADD_FAILURE_AT(file, line) << currentRow << rule;
  } catch (const std::exception& failure) {
    ADD_FAILURE_AT(file, line) << currentRow << rule << ": " << failure.what();
  }
}

void InRow(std::string_view table, std::string_view id, const std::function<void()>& check) {
  // The former prefix is kept and put back after the catch, so calls can be nested and a check
  // that throws leaves none behind.
  const std::string outer = std::exchange(currentRow, fmt::format("{} {}: ", table, id));
  try {
    check();
  } catch (const std::exception& failure) {
    ADD_FAILURE() << currentRow << failure.what();
  }
  currentRow = outer;
}

bool IsSkillList(std::string_view text) {
  const std::vector<SkillEntry> skills = ParseSkillList(text);
  // Writing the list back must give the same text, which catches what the parser reads but would
  // write differently.
  if (text != "0" && SkillListText(skills) != text) return false;
  // A skill without rows leaves the range 1 to 0, which no level fits.
  return Each(skills, [](SkillEntry skill) { return In(skill.level, 1, Tables().GetSkillIDList(skill.id).size()); });
}

bool IsInnate(int skillId) {
  return std::ranges::any_of(Tables().GetHeroDataList(), [=](const Rec<Creature>& hero) {
    return std::ranges::count(ParseSkillSlots(hero->Skill), skillId, &SkillEntry::id) > 0;
  });
}

bool IsGrantable(std::string_view rewards) {
  const std::vector<RewardEntry> list = ParseRewardList(rewards);
  return !list.empty() && Each(list, [](const RewardEntry& reward) {
    return reward.count > 0 && CanBeGranted(reward) && !(reward.type == RewardType::Skill && IsInnate(reward.id));
  });
}

int AmountIn(std::string_view rewards, ItemId item) {
  int sum = 0;
  for (const RewardEntry& reward : ParseRewardList(rewards)) {
    if (reward.type == RewardType::Item && reward.id == item) sum += reward.count;
  }
  return sum;
}

std::vector<double> NumbersIn(std::string text) {
  // Thus "-20%, 1.5s" gives 20 and 1.5.
  std::ranges::replace_if(text, std::not_fn(IsOfNumber), ' ');
  std::vector<double> numbers;
  for (const std::string& word : Words(text)) {
    // A full stop behind a word is left standing alone, and is no number.
    if (word != ".") numbers.push_back(ParseDouble(word));
  }
  return numbers;
}

// One way only: a number that the text leaves out is not reported, and a text without digits
// passes.
bool ShowsOnly(const std::string& text, const std::vector<double>& numbers) {
  return Each(NumbersIn(text), [&](double shown) {
    return std::ranges::any_of(numbers, [&](double number) { return std::abs(number - shown) < 1e-4; });
  });
}

}  // namespace ember
