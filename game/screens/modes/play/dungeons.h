// The four dungeons of the play modes: a road of levels each, and the detail from which one is entered or swept. They
// share the tickets. A sweep spends one here; a run spends it at its result, and only when it is won.
#pragma once

#include <array>
#include <functional>
#include <optional>

#include "engine/time/task.h"
#include "engine/ui/scroll_view.h"
#include "game/data/tables/level_rows.h"
#include "game/framework/ui_tools.h"
#include "game/screens/modes/play/under_way.h"

namespace ember {

inline constexpr int kLevelsOfADungeon = 15;

struct DungeonPost {
  Ref<Object> Pass, icon, lock, current;
  Ref<Label> nandu_Text, Level_Text;
  Ref<Button> Enter_Button;

  EMBER_FIELDS(Pass, icon, lock, current, nandu_Text, Level_Text, Enter_Button)
};

struct DungeonRoad {
  Ref<Object> self;
  Ref<ScrollView> levelScroll;
  Ref<Image> icon_Image;
  Ref<Label> Title_Text, award_Text, num2_Text;
  std::array<DungeonPost, kLevelsOfADungeon> posts;

  void Fields(auto& v) {
    v(".", self);
    EMBER_VISIT(v, levelScroll, icon_Image, Title_Text, award_Text, num2_Text);
    for (size_t i = 0; i < posts.size(); ++i) v("level" + std::to_string(i + 1), posts[i]);
  }
};

struct DungeonDetail {
  Ref<Object> self, rewardItem, award_awardList, lockedNote;
  Ref<Button> maskBtn, CloseMapInfoBtn, EnterMigonBtn, SaodangBtn, bianduiBtn;
  Ref<Label> LevelName_Text, nandu_Text, StoryText, ticketsText;
  Ref<Image> chapterImage;

  void Fields(auto& v) {
    v(".", self);
    EMBER_VISIT(v, rewardItem, award_awardList, lockedNote, maskBtn, CloseMapInfoBtn, EnterMigonBtn, SaodangBtn,
                bianduiBtn, LevelName_Text, nandu_Text, StoryText, ticketsText, chapterImage);
  }
};

struct DungeonCard {
  Ref<Button> button;
  Ref<Label> name, story, progress;
};

class Dungeons {
 public:
  // `leave` hides the screen.
  void Init(std::function<void()> leave);
  // The cards, the tickets, and the road if it is open.
  void Refill();
  void ShowTickets() const;

  void Fields(auto& v) {
    EMBER_VISIT(v, middleNext, num_Text, LevelPart, SelectDifLevelPanel);
    auto card = cards.begin();
    for (const std::string name : {"gold", "skill", "exp", "equip"}) {
      v(name + "_Button", card->button);
      v(name + "_Title", card->name);
      v(name + "_Story", card->story);
      v(name + "_Progress", card++->progress);
    }
  }

  Ref<Object> middleNext;
  DungeonRoad LevelPart;

 private:
  void EnterZhangjie(int type);
  void OpenSelectLevel(const Rec<Migong>& level, int nextLevel);
  void Enter(const Migong& level);
  void Sweep(const Rec<Migong>& level);
  static Task<> PayOutSweep(const Dungeons* dungeons, Rec<Migong> level);

  std::array<DungeonCard, 4> cards;
  Ref<Label> num_Text;
  DungeonDetail SelectDifLevelPanel;
  int lastType = 0;  // the mode whose road was last shown
  std::function<void()> leave_;
  std::optional<Task<>> sweep_;  // until its reply the ticket is not spent yet
};

}  // namespace ember
