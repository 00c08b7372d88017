// The tutorial: an overlay above all screens, empty until one of them asks for a step. A step is a row of panels with
// one button each. A press moves on to the next panel and only then sends its code, step * 100 + panel, to the screen
// that the panel points at, which does the deed itself. So no screen can hold the player up.
#include "engine/base/log.h"
#include "engine/draw/figure/figure.h"
#include "game/core/time_helper.h"
#include "game/framework/screen_controller.h"
#include "game/framework/sound_system.h"
#include "game/framework/ui_tools.h"
#include "game/player/guide_marks.h"
#include "game/screens/lobby/guide/level_story.h"
#include "game/screens/lobby/guide/story_video.h"

namespace ember {
namespace {

using namespace UIToolsHelper;
using namespace UINotifEnum;

constexpr int kOpeningStory = 1;
// ShowStep treats each step from 80 up as a single-button step, but only those up to 84 go on to
// start a level when pressed.
constexpr int kFirstLevelStep = 80, kLastLevelStep = 84;  // one button each, before a level starts
constexpr float kSecondsToButton = 1;
constexpr std::string_view kGuideFigure = "Prefabs/Role_Heroes/InfoPanel/ZerideVirar";
constexpr float kGuideScale = 0.3f;

// Both ends of a range belong to it. Panel 3 of step 2 gives 2 * 100 + 3 = 203, which lies in 202
// to 204 and so goes to OPEN_SHENYUAN_PLAYERGUIDE.
struct GuideCodes {
  int first, last;
  Event<int> receiver;
};
constexpr GuideCodes kCodes[] = {
    {201, 201, OPEN_MAIN_PLAYERGUIDE},      {202, 204, OPEN_SHENYUAN_PLAYERGUIDE},   {301, 301, OPEN_MAIN_PLAYERGUIDE},
    {302, 302, JIUGUAN_PLAYERGUIDE},        {303, 305, OPEN_HERO_PLAYERGUIDE},       {401, 403, OPEN_HERO_PLAYERGUIDE},
    {501, 501, OPEN_MAIN_PLAYERGUIDE},      {502, 502, OPEN_GUYONGBING_PLAYERGUIDE}, {601, 601, OPEN_MAIN_PLAYERGUIDE},
    {602, 604, OPEN_FORMATION_PLAYERGUIDE}, {701, 703, OPEN_HERO_PLAYERGUIDE},
};

struct PlayerGuidePanelView {
  Ref<Object> stepGrid;
  StoryLayer stories;

  void Fields(auto& v) {
    EMBER_VISIT(v, stepGrid);
    v(".", stories);
  }
};

// The ranges do not overlap, so a code reaches at most one screen although the loop runs on after
// a match. A code outside them all is dropped silently, which suits a panel that needs no deed.
void XinShouClick(int code) {
  for (const auto& [first, last, receiver] : kCodes) {
    if (first <= code && code <= last) SendEvent(receiver, code);
  }
}

Ref<Button> ButtonOf(Object& holder, const std::string& key) {
  const Ref<Object> object = ObjectOfKey(holder, key);
  return object ? object->Get<Button>() : nullptr;
}

// Once for each panel.
void SetupGuideRoleModel(Object& panel) {
  const Ref<Object> roleParent = panel.FindBelow("roleParent");
  // ShowPanel may come to the same panel again when a step is repeated; a child under roleParent
  // means that the figure already stands there.
  if (!roleParent || roleParent->ChildCount() > 0) return;
  const Ref<Object> guide = MakeFigureWidget(kGuideFigure);
  if (!guide) return LogError("[PlayerGuide] 未找到女武神动态模型: {}", kGuideFigure);
  guide->SetParent(roleParent, Keep::LocalPlacement);
  guide->SetLocalScale(Vec3(kGuideScale));
}

// Nor may the name be typed behind the story.
void HideLoginFormForGuideStory() {
  const Ref<Object> login = Screens().RootOf("LoginPanel");
  if (!login) return;
  for (const char* form : {"LoginPart", "RegisterPart"}) SetGoActive(ObjectOfKey(*login, form), false);
  if (const Ref<InputField> name = login->GetBelow<InputField>()) name->Unfocus();
}

class PlayerGuideView : public BaseUIView<PlayerGuidePanelView> {
 public:
  void OnShow() override {
    HideSteps();
    view.stories.QuqingPart->SetActive(false);
  }

  void ShowStep(int step) {
    // Set before anything is shown, because the set-up below reads the step from here and not from
    // a parameter.
    NowGuideStep = step;
    SetChildActiveByIndex(view.stepGrid, fmt::format("step{}", step));
    // These steps have no grid of panels, so they must branch off before the grid is looked up.
    if (step >= kFirstLevelStep) return ShowSingleButton();
    const Ref<Object> grid = ObjectOfKey(*view.stepGrid, fmt::format("step{}_grid", step));
    if (!grid) return;
    step == kOpeningStory ? SetupGuideStoryStep1(*grid) : ShowPanel(grid, 0);
  }

 private:
  void HideSteps() const { SetChildActiveByNum(view.stepGrid, 0); }

  // NowGuideStep keeps its value here, so a caller can still ask afterwards which step was
  // completed.
  void ClickComplete() const {
    SetGuideMark(NowGuideStep);
    HideSteps();
  }

  // Shows the panel at a zero-based index, and calls itself with the next index at each press. In
  // a step 3 with five panels, the press on panel 1 shows index 1 and sends 301; the press on
  // panel 5 arrives with index 5, which equals the child count, and completes the step. A grid
  // without panels completes at once.
  void ShowPanel(Ref<Object> grid, int index) const {
    SetChildActiveByIndex(grid, index);
    if (index == grid->ChildCount()) {
      ClickComplete();
      return SendEvent(UPDATE_MAIN_RES);
    }
    // Child(index) exists here: the index starts at 0, rises by one, and has just been compared
    // with the count.
    SetupGuideRoleModel(*grid->Child(index));
    const int number = index + 1;
    // The step is copied when the panel is shown. ShowPanel may complete the step and send an
    // event before the code is made up, and the code must still name the step that was pressed.
    // The same number serves as the index of the next panel and as the one-based number of this
    // one.
    SetListener(ButtonOf(*grid, fmt::format("{}_Button", number)), [this, grid, number, step = NowGuideStep] {
      ShowPanel(grid, number);
      XinShouClick(step * 100 + number);
    });
  }

  void ShowSingleButton() const {
    const Ref<Button> button = ButtonOf(*view.stepGrid, fmt::format("step{}_Button", NowGuideStep));
    if (!button) return;
    SetGoActive(button, false);
    // The timer holds its own reference to the button, so it needs nothing from the view when the
    // second is over.
    TimeHelper::Invoke([button] { SetGoActive(button, true); }, kSecondsToButton);
    SetListener(button, [this] {
      ClickComplete();
      if (NowGuideStep <= kLastLevelStep) ShowLevelsStart();
    });
  }

  // Both ways out share one completion: the video calls it when the clip ends or is skipped, and
  // without a video it runs at once. So a missing clip still brings the player to the name form
  // and marks the step as done.
  void SetupGuideStoryStep1(Object& grid) const {
    HideLoginFormForGuideStory();
    Audio().Stop(SoundLayer::BG);
    const auto finish = [this] {
      SendEvent(OPEN_LOGIN_NAME);
      ClickComplete();
      SendEvent(UPDATE_MAIN_RES);
    };
    const Ref<XinShouStoryVideoUi> video = grid.GetBelow<XinShouStoryVideoUi>();
    if (!video) {
      LogError("[PlayerGuide] step1 Quqing 下未找到新手故事视频节点，无法播放");
      return finish();
    }
    SetListener(ButtonOf(grid, "step1_Skip_Button"), [video] { video->SkipStory(); });
    video->PlayStory(finish);
  }

  int NowGuideStep = 0;
};

struct PlayerGuideModule : BaseUIModule<PlayerGuideView> {
  PlayerGuideModule() {
    WhileShown(SHOW_PLAYERGUIDE_STEP, [this](int step) { selfView.ShowStep(step); });
    // While the overlay is hidden there is nowhere to show a story, yet a closing one must still
    // end its level, so it is passed over instead of ignored.
    On(SHOW_JUQING_STEP,
       [this](const std::string& name) { IsActive() ? selfView.view.stories.ShowJuqing(name) : PassOverStory(name); });
  }
};

const RegisterScreen<PlayerGuideModule> kRegistered("PlayerGuidePanel");

}  // namespace
}  // namespace ember
