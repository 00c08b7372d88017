// Every change of scene happens behind the loading screen. Its routine belongs to Main, which outlives the scene.
#include "engine/base/number.h"
#include "engine/base/random.h"
#include "engine/store/scenes.h"
#include "engine/time/clock.h"
#include "engine/ui/label.h"
#include "engine/ui/slider.h"
#include "game/data/tables/all_config_controller.h"
#include "game/framework/scene_system.h"
#include "game/framework/screen.h"
#include "game/framework/start.h"

namespace ember {
namespace {

constexpr int kCountedFrom = 98;  // the last per cents are counted up, one a frame
constexpr float kSettleSeconds = 0.5f;
constexpr int kTips = 11;  // "Tips1" to "Tips11"

struct LoadingPanelView {
  Ref<Label> Tips_Text, textProcess;
  Ref<Slider> SliderProcess;
  Ref<Object> TroopGo;

  EMBER_FIELDS(Tips_Text, textProcess, SliderProcess, TroopGo)
};

void StayInOpenScene() {
  Scenes().CurrentSceneName = OpenSceneName();
  SendEvent(UINotifEnum::CLOSE_LOADING_PANEL);
  if (OpenSceneName() == "GameHall") SendEvent(UINotifEnum::OPEN_MAIN_PANEL);
  ShowTips("场景无法载入");
}

class LoadingView : public BaseUIView<LoadingPanelView> {
 public:
  // A change that is asked for during another takes its place, else the first would uncover the second.
  void OnShow() override {
    Stop(change_);
    change_ = Main::Instance->StartRoutine(loadScene(Scenes().CurrentSceneName));
    view.Tips_Text->SetText(Tables().GetLanguageByKey(fmt::format("Tips{}", dice_.Int(1, kTips + 1))));
  }

 private:
  Routine loadScene(std::string name) {
    const Rec<const SceneLoad> load = LoadScene(name);
    while (load->progress < kCountedFrom / 100.f) {
      if (load->HasEnded()) co_return StayInOpenScene();
      ShowPercent(Truncate(load->progress * 100));
      co_await EndOfFrame();
    }
    for (int percent = kCountedFrom + 1; percent <= 100; ++percent) {
      ShowPercent(percent);
      co_await EndOfFrame();
    }
    co_await Seconds(kSettleSeconds);
    LogMessage("进入场景{}", name);
    if (name == "MiGong") SendEvent(UINotifEnum::CLOSE_MAIN_PANEL);
    SendEvent(UINotifEnum::CLOSE_LOADING_PANEL);
  }

  void ShowPercent(int percent) const {
    view.SliderProcess->Set(static_cast<float>(percent) / 100);
    view.textProcess->SetText(fmt::format("{}%", percent));
  }

  RoutineHandle change_;
  Dice dice_{static_cast<uint64_t>(Clock::LocalTicks())};
};

const RegisterScreen<BaseUIModule<LoadingView>> kRegistered("LoadingPanel");

}  // namespace
}  // namespace ember
