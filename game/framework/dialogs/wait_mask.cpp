// The wait mask stops all presses while a request is under way. It goes by itself, should no answer ever come.
#include "game/core/time_helper.h"
#include "game/framework/screen.h"

namespace ember {
namespace {

constexpr float kLongestSeconds = 20;

struct WaitPanelView {
  Ref<Object> LoadingMask;

  EMBER_FIELDS(LoadingMask)
};

struct WaitView : BaseUIView<WaitPanelView> {
  void OnShow() override {
    view.LoadingMask->SetActive(open);
    dm = TimeHelper::Invoke([this] { timeout(); }, kLongestSeconds);
  }

  void timeout() {
    view.LoadingMask->SetActive(false);
    TimeHelper::Break(dm);
  }

  bool open = false;
  Rec<DelayMethod> dm;
};

struct WaitViewModule : BaseUIModule<WaitView> {
  WaitViewModule() { OpenWith(UINotifEnum::OPEN_WAIT_PANEL, selfView.open); }
};

const RegisterScreen<WaitViewModule> kRegistered("WaitPanel");

}  // namespace
}  // namespace ember
