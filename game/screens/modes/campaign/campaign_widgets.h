// The widgets of content/screens/ShenyuanPanel.xml, and how its cards show a chapter or a level.
#pragma once

#include <array>

#include "engine/ui/button.h"
#include "engine/ui/image.h"
#include "engine/ui/label.h"
#include "engine/ui/scroll_view.h"
#include "engine/ui/toggle.h"
#include "game/data/all_config_controller.h"
#include "game/screens/modes/campaign/campaign_progress.h"

namespace ember {

// What a card of the chapter list and the header of a chapter's page have in common.
struct ChapterFace {
  Ref<Image> icongray_Image;
  Ref<Label> zhangjieNum_text, name_text, story_Text, starText;

  template <class V>
  void Fields(V& v) {
    v("icongray_Image", icongray_Image);
    v("zhangjieNum_text", zhangjieNum_text);
    v("name_text", name_text);
    v("story_Text", story_Text);
    v("starText", starText);
  }
};

struct ChapterCard {
  ChapterFace face;
  Ref<Object> self, lock, current, unlocked;
  Ref<Label> lockText;
  Ref<Image> enterFace;
  Ref<Button> Enter_Button;

  template <class V>
  void Fields(V& v) {
    v(".", self);
    v(".", face);
    v("lock", lock);
    v("current", current);
    v("unlocked", unlocked);
    v("lockText", lockText);
    v("enterFace", enterFace);
    v("Enter_Button", Enter_Button);
  }
};

struct ChapterHeader {
  ChapterFace face;
  Ref<Label> progressTitle;
  Ref<Object> jinduAllgrid, jindutongguangrid;

  template <class V>
  void Fields(V& v) {
    v(".", face);
    v("progressTitle", progressTitle);
    v("jinduAllgrid", jinduAllgrid);
    v("jindutongguangrid", jindutongguangrid);
  }
};

struct LevelCard {
  Ref<Label> Level_Text, nandu_Text;
  Ref<Object> self, icon, lock, current, Pass, straobjlight;
  Ref<Button> Enter_Button;

  template <class V>
  void Fields(V& v) {
    v(".", self);
    v("Level_Text", Level_Text);
    v("nandu_Text", nandu_Text);
    v("icon", icon);
    v("lock", lock);
    v("current", current);
    v("Pass", Pass);
    v("straobjlight", straobjlight);
    v("Enter_Button", Enter_Button);
  }
};

struct LevelDetail {
  Ref<Object> self;
  Ref<Button> maskBtn, CloseMapInfoBtn, EnterMigonBtn, BianduiBtn, saodangBtn;
  Ref<Image> chapterImage;
  Ref<Label> LevelName_Text, nandu_Text, StoryText, erxinText, sanxinText, awardTitle;
  Ref<Object> rewardItem, pve_awardList, sanxing_awardList, lockedNote;

  template <class V>
  void Fields(V& v) {
    v(".", self);
    v("maskBtn", maskBtn);
    v("CloseMapInfoBtn", CloseMapInfoBtn);
    v("EnterMigonBtn", EnterMigonBtn);
    v("BianduiBtn", BianduiBtn);
    v("saodangBtn", saodangBtn);
    v("chapterImage", chapterImage);
    v("LevelName_Text", LevelName_Text);
    v("nandu_Text", nandu_Text);
    v("StoryText", StoryText);
    v("erxinText", erxinText);
    v("sanxinText", sanxinText);
    v("awardTitle", awardTitle);
    v("rewardItem", rewardItem);
    v("pve_awardList", pve_awardList);
    v("sanxing_awardList", sanxing_awardList);
    v("lockedNote", lockedNote);
  }
};

struct ShenyuanPanelView {
  Ref<Label> GoldText, GemText, energyText;
  Ref<Button> CloseBtn, help_Button, helpMaskBtn, helpCloseBtn;
  Ref<Toggle> putong_Toggle, kunnan_Toggle;
  Ref<Object> kunnan_lock, infotext, zhangjiepart, level_Content, LevelPart;
  Ref<ScrollView> chapterScroll, levelScroll;
  Ref<Rect> bg_guanqia;
  ChapterCard levelItem;
  std::array<LevelCard, kLevelsPerChapter> guankaList;
  ChapterHeader levelInfo;
  LevelDetail SelectDifLevelPanel;

  template <class V>
  void Fields(V& v) {
    v("GoldText", GoldText);
    v("GemText", GemText);
    v("energyText", energyText);
    v("CloseBtn", CloseBtn);
    v("help_Button", help_Button);
    v("helpMaskBtn", helpMaskBtn);
    v("helpCloseBtn", helpCloseBtn);
    v("putong_Toggle", putong_Toggle);
    v("kunnan_Toggle", kunnan_Toggle);
    v("kunnan_lock", kunnan_lock);
    v("infotext", infotext);
    v("zhangjiepart", zhangjiepart);
    v("level_Content", level_Content);
    v("levelItem", levelItem);
    v("LevelPart", LevelPart);
    for (size_t i = 0; i < guankaList.size(); ++i) v("level" + std::to_string(i + 1), guankaList[i]);
    v("chapterScroll", chapterScroll);
    v("levelScroll", levelScroll);
    v("bg_guanqia", bg_guanqia);
    v("levelInfo", levelInfo);
    v("SelectDifLevelPanel", SelectDifLevelPanel);
  }
};

// The groups of a campaign level's BossReward.
enum CampaignReward { kRepeatReward, kFirstClearReward, kThreeStarReward };

// None of these binds a button.
void ShowChapterCard(const ChapterCard& card, int chapter, const CampaignProgress& progress);
void ShowChapterHeader(const ChapterHeader& header, int chapter, const CampaignProgress& progress);
void ShowLevelCard(const LevelCard& card, const Migong& level, const CampaignProgress& progress);
void ShowLevelDetail(const LevelDetail& detail, const Migong& level, const CampaignProgress& progress);

}  // namespace ember
