/*
 * Walks through the lobby by taps and looks, after each step, for small sprites drawn from a large
 * texture page, because one such sprite makes the whole page be read. PaintFrame() collects the
 * quads of a frame, SpritesThatPullInALargePage() filters them, and the tests expect an empty set.
 * The place in a failure message is the tap that led to the screen.
 */
#include <gmock/gmock.h>

#include <set>

#include "engine/draw/renderer.h"
#include "game/framework/events.h"
#include "tests/game/support/in_the_hall.h"
#include "tests/play/hand.h"
#include "tests/support/support.h"

namespace ember {
namespace {

// The small sprites that make a window of 1080 pixels read a page of over 5 MB, each as page size and place on it.
std::set<std::string> SpritesThatPullInALargePage() {
  // In pixels: at 4 bytes each this is 5,000,000 bytes. A page of 1024 by 1024 stays below it, one
  // of 2048 by 1024 is above.
  constexpr float kLargePage = 1'250'000;
  Paint paint;
  PaintFrame(paint);
  std::set<std::string> places;
  for (const Quad& quad : paint.Quads()) {
    // Quads without a page read no texture, and those with a level above 0 do not need the page in
    // full size.
    if (!quad.page || LevelOf(quad, 1) > 0) continue;
    const Vec2 page = quad.page->Size(), source = quad.source.Size();
    // A sprite of more than 156,250 pixels, an eighth of the limit, is big enough to justify its
    // page.
    if (page.x * page.y < kLargePage || source.x * source.y > kLargePage / 8) continue;
    places.insert(fmt::format("{} by {} at {} {}", page.x, page.y, quad.source.min.x, quad.source.min.y));
  }
  return places;
}

// The cure is a `page` of its own for that sprite (docs/drawings.md); the atlas's index tells its name.
TEST(LobbyPages, NoEnlargedSpriteLiesOnALargeSharedPage) {
  EnterHall();
  // The places form one route: a tap needs the screen that the tap before it left, so the order
  // matters.
  for (const char* place : {"mailBtn", "MailList[1]/mailbtn", "CloseBtn", "settingBtn", "CloseBtn", "migongBtn",
                            "level_Content[1]/Enter_Button", "\"1-1\""}) {
    TapWidget(place);
    RunSeconds(1);
    EXPECT_THAT(SpritesThatPullInALargePage(), testing::IsEmpty()) << "after " << place;
  }
}

TEST(LobbyPages, NorOnTheHubsPanelsTheMissionsAndTheProfile) {
  EnterHall();
  for (const char* place :
       {"changeHead", "CloseBtn", "XunlianchangBtn", "CloseBtn", "RMBBtn", "CloseBtn", "missionLeaderBtn", "CloseBtn",
        "TaskBtn", "CloseBtn", "TroopsUniverBtn", "suicong_qiehuan_Button", "close_Button", "CloseBtn", "SignBtn"}) {
    TapWidget(place);
    PlayFrames(3);
    EXPECT_THAT(SpritesThatPullInALargePage(), testing::IsEmpty()) << "after " << place;
  }
}

TEST(LobbyPages, NorOnTheScreensOfHeroAndArmy) {
  EnterHall();
  for (const char* place :
       {"ArmsBtn", "fenBingList[1]/HaveHero_UpButton_Button", "Uptroops_Tuarms/CloseBtn", "SwitchSkill",
        "SwitchStratagem", "replaceButton", "Confirm_Btn", "SwitchSolider", "HaveClickHero_Btn", "HeroUp_Button",
        "CloseAdvancePanelBtn", "hero_skilllist[2]", "CloseSkillXueXiPanel", "Equip_Toggle", "Dotter_Toggle"}) {
    TapWidget(place);
    PlayFrames(3);
    EXPECT_THAT(SpritesThatPullInALargePage(), testing::IsEmpty()) << "after " << place;
  }
  // Opened by its event, not by a tap, so it stands outside the route above.
  SendEvent(UINotifEnum::OPEN_SKILL_PANEL);
  PlayFrames(3);
  TapWidget("SkillBookList[1]");
  EXPECT_THAT(SpritesThatPullInALargePage(), testing::IsEmpty()) << "in the skill book";
}

}  // namespace
}  // namespace ember
