// The three funds. Each is a row of milestones with a reward in each of three tiers, and its one-event says which were
// claimed: "1&1+0+0|45&0+0+0|128&0+0+0". The shop and the record service each keep their copy of that text.
#pragma once

#include <map>
#include <string>
#include <string_view>
#include <vector>

#include "game/data/model_records.h"

namespace ember {

struct Fundation;

enum FundType { kGrowthFund = 1, kCampaignFund, kHeroFund };
// By their keys in the text.
enum FundTier { kBaseTier = 1, kMiddleTier = 45, kHighTier = 128 };

struct FundTrack {
  int awardId;  // above the base tier also its Shop row
  FundType fund;
  FundTier tier;
};
inline constexpr FundTrack kFundTracks[] = {
    {1, kGrowthFund, kBaseTier},   {301, kGrowthFund, kMiddleTier},   {302, kGrowthFund, kHighTier},
    {2, kCampaignFund, kBaseTier}, {303, kCampaignFund, kMiddleTier}, {304, kCampaignFund, kHighTier},
    {3, kHeroFund, kBaseTier},     {305, kHeroFund, kMiddleTier},     {306, kHeroFund, kHighTier},
};

int OneEventOf(FundType fund);
// As a reward list.
std::string FundReward(const Fundation& milestone, FundTier tier);

class FundClaims {
 public:
  // What is missing in the text is open; tiers with other keys are dropped.
  explicit FundClaims(std::string_view text);
  // The text of a fund of which nothing was claimed.
  static std::string FreshText(size_t milestones);

  bool IsClaimed(FundTier tier, size_t milestone) const;
  // Answers whether it was still open.
  bool Claim(FundTier tier, size_t milestone, size_t milestones);
  std::string Text() const;

 private:
  std::map<int, std::vector<std::string>> marks_{{kBaseTier, {}}, {kMiddleTier, {}}, {kHighTier, {}}};
};

}  // namespace ember
