/*
 * Tells a level's story and then carries on with whatever was waiting for it. BeginStory turns the
 * name into a Story, which the load callback and both buttons share; TakeScene puts in the pages,
 * TurnPage walks through them, and End clears the layer. From there an opening story leads to a
 * tutorial step or the start banner, and a closing one to the new follower or the won result.
 * PassOverStory takes the closing route without any pages.
 */
#include "game/screens/lobby/guide/level_story.h"

#include "engine/base/log.h"
#include "engine/base/number.h"
#include "engine/base/text.h"
#include "engine/ui/rect.h"
#include "game/core/events.h"
#include "game/core/time_helper.h"
#include "game/data/tables/all_config_controller.h"
#include "game/framework/asset_systems.h"
#include "game/framework/sound_system.h"
#include "game/framework/ui_tools.h"
#include "game/hud/hud_parts.h"
#include "game/hud/migong_ui.h"
#include "game/level/level_parts.h"
#include "game/level/runs/migong_manager.h"
#include "game/player/followers.h"
#include "game/player/guide_marks.h"

namespace ember {
namespace {

using namespace UIToolsHelper;

constexpr float kSecondsToNextButton = 1;

// The steps of the tutorial that follow a level's opening story, once.
constexpr struct {
  // Level 11 leads to step 80 as long as mark 80 is not set; afterwards the start banner follows
  // directly.
  int level, step;
} kStepsAfterOpening[] = {{11, 80}, {12, 81}};

struct Story {
  enum class Load { UnderWay, Arrived, Failed };

  Rec<Migong> level;
  std::string kind;
  int newFollower = 0;  // who joins with a closing story
  Load load = Load::UnderWay;
  Ref<Object> pages;
  int page = 0;

  bool IsClosing() const { return kind == "end"; }
  bool IsOpening() const { return kind == "start"; }
};

// 0 when the level brings nobody new.
int NewFollowerOf(int level) {
  // One owned follower with this unlock level is enough for the answer 0. If several match and
  // none is owned, the last in the table's order is taken.
  int newcomer = 0;
  for (const auto& [id, follower] : Tables().GetAllEntourageData()) {
    if (follower->UnLock != level) continue;
    if (OwnsFollower(id)) return 0;
    newcomer = id;
  }
  return newcomer;
}

// The follower joins now, with the win, and not when the story has been read.
Story BeginStory(const std::string& name) {
  // "1_6_end" gives level 1 * 10 + 6 = 16 and the kind "end". The follower is then looked up for
  // the NextLevel of level 16, not for 16 itself.
  const std::vector<std::string> parts = Split(name, '_');
  Story story{.level = Tables().GetMigongDataById(ParseInt(parts.at(0)) * 10 + ParseInt(parts.at(1))),
              .kind = parts.at(2)};
  if (story.IsClosing()) story.newFollower = NewFollowerOf(story.level->NextLevel);
  if (story.newFollower != 0) GrantFollower(story.newFollower);
  return story;
}

// ShowJuqing has silenced the music, so it starts again here. When a tutorial step follows, the
// banner is left to that step's button, which calls ShowLevelsStart itself.
void EndOpeningStory(const Migong& level) {
  Audio().Play(level.MapName, SoundLayer::BG);
  for (const auto& [id, step] : kStepsAfterOpening) {
    if (id == level.MiGongID && !HasGuideMark(step)) return SendEvent(UINotifEnum::SHOW_PLAYERGUIDE_STEP, step);
  }
  ShowLevelsStart();
}

void EndClosingStory(int newFollower) {
  if (newFollower != 0) {
    SendEvent(UINotifEnum::SHOW_GAME_FIGHT_GET_SUICONG, newFollower);
  } else if (MiGongManager::Instance) {
    Master().EndLevel(true);
  }
}

// The layer is cleared before the follow-up, which may bring up something else. A kind other than
// "start" or "end" merely closes.
void End(const StoryLayer& layer, const Story& story) {
  layer.QuqingPart->SetActive(false);
  DestroyChildren(*layer.QuqingGO);
  if (story.IsOpening()) EndOpeningStory(*story.level);
  if (story.IsClosing()) EndClosingStory(story.newFollower);
}

// A press during loading does nothing. After a failed load the next press ends the story, so the
// player is not stuck. With three pages the presses lead to pages 1 and 2, and the third makes 3,
// the child count, and ends it.
void TurnPage(const StoryLayer& layer, Story& story) {
  if (story.load == Story::Load::UnderWay) return;
  if (story.load == Story::Load::Failed || ++story.page == story.pages->ChildCount()) return End(layer, story);
  SetChildActiveByIndex(story.pages, story.page);
}

void TakeScene(const StoryLayer& layer, Story& story, Ref<Object> scene) {
  story.load = scene ? Story::Load::Arrived : Story::Load::Failed;
  if (!scene) return;
  LogMessage("go 加载完毕 {}", scene->Name());
  // Emptied again, since the scene of another story may have arrived after ShowJuqing emptied it.
  DestroyChildren(*layer.QuqingGO);
  scene->SetParent(layer.QuqingGO, Keep::LocalPlacement);
  scene->Get<Rect>()->StretchOverParent();
  story.pages = scene->Child("grid");
  SetChildActiveByIndex(story.pages, story.page);
}

}  // namespace

void StoryLayer::ShowJuqing(const std::string& name) const {
  // Shared, because the load and the button presses come after this method has returned. The
  // callbacks also copy the layer, so they do not depend on its address.
  const Rec<Story> story = New(BeginStory(name));
  QuqingPart->SetActive(true);
  DestroyChildren(*QuqingGO);
  Audio().Stop(SoundLayer::BG);
  Service<ILoadAsssetSystem>().InstantiateAsync(name,
                                                [*this, story](Ref<Object> scene) { TakeScene(*this, *story, scene); });

  SetGoActive(juqingClese_Button, false);
  TimeHelper::Invoke([next = juqingClese_Button] { SetGoActive(next, true); }, kSecondsToNextButton);
  SetListener(juqingClese_Button, [*this, story] { TurnPage(*this, *story); });
  SetListener(juqing_Skip_Button, [*this, story] { End(*this, *story); });
  if (story->IsClosing() && MiGongManager::Instance) Master().CloseBattleUI();
}

void PassOverStory(const std::string& name) {
  // BeginStory runs for an opening story too, but its result is then dropped.
  if (const Story story = BeginStory(name); story.IsClosing()) EndClosingStory(story.newFollower);
}

void ShowLevelsStart() {
  if (MiGongUI::Instance) Hud().ShowStartSplash();
}

}  // namespace ember
