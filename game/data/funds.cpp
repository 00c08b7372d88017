/*
 * Turns a fund's claim text into marks for each tier and back: the constructor parses, Claim sets
 * a mark in memory only, and Text then gives what is to be stored.
 */
#include "game/data/funds.h"

#include <fmt/format.h>

#include <array>

#include "engine/base/number.h"
#include "engine/base/text.h"
#include "game/data/tables/lobby_rows.h"
#include "game/data/text_forms.h"

namespace ember {

// The records stand in the order of FundType, which starts at 1; a value outside it makes `at`
// throw.
int OneEventOf(FundType fund) {
  constexpr std::array kRecords = {OneEventEnums::JiJinData, OneEventEnums::ZhuxianJJData, OneEventEnums::ZhaomuJJData};
  return kRecords.at(fund - kGrowthFund);
}

std::string FundReward(const Fundation& milestone, FundTier tier) {
  if (tier == kBaseTier) return milestone.lv0;
  return RewardListText({{RewardType::Item, kGems, tier == kMiddleTier ? milestone.lv45 : milestone.lv128}});
}

FundClaims::FundClaims(std::string_view text) {
  for (const std::string& part : Split(text, '|')) {
    const auto keyAndMarks = Split(part, '&');
    // A key that is no number becomes 0, which is no tier, so its part is dropped.
    const auto tier = marks_.find(TryParseInt(keyAndMarks.front()).value_or(0));
    if (tier == marks_.end() || keyAndMarks.size() < 2 || keyAndMarks[1].empty()) continue;
    tier->second = Split(keyAndMarks[1], '+');
  }
}

std::string FundClaims::FreshText(size_t milestones) {
  FundClaims claims("");
  // Three milestones give "1&0+0+0": the other tiers stay empty, and Text leaves them out.
  claims.marks_[kBaseTier].resize(milestones, "0");
  return claims.Text();
}

bool FundClaims::IsClaimed(FundTier tier, size_t milestone) const {
  const auto& marks = marks_.at(tier);
  return milestone < marks.size() && marks[milestone] == "1";
}

bool FundClaims::Claim(FundTier tier, size_t milestone, size_t milestones) {
  if (IsClaimed(tier, milestone)) return false;
  auto& marks = marks_.at(tier);
  // The marks only grow, so older claims survive a shorter table. Claiming milestone 1 of 3 in an
  // empty tier gives "0+1+0".
  if (marks.size() < milestones) marks.resize(milestones, "0");
  marks.at(milestone) = "1";
  return true;
}

// The base tier always comes first.
std::string FundClaims::Text() const {
  std::vector<std::string> parts;
  for (const auto& [key, marks] : marks_) {
    if (key == kBaseTier || !marks.empty()) parts.push_back(fmt::format("{}&{}", key, Join(marks, "+")));
  }
  return Join(parts, "|");
}

}  // namespace ember
