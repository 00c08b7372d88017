// The widgets of content/screens/ShenyuanPanel.xml, and how its cards show a chapter or a level.
#pragma once

#include <array>

#include "engine/ui/button.h"
#include "engine/ui/image.h"
#include "engine/ui/label.h"
#include "engine/ui/scroll_view.h"
#include "engine/ui/toggle.h"
#include "game/data/tables/all_config_controller.h"
#include "game/player/campaign_progress.h"

namespace ember {

// What a card of the chapter list and the header of a chapter's page have in common.
struct ChapterFace {
  // The chapter's picture, drawn grey while the chapter is beyond the player's progress.
  Ref<Image> icongray_Image;
  Ref<Label> zhangjieNum_text, name_text, story_Text, starText;

  EMBER_FIELDS(icongray_Image, zhangjieNum_text, name_text, story_Text, starText)
};

// The screen copies the one in the layout for each chapter and binds a further ChapterCard to each
// copy.
struct ChapterCard {
  ChapterFace face;
  Ref<Object> self, lock, current, unlocked;
  Ref<Label> lockText;
  Ref<Image> enterFace;
  Ref<Button> Enter_Button;

  // The face is bound at ".", the card's own object, so its keys stand among the card's own and
  // not under a child.
  void Fields(auto& v) {
    v(".", self);
    v(".", face);
    EMBER_VISIT(v, lock, current, unlocked, lockText, enterFace, Enter_Button);
  }
};

// `jinduAllgrid` shows a mark for each level of the chapter, `jindutongguangrid` one for each that
// is passed.
struct ChapterHeader {
  ChapterFace face;
  Ref<Label> progressTitle;
  Ref<Object> jinduAllgrid, jindutongguangrid;

  void Fields(auto& v) {
    v(".", face);
    EMBER_VISIT(v, progressTitle, jinduAllgrid, jindutongguangrid);
  }
};

// `straobjlight` holds the lit stars as children. Its parent is switched as well, so it must not
// be moved out of that row.
struct LevelCard {
  Ref<Label> Level_Text, nandu_Text;
  Ref<Object> self, icon, lock, current, Pass, straobjlight;
  Ref<Button> Enter_Button;

  void Fields(auto& v) {
    v(".", self);
    EMBER_VISIT(v, Level_Text, nandu_Text, icon, lock, current, Pass, straobjlight, Enter_Button);
  }
};

// One panel serves all levels. Its sweep and enter buttons get new listeners with each level; the
// other three are bound once.
struct LevelDetail {
  Ref<Object> self;
  Ref<Button> maskBtn, CloseMapInfoBtn, EnterMigonBtn, BianduiBtn, saodangBtn;
  Ref<Image> chapterImage;
  Ref<Label> LevelName_Text, nandu_Text, StoryText, erxinText, sanxinText, awardTitle;
  // `rewardItem` is the pattern for the entries of both award lists.
  Ref<Object> rewardItem, pve_awardList, sanxing_awardList, lockedNote;

  void Fields(auto& v) {
    v(".", self);
    EMBER_VISIT(v, maskBtn, CloseMapInfoBtn, EnterMigonBtn, BianduiBtn, saodangBtn, chapterImage, LevelName_Text,
                nandu_Text, StoryText, erxinText, sanxinText, awardTitle, rewardItem, pve_awardList, sanxing_awardList,
                lockedNote);
  }
};

struct ShenyuanPanelView {
  Ref<Label> energyText;
  Ref<Button> CloseBtn, help_Button, helpMaskBtn, helpCloseBtn;
  Ref<Toggle> putong_Toggle, kunnan_Toggle;
  Ref<Object> kunnan_lock, infotext, zhangjiepart, level_Content, LevelPart;
  Ref<ScrollView> chapterScroll, levelScroll;
  Ref<Rect> bg_guanqia;
  // The pattern for the chapter cards, not for a level.
  ChapterCard levelItem;
  // A fixed set in order of place, filled again for each chapter; cards without a level are
  // hidden.
  std::array<LevelCard, kLevelsPerChapter> guankaList;
  ChapterHeader levelInfo;
  LevelDetail SelectDifLevelPanel;

  void Fields(auto& v) {
    EMBER_VISIT(v, energyText, CloseBtn, help_Button, helpMaskBtn, helpCloseBtn, putong_Toggle, kunnan_Toggle,
                kunnan_lock, infotext, zhangjiepart, level_Content, levelItem, LevelPart);
    // Keys count from 1: guankaList[0] is bound to "level1".
    for (size_t i = 0; i < guankaList.size(); ++i) v("level" + std::to_string(i + 1), guankaList[i]);
    EMBER_VISIT(v, chapterScroll, levelScroll, bg_guanqia, levelInfo, SelectDifLevelPanel);
  }
};

// None of these binds a button.
void ShowChapterCard(const ChapterCard& card, int chapter, const CampaignProgress& progress);
// The chapter needs a row for its first level, which gives the name and story.
void ShowChapterHeader(const ChapterHeader& header, int chapter, const CampaignProgress& progress);
void ShowLevelCard(const LevelCard& card, const Migong& level, const CampaignProgress& progress);
// Sets each text and switches each button that depends on the level, so nothing stays from the
// level shown before.
void ShowLevelDetail(const LevelDetail& detail, const Migong& level, const CampaignProgress& progress);

}  // namespace ember
