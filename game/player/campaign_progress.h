// How far the player has come in one difficulty of the campaign. A level's id is chapter * 10 + place, and progress is
// the id of the next level to beat.
#pragma once

#include <string>
#include <vector>

#include "game/data/tables/level_rows.h"

namespace ember {

// As TempDataSave::pveNandu holds it.
enum class CampaignDifficulty { Normal, Hard };

inline constexpr int kStarsOfALevel = 3;
inline constexpr int kChapterThatOpensHard = 5;

constexpr int ChapterOfLevel(int levelId) { return levelId / 10; }
constexpr int PlaceOfLevel(int levelId) { return levelId % 10; }

// A copy from the player model.
struct CampaignProgress {
  static CampaignProgress Of(CampaignDifficulty difficulty);

  int Chapter() const { return ChapterOfLevel(nextLevel); }
  bool HasPassed(int levelId) const { return levelId < nextLevel; }
  int PassedLevelsOf(int chapter) const;
  // 0 for a level that is not passed.
  int StarsOfLevel(int levelId) const;
  int StarsOfChapter(int chapter) const;

  // These change the player model, not this copy. The stars are sent; the service opens the next level by itself.
  void StoreStars(int levelId, int count) const;
  void OpenLevel(int levelId) const;

  bool isHard = false;
  int nextLevel = kFirstCampaignLevel;
  std::vector<std::string> stars;  // an entry for each level, in the order of play
};

bool IsHardCampaignOpen();
// Gives the player a record of the hard campaign, unless he has one.
void BeginHardCampaign();

}  // namespace ember
