/*
 * Gets through menus by looking at what is on the screen, playing a few frames and looking again,
 * up to a fixed number of looks. Settle is the hub: the ways in, out and back end with it or
 * repeat it, so that no popup or tutorial step lies over the next button. Points on widgets are
 * found anew for each tap, because the frames in between may move or cover them.
 */
#include "tests/play/traveller/ways.h"

#include "engine/base/failure.h"
#include "engine/base/text.h"
#include "engine/ui/scroll_view.h"
#include "engine/ui/sight.h"
#include "game/framework/screen_controller.h"
#include "game/level/cards/game_manager.h"
#include "tests/game/support/new_player.h"
#include "tests/game/support/started_game.h"
#include "tests/play/eyes.h"
#include "tests/play/hand.h"
#include "tests/play/tidy.h"

namespace ember::traveller {
namespace {

constexpr int kFramesBetweenLooks = 6;
// WaitFor gives up after 1800 frames of its own: 300 looks, six frames apart.
constexpr int kMostLooks = 300;
constexpr int kFramesToComeToRest = 36;
constexpr int kScrollSteps = 40;
constexpr int kMostStepsHome = 40;
constexpr Vec2 kWayBack{68, 1024};

// What pops up, by its screen, and the button that puts it away.
constexpr std::pair<std::string_view, std::string_view> kPopups[] = {
    {"LevelUpPanel", "close_Button"},
    {"GetAwardPanel", "maskBtn"},
    {"MainPanel", "DropPopPart/CloseBtn"},
    {"ChoukaPanel", "RecruitingMask_Button"},
    {"GuyongbingPanel", "RecruitingMask_Button"},
    {"GuyongbingPanel", "TroopUpAnimator/Hero_Button"},
    {"FormationPanel", "TroopUpAnimator/Hero_Button"},
    {"HeroPanel", "HeroUpAnimator/Hero_Button"},
    {"JiuGuanPanel", "Hero_Button"},
};

std::optional<Vec2> FirstFreePoint(const std::vector<Ref<Object>>& widgets) {
  for (const Ref<Object>& widget : widgets) {
    if (const std::optional<Vec2> point = FreePointOn(*widget)) return point;
  }
  return {};
}

std::optional<Vec2> PointOfGuide() {
  std::vector<Ref<Object>> buttons;
  if (const Ref<Object> guide = ScreenNamed("PlayerGuidePanel")) {
    for (const Ref<Button>& button : guide->GetAllBelow<Button>()) buttons.push_back(button->Owner());
  }
  return FirstFreePoint(buttons);
}

// Rows are tried in order, and one whose button is missing or covered gives way to the next, so a
// screen may have several rows. The tutorial's buttons are asked only when no popup offers a free
// point.
std::optional<Vec2> PointOfPopup() {
  for (const auto& [screen, button] : kPopups) {
    if (!IsScreenShown(screen)) continue;
    if (const auto point = FirstFreePoint(WidgetsNamed(fmt::format("{}/{}", screen, button)))) return point;
  }
  return PointOfGuide();
}

bool IsInTheHall() {
  return std::ranges::none_of(Screens().Modules(), [](const auto& module) {
    return module->Info().canvasType == UICanvasType::UI && module->IsActive();
  });
}

// Goes through the whole range in 40 steps and stops at the first where the widget is seen. Step
// 10 sets a horizontal view to 0.25 and a vertical one to 0.75, as that one runs from 1 down to 0.
void ScrollTo(const Object& widget) {
  const Ref<ScrollView> view = widget.GetAbove<ScrollView>();
  for (int step = 0; view && step <= kScrollSteps && WhyUnseen(widget); ++step) {
    const float share = static_cast<float>(step) / kScrollSteps;
    view->horizontal ? view->SetRelativeX(share) : view->SetRelativeY(1 - share);
    PlayFrames();
  }
}

}  // namespace

// The condition is asked before any frame passes, so a wait that is already fulfilled costs no
// time.
void WaitFor(std::string_view what, const std::function<bool()>& condition) {
  for (int looks = 0; !condition(); ++looks) {
    if (looks == kMostLooks) Fail("he waits in vain for {}", what);
    PlayFrames(kFramesBetweenLooks);
  }
}

bool CanPress(std::string_view name) { return FirstFreePoint(WidgetsNamed(name)).has_value(); }

bool IsInLevel() { return static_cast<bool>(GameManager::Instance); }

void Press(std::string_view name) {
  if (const auto widgets = WidgetsNamed(name); !widgets.empty() && widgets.front()->IsActiveInScene())
    ScrollTo(*widgets.front());
  // Running out of looks does not throw here; the tap is tried all the same.
  for (int looks = 0; looks < kMostLooks && !CanPress(name); ++looks) PlayFrames(kFramesBetweenLooks);
  TapWidget(name);
}

void Press(Object& widget) {
  ScrollTo(widget);
  WaitFor(widget.Path(), [&] { return FreePointOn(widget).has_value(); });
  // No frame has passed since the wait found a free point, so there is still one to take.
  TapPoint(*FreePointOn(widget));
}

Ref<Object> Listed(std::string_view list, size_t index) {
  std::vector<Ref<Object>> children = WidgetNamed(list)->Children();
  std::erase_if(children, std::not_fn(&Object::IsActive));
  if (index >= children.size()) Fail("{} has no entry {}", list, index + 1);
  return children[index];
}

// Each look plays frames first, so that what the last press set off can appear, and taps at most
// once. A tap means another look. A reward screen without a free button also keeps him waiting,
// and nothing is tapped while the loading screen is up.
void Settle() {
  WaitFor("the end of popups and tutorial", [] {
    PlayFrames(kFramesBetweenLooks);
    if (IsScreenShown("LoadingPanel")) return false;
    FinishRequests();
    const std::optional<Vec2> point = PointOfPopup();
    if (point) TapPoint(*point);
    return !point && !IsScreenShown("GetAwardPanel");
  });
}

void PressAndSettle(std::string_view name) {
  Press(name);
  Settle();
}

void LookAround(std::string_view occasion) {
  // Lives as long as the process and is filled before the check, so an occasion is looked at once
  // even if it fails.
  static std::set<std::string> seenToday;
  if (!seenToday.emplace(occasion).second) return;
  PlayFrames(kFramesToComeToRest);
  if (const std::vector<std::string> flaws = UntidyThings(); !flaws.empty())
    Fail("{} is untidy:\n{}", occasion, Join(flaws, "\n"));
}

void EnterTheGame(const std::function<void()>& asRecordsCome) {
  Press("LoginPanel/EnterGame");
  FinishRequests();
  asRecordsCome();
  WaitFor("the hall", [] {
    Settle();
    // Giving the name does not end the wait: the next look settles again and then finds the hall
    // or a level.
    if (!CanPress("NameOKBtn")) return IsInLevel() || CanPress("MainPanel/migongBtn");
    TypeInto("InputUserName", "旅人");
    Press("NameOKBtn");
    return false;
  });
}

void Visit(std::string_view button, const std::function<void()>& errand) {
  PressAndSettle(fmt::format("MainPanel/{}", button));
  LookAround(button);
  errand();
  GoHome();
}

void GoHome() {
  Settle();
  // Each tap may close just one screen, hence the loop; its limit ends it when the corner leads
  // nowhere.
  for (int steps = 0; !IsInTheHall() && !IsInLevel(); ++steps) {
    if (steps == kMostStepsHome) Fail("the way back does not lead to the hall");
    TapPoint(kWayBack);
    Settle();
  }
}

}  // namespace ember::traveller
