/*
 * Fills the chapter cards, the chapter header, the level cards and the level panel from table rows
 * and a CampaignProgress. It keeps no state: each call writes into the widgets it is given, so a
 * card can be filled again for other progress. Chapter card and header share ShowChapterFace,
 * level card and panel share DifficultyOf. What is open follows from one comparison with the
 * progress: a greater chapter or level id is locked, an equal one is the current one.
 */
#include "game/screens/modes/campaign/campaign_widgets.h"

#include <array>

#include "engine/base/number.h"
#include "engine/base/text.h"
#include "engine/object/key_list.h"
#include "game/data/rewards.h"
#include "game/data/tables/all_config_controller.h"
#include "game/data/text_forms.h"
#include "game/framework/atlas_controller.h"
#include "game/framework/ui_tools.h"
#include "game/player/prizes.h"
#include "game/screens/modes/campaign/star_goals.h"

namespace ember {
namespace {

using namespace UIToolsHelper;

constexpr int kHardFactor = 2;  // of the difficulty that the player reads
// How far down in each chapter's picture lies what the strip over a level shows. In the middle of any other picture.
constexpr std::array kHeightOfSubject{.64f, .61f, .715f, .635f, .49f, .595f, .56f, .5f, .445f, .6f, .475f, .47f};

Sprite PictureOf(int chapter) { return Atlases().GetSprite(AtlasType::Fuben, Format("bg_fuben_{0}", chapter)); }

// The index is unsigned, so chapter 0 wraps to a huge number and gets .5 like any chapter beyond
// the table. Chapter 12 gives index 11 and .47, chapter 13 gives .5.
float HeightOfSubject(int chapter) {
  const size_t place = chapter - 1;
  return place < kHeightOfSubject.size() ? kHeightOfSubject[place] : .5f;
}

// A chapter has no row of its own here: name and story are those of its first level, which must
// therefore exist.
void ShowChapterFace(const ChapterFace& face, int chapter, const CampaignProgress& progress) {
  const Rec<Migong> first = Tables().GetMigongByCHapterId(chapter, 1);
  const int allStars = Tables().GetZhangjieLevelNum(chapter) * kStarsOfALevel;
  face.zhangjieNum_text->SetText(std::to_string(chapter));
  face.name_text->SetText(first->Name);
  face.story_Text->SetText(first->Story);
  face.starText->SetText(Format("{0} / {1}", progress.StarsOfChapter(chapter), allStars));
  face.icongray_Image->SetSprite(PictureOf(chapter));
  face.icongray_Image->grey = chapter > progress.Chapter();
}

// A level of 30 reads 30 in the normal campaign and 60 in the hard one.
std::string DifficultyOf(const Migong& level, const CampaignProgress& progress) {
  return std::to_string(ClampedProduct(level.Nandu, progress.isHard ? kHardFactor : 1));
}

void ShowGoals(const LevelDetail& detail, const Migong& level) {
  // The text holds one or two goals joined by "#", or is empty. goals[0] needs Split to give one
  // part even then.
  const std::vector<std::string> goals = Split(GetThreeStarConditionText(level.ThreeStar), '#');
  detail.erxinText->SetText(goals[0]);
  detail.sanxinText->SetText(goals.size() > 1 ? goals[1] : "");
}

// Once the level is passed, the first list changes from the first-clear reward to the one for
// repeated clears. The three-star list stays the same and is only marked as won.
void ShowRewards(const LevelDetail& detail, const Migong& level, const CampaignProgress& progress) {
  const bool isPassed = progress.HasPassed(level.MiGongID);
  detail.awardTitle->SetText(isPassed ? "通关奖励" : "首通奖励");
  ShowRewardList(detail.pve_awardList, detail.rewardItem,
                 AsGiven(RewardGroup(level.BossReward, isPassed ? kClearReward : kFirstClearReward)));
  ShowRewardList(detail.sanxing_awardList, detail.rewardItem, RewardGroup(level.BossReward, kThreeStarReward));
  const bool isWon = progress.StarsOfLevel(level.MiGongID) >= kStarsOfALevel;
  // This must follow ShowRewardList, which fills the list whose items are marked here. The mark is
  // set both ways, as the list may have shown another level before.
  for (const Ref<Object>& item : detail.sanxing_awardList->Children()) {
    SetGoActive(item->Get<KeyList>()->Find("yijingqu"), isWon);
  }
}

}  // namespace

void ShowChapterCard(const ChapterCard& card, int chapter, const CampaignProgress& progress) {
  const bool isLocked = chapter > progress.Chapter(), isCurrent = chapter == progress.Chapter();
  ShowChapterFace(card.face, chapter, progress);
  SetOpenOneAndCloseOneObj(card.lock, isLocked, {card.unlocked});
  // The condition is the chapter before: card 4 asks for chapter 3.
  card.lockText->SetText(Format(progress.isHard ? "通关困难第{0}章后开启" : "通关第{0}章后开启", chapter - 1));
  card.current->SetActive(isCurrent);
  card.enterFace->SetStyle(isCurrent ? "main" : "plain");
  // This is what keeps a locked chapter shut, since the screen's listener does not test it.
  card.Enter_Button->interactable = !isLocked;
}

void ShowChapterHeader(const ChapterHeader& header, int chapter, const CampaignProgress& progress) {
  ShowChapterFace(header.face, chapter, progress);
  header.progressTitle->SetText(progress.isHard ? "困难进度" : "普通进度");
  // Two rows of marks: with 5 levels and 3 passed, the first shows 5 and the second 3.
  SetChildActiveByNum(header.jinduAllgrid, Tables().GetZhangjieLevelNum(chapter));
  SetChildActiveByNum(header.jindutongguangrid, progress.PassedLevelsOf(chapter));
}

void ShowLevelCard(const LevelCard& card, const Migong& level, const CampaignProgress& progress) {
  const int id = level.MiGongID, stars = progress.StarsOfLevel(id);
  SetOpenOneAndCloseOneObj(card.lock, id > progress.nextLevel, {card.icon});
  card.current->SetActive(id == progress.nextLevel);
  // The parent holds the whole row of stars, which is hidden until the level is passed; the line
  // after it lights as many as were won.
  card.straobjlight->Parent()->SetActive(progress.HasPassed(id));
  SetChildActiveByNum(card.straobjlight, stars);
  card.Pass->SetActive(stars >= kStarsOfALevel);
  card.Level_Text->SetText(level.ChildLevelName);
  card.nandu_Text->SetText(DifficultyOf(level, progress));
}

void ShowLevelDetail(const LevelDetail& detail, const Migong& level, const CampaignProgress& progress) {
  const int id = level.MiGongID;
  detail.chapterImage->SetSprite(PictureOf(level.ChaptersId));
  Rect& picture = *detail.chapterImage->Owner().Get<Rect>();
  // Moves the picture so that its subject lies in the middle of the strip. At a height of 1000,
  // chapter 1 moves by (.64 - .5) * 1000 = 140 and chapter 9 by -55.
  picture.SetAnchoredPosition({0, (HeightOfSubject(level.ChaptersId) - .5f) * picture.Height()});
  detail.LevelName_Text->SetText(Format("{0} {1}", level.Name, level.ChildLevelName));
  detail.nandu_Text->SetText(DifficultyOf(level, progress));
  detail.StoryText->SetText(level.LevelStory);
  ShowGoals(detail, level);
  ShowRewards(detail, level, progress);
  // With 105 as the next level, 105 offers the formation and the entrance, and 106 has the note in
  // place of the entrance. A passed level can be swept or entered again.
  SetGoActive(detail.BianduiBtn, id == progress.nextLevel);
  SetGoActive(detail.saodangBtn, progress.HasPassed(id));
  SetGoActive(detail.EnterMigonBtn, id <= progress.nextLevel);
  detail.lockedNote->SetActive(id > progress.nextLevel);
}

}  // namespace ember
