// What a won level brings. PassLevel asks for all of it at once (experience, star record, award, attempt or ticket,
// equipment, finds), so that it is on disk whole or not at all, and answers with what the result's pages are to show.
// Each mode pays a win in its own way (passing.h).
#pragma once

#include <vector>

#include "game/data/text_forms.h"
#include "game/level/runs/exp_gain.h"

namespace ember {

struct Migong;

inline constexpr float kRevealInterval = 0.2f;

// All delays are seconds from the opening of the panel.
struct RewardRows {
  struct Row {
    RewardEntry reward;
    float delay;
  };
  float delay = 0;  // of the block that holds them
  std::vector<Row> rows;
};

struct HeroGain {
  int heroId;
  ExpGain experience;
};

struct LevelPass {
  ExpGain playerExperience;
  std::vector<HeroGain> heroes;  // the main hero first
  RewardRows rewards, threeStarRewards;
  bool isBagFull = false;  // so pieces are lost

  // Of the campaign.
  bool isFirstClear = false;
  bool hasStory = false;
  int stars = 0;
};

// Of the running level, in any mode but those of the arena.
LevelPass PassLevel(const Migong& level);
// One, and one more for each of the level's two goals that the card battle has met.
int CalculateEndStar(const Migong& level);

}  // namespace ember
