/*
 * Takes a snapshot of the player's campaign state and writes changes back to the model. The normal
 * campaign keeps its next level in the base data and its stars in an event record, while the hard
 * one keeps both in a single record. Queries read the snapshot, but the writing methods fetch the
 * record again, so a snapshot taken earlier does not show their changes.
 */
#include "game/player/campaign_progress.h"

#include "engine/base/number.h"
#include "engine/base/text.h"
#include "game/data/tables/all_config_controller.h"
#include "game/data/text_forms.h"
#include "game/player/player_data_controller.h"

namespace ember {
namespace {

Rec<PlayerOneEventData> StarRecord(bool isHard) {
  return Player().GetFindOneEventData(isHard ? OneEventEnums::PVEKunNan : OneEventEnums::ThreeStarPass);
}

// Turns an id into an index from 0: level 11 gives 0, and level 21 gives kLevelsPerChapter.
size_t EntryOfLevel(int levelId) {
  return (ChapterOfLevel(levelId) - 1) * kLevelsPerChapter + PlaceOfLevel(levelId) - 1;
}

}  // namespace

CampaignProgress CampaignProgress::Of(CampaignDifficulty difficulty) {
  const bool isHard = difficulty == CampaignDifficulty::Hard;
  const auto record = StarRecord(isHard);
  CampaignProgress progress{isHard};
  if (record) progress = {isHard, record->Extend, Split(record->EventStr, '|')};
  // Replaces the record's Extend, which is the next level only in the hard campaign.
  if (!isHard) progress.nextLevel = Player().PlayerBaseData->pveMaxLevel;
  return progress;
}

int CampaignProgress::PassedLevelsOf(int chapter) const {
  // With 34 as the next level, chapters 1 and 2 give their full number from the table, chapter 3
  // gives 3, and later ones 0.
  if (chapter < Chapter()) return Tables().GetZhangjieLevelNum(chapter);
  return chapter == Chapter() ? PlaceOfLevel(nextLevel) - 1 : 0;
}

int CampaignProgress::StarsOfLevel(int levelId) const {
  const size_t entry = EntryOfLevel(levelId);
  return HasPassed(levelId) && entry < stars.size() ? TryParseInt(stars[entry]).value_or(0) : 0;
}

int CampaignProgress::StarsOfChapter(int chapter) const {
  int sum = 0;
  for (int place = 1; place <= kLevelsPerChapter; ++place) sum = ClampedSum(sum, StarsOfLevel(chapter * 10 + place));
  return sum;
}

void CampaignProgress::StoreStars(int levelId, int count) const {
  const Rec<PlayerOneEventData> record = StarRecord(isHard);
  std::vector<std::string> entries = Split(record->EventStr, '|');
  // The record must exist and have an entry for this level, as at() throws otherwise.
  entries.at(EntryOfLevel(levelId)) = std::to_string(count);
  record->EventStr = Join(entries, "|");
  Player().SingerUpDatePlayerOneEventServerDict({record});
}

void CampaignProgress::OpenLevel(int levelId) const {
  (isHard ? StarRecord(true)->Extend : Player().PlayerBaseData->pveMaxLevel) = levelId;
}

// True from level 51 on, so reaching chapter 5 is enough and it need not be beaten.
bool IsHardCampaignOpen() { return Player().PlayerBaseData->pveMaxLevel > kChapterThatOpensHard * 10; }

void BeginHardCampaign() {
  if (Player().GetFindOneEventData(OneEventEnums::PVEKunNan)) return;
  const std::vector<int> noStars(Tables().GetMigongZhangjieCount() * kLevelsPerChapter + 1);
  Player().CreateOneEvent(OneEventEnums::PVEKunNan, kFirstCampaignLevel, JoinInts(noStars, '|'));
}

}  // namespace ember
