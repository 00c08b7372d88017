/*
 * Plays by dice: each act is one random input or a spell of sensible play by the LevelPlayer.
 * Random presses prefer the centres of things that would take them, and the way back to the hall
 * mixes known exits with chance. The dice come from the seed, so his choices can be repeated.
 */
#include "tests/play/careless_player.h"

#include "engine/app/application.h"
#include "engine/base/files.h"
#include "engine/base/text.h"
#include "engine/draw/canvas_size.h"
#include "engine/ui/button.h"
#include "engine/ui/sight.h"
#include "tests/game/support/peer.h"
#include "tests/game/support/started_game.h"
#include "tests/game/support/veteran.h"
#include "tests/play/hand.h"
#include "tests/play/traveller/ways.h"

namespace ember {
namespace {

using traveller::CanPress;

constexpr int kMostStepsToTheHall = 600;
constexpr Key kKeys[] = {Key::Escape, Key::Enter, Key::Space, Key::Tab, Key::Q, Key::W, Key::E, Key::A, Key::Digit1};
// The likeliest ways out first.
constexpr std::string_view kWaysOut[] = {"PassBtn",       "couniteBtn",     "giveUpObj",
                                         "fangqi_Button", "ParuseGame_Btn", "QUXIAOBtn"};

// Tries the named exits in order, then a button with close in its name that has a free point.
// Returns nothing when neither is on screen.
std::optional<Vec2> PointOfWayOut() {
  const auto way = std::ranges::find_if(kWaysOut, CanPress);
  if (way != std::end(kWaysOut)) return PointToPress(*way);
  for (const Shown& shown : ShownOnCanvases()) {
    const Object& object = shown.drawable->Owner();
    if (!object.Get<Button>() || !(Contains(object.Name(), "close") || Contains(object.Name(), "Close"))) continue;
    if (const std::optional<Vec2> point = FreePointOn(object)) return point;
  }
  return {};
}

}  // namespace

void CarelessPlayer::Act() {
  // The upper bound is not included, so the limits below read as percentages: 62 for a tap, 6 for
  // three on one spot, 5 for a tap anywhere, 11 for a drag, 4 for a key and 12 for attentive play.
  const int roll = dice_.Int(0, 100);
  if (roll < 62) {
    TapPoint(PointOfSomething());
  } else if (roll < 68) {
    const Vec2 point = PointOfSomething();
    for (int presses = 0; presses < 3; ++presses) TapPoint(point);
  } else if (roll < 73) {
    TapPoint(AnyPoint());
  } else if (roll < 84) {
    const Vec2 from = dice_.Int(0, 2) ? PointOfSomething() : AnyPoint();
    DragPointer(from, AnyPoint(), dice_.Int(0, 30));
  } else if (roll < 88) {
    TapKey(kKeys[dice_.Int(0, std::size(kKeys))]);
  } else {
    Attend(dice_.Int(0, 200));
  }
}

bool CarelessPlayer::FindsTheHall() {
  for (int steps = 0; steps < kMostStepsToTheHall && !Application::IsQuitting(); ++steps) {
    if (CanPress("MainPanel/migongBtn")) return true;
    const std::optional<Vec2> way = PointOfWayOut();
    // One time in four he acts at random even though he sees a way out, so an exit that leads
    // nowhere cannot hold him until the steps run out.
    way&& dice_.Int(0, 4) > 0 ? TapPoint(*way) : Act();
    PlayFrames(10);
  }
  return Application::IsQuitting();
}

Vec2 CarelessPlayer::AnyPoint() { return Vec2{dice_.Float(0, 1), dice_.Float(0, 1)} * CanvasSize(); }

Vec2 CarelessPlayer::PointOfSomething() {
  std::vector<Vec2> points;
  for (const Shown& shown : ShownOnCanvases()) {
    const Object& object = shown.drawable->Owner();
    if (shown.hitable && object.Get<GestureListener>()) points.push_back(SeenBox(object).Center());
  }
  while (!points.empty()) {
    const auto point = points.begin() + dice_.Int(0, std::ssize(points));
    const Ref<Object> hit = TopHitAt(*point);
    // Something as wide as the canvas, such as a backdrop, does not count as a target. Each miss
    // is removed, so the loop ends, at worst with a random point.
    if (hit && SeenBox(*hit).Size().x < CanvasSize().x) return *point;
    points.erase(point);
  }
  return AnyPoint();
}

void CarelessPlayer::Attend(int frames) {
  for (; frames > 0 && !Application::IsQuitting(); --frames) {
    attentive_.Step();
    PlayFrames();
  }
}

void BeginWithEverythingOpen() {
  // The folder is emptied before the game starts, so no stored player is found. The peer comes
  // after the login, which needs the tables loaded as the peer does, and the arena is joined only
  // once the peer answers.
  std::filesystem::remove_all(DataFolder());
  OpenStartScene();
  LogInVeteran();
  SwitchOnPeer();
  JoinPeersArena();
  GivePlayerABoard();
}

}  // namespace ember
