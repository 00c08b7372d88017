// The player may resize the window at any moment. Whatever is open then must stand as if it had been opened in the new
// width.
#include <gtest/gtest.h>

#include <map>

#include "engine/app/application.h"
#include "engine/base/files.h"
#include "engine/draw/camera.h"
#include "engine/draw/particles/particles.h"
#include "engine/ui/sight.h"
#include "game/core/events.h"
#include "game/framework/screen_controller.h"
#include "game/hud/battle_card_ui.h"
#include "game/hud/card_item.h"
#include "game/hud/hud_parts.h"
#include "game/level/cards/board.h"
#include "tests/game/support/in_a_level.h"
#include "tests/game/support/started_game.h"
#include "tests/game/support/veteran.h"
#include "tests/play/hand.h"
#include "tests/support/support.h"

namespace ember {
namespace {

// Frames played after an opening, before any place is read or the width changes under an open
// screen.
constexpr int kFramesToSettle = 60;

// Changes only the width, the height stays 1080. Frames are played right after it, so what is read
// next already belongs to the new size.
void SetWidth(int width) {
  Application::SetWindowSize({width, 1080});
  PlayFrames();
}

// A line for everything that is drawn on a canvas.
std::string Places() {
  std::string places;
  for (const Shown& shown : ShownOnCanvases()) {
    const Object& object = shown.drawable->Owner();
    // Particles are left out, so that moving ones cannot make two otherwise equal texts differ.
    if (As<Particles>(*shown.drawable)) continue;
    const Box box = SeenBox(object);
    // Rounding to whole units hides tiny differences: 10.2 and 10.4 both give 10. The path comes
    // first, so a failing comparison names the object that stands elsewhere.
    places +=
        fmt::format("{} {:.0f} {:.0f} {:.0f} {:.0f}\n", object.Path(), box.min.x, box.min.y, box.max.x, box.max.y);
  }
  return places;
}

// The body for the event that opens a screen. Screens in the map get an int, GetAwardPanel gets a
// text, and a screen that is not listed gets an empty body.
std::any WhatItShows(std::string_view screen) {
  static const std::map<std::string_view, int> kNumbers{
      {"HeroPanel", 101}, {"FormationPanel", 1}, {"ChoukaPanel", 1}, {"ShenyuanPanel", 1}, {"GuyongbingPanel", 1}};
  if (screen == "GetAwardPanel") return std::string("1:11:5|1:12:5|1:14:5");
  const auto number = kNumbers.find(screen);
  return number == kNumbers.end() ? std::any() : number->second;
}

// Opens everything in the one width, looks at it in the other, and opens it there again.
std::string PlacesWhenResized(int from, int to) {
  std::string places;
  // Leaves the window in the old width again, so the next screen is also opened there first.
  const auto look = [&](std::string_view what) {
    PlayFrames(kFramesToSettle);
    SetWidth(to);
    places += fmt::format("{}:\n{}", what, Places());
    SetWidth(from);
  };
  StartGame({from, 1080});
  LogInVeteran();
  for (const auto& module : Screens().Modules()) {
    const ScreenInfo& screen = module->Info();
    // Screens on other canvases and GameFightPanel are passed over. The fight is looked at after
    // the loop, when a level has been started.
    if (screen.canvasType != UICanvasType::UI || screen.prefabName == "GameFightPanel") continue;
    const auto open = [&] {
      Service<IUIModuleSystem>().DispatchEvent(screen.events.front(), WhatItShows(screen.prefabName));
    };
    open();
    look(screen.prefabName);
    // Hidden before the width changes, so the second opening has to find the new width by itself
    // and cannot rely on having been open during the change.
    module->View().Hide();
    SetWidth(to);
    open();
    PlayFrames(kFramesToSettle);
    places += fmt::format("{} again:\n{}", screen.prefabName, Places());
    module->View().Hide();
    SetWidth(from);
  }
  StartLevel({.id = 16});
  look("the board");
  return places;
}

TEST(Resize, EveryScreenStandsAsIfItHadFirstBeenOpenedInTheNewWidth) {
  const auto folder = MakeScratchFolder();
  for (const int from : {1920, 2340}) {
    for (const int to : {1920, 2340}) {
      const auto file = folder / fmt::format("{}-{}", from, to);
      // Each pair of widths starts the game in a process of its own, so nothing carries over from
      // the run before. The text comes back through a file, because the two processes share no
      // variables.
      EXPECT_TRUE(RunInOwnProcess([&] { WriteFile(file, PlacesWhenResized(from, to)); }));
    }
  }
  // In the run 2340-2340 the width does not really change, so it shows how things stand when
  // opened there. The run that came from 1920 must give the same text.
  EXPECT_EQ(ReadFile(folder / "1920-2340"), ReadFile(folder / "2340-2340"));
  EXPECT_EQ(ReadFile(folder / "2340-1920"), ReadFile(folder / "1920-1920"));
  std::filesystem::remove_all(folder);
}

TEST(Resize, ACardThatIsBeingCarriedStaysInTheHandAndCanBePlayed) {
  StartGame();
  LogInVeteran();
  StartLevel({.id = 16});
  PlayFrames(kFramesToSettle);
  const auto cards = Hand().Cards();
  ASSERT_FALSE(cards.empty());
  const auto point = [](EventKind kind, Vec2 place) {
    Feed({kind, place});
    PlayFrames(2);
  };
  // The card is picked up and moved before the resize, so the width changes in the middle of a
  // drag.
  point(EventKind::PointerDown, UnmaskedBox(cards[0]->Owner()).Center());
  point(EventKind::PointerMove, {960, 540});
  SetWidth(2340);
  // Asked for only after the resize, as a place on the screen depends on the width. One taken
  // earlier would aim beside the cell.
  const Vec2 cell = Camera::Main()->ToScreen(Board().GetActiveGrids().front()->Owner().Position());
  point(EventKind::PointerMove, cell);
  // The card need not be centred on the pointer, but its box, widened by 60, has to contain it.
  EXPECT_TRUE(SeenBox(cards[0]->Owner()).Grown(60).Contains(cell));
  point(EventKind::PointerUp, cell);
  EXPECT_TRUE(Board().GetActiveGrids().front()->HoldsUnits());
}

}  // namespace
}  // namespace ember
