// The toast: one line for two seconds. Another that comes meanwhile is dropped.
#include "engine/ui/label.h"
#include "game/core/time_helper.h"
#include "game/framework/screen.h"

namespace ember {
namespace {

constexpr float kShownSeconds = 2;

struct TipsPanelView {
  Ref<Label> Text;

  EMBER_FIELDS(Text)
};

struct TipsView : BaseUIView<TipsPanelView> {
  void OnShow() override {
    view.Text->SetText(localstr);
    // The handle is kept so that timeout can break the delayed call after hiding the toast.
    dm = TimeHelper::Invoke([this] { timeout(); }, kShownSeconds);
  }

  void timeout() {
    Hide();
    TimeHelper::Break(dm);
  }

  std::string localstr;
  Rec<DelayMethod> dm;
};

struct TipsViewModule : BaseUIModule<TipsView> {
  TipsViewModule() {
    On(UINotifEnum::OPEN_TIPS_PANEL, [this](const std::string& text) {
      // The check stands before the text is stored, so a dropped text can't overwrite the one on
      // screen. Nothing is queued: a text sent one second after another is lost.
      if (IsActive()) return;
      // Must come before InstanceOrReuse, because OnShow copies localstr to the label.
      selfView.localstr = text;
      InstanceOrReuse();
    });
  }
};

const RegisterScreen<TipsViewModule> kRegistered("TipsPanel");

}  // namespace
}  // namespace ember
