// Shows a reward list that has been granted. Opening and closing it both refresh the resource bars.
#include "engine/time/clock.h"
#include "engine/ui/scroll_view.h"
#include "game/framework/screen.h"
#include "game/framework/sound_system.h"
#include "game/framework/ui_tools.h"
#include "game/framework/widgets/resource_bar.h"

namespace ember {
namespace {

constexpr float kDeafSeconds = 0.3f;  // or the second press of a double click would close it unseen

struct GetAwardPanelView {
  Ref<Button> maskBtn;
  Ref<Object> rewardItem, AwardList;
  Ref<ScrollView> AwardScroll;

  EMBER_FIELDS(maskBtn, rewardItem, AwardList, AwardScroll)
};

struct GetAwardView : BaseUIView<GetAwardPanelView> {
  void OnShow() override {
    UIToolsHelper::SetListener(view.maskBtn, [this, opened = Clock::Steady()] {
      if (Clock::Steady() < opened + kDeafSeconds) return;
      const AtExit hide([this] { Hide(); });  // a screen that fails to refresh must not keep the popup over everything
      UIToolsHelper::NotifyPlayerResourceChanged();
    });
    UIToolsHelper::ShowRewardList(view.AwardList, view.rewardItem, award);
    view.AwardScroll->SetRelativeY(1);
    Audio().Play("Reward_09", SoundLayer::UI);
  }

  std::string award;
};

struct GetAwardMoudule : BaseUIModule<GetAwardView> {
  GetAwardMoudule() {
    OpenWith(UINotifEnum::OPEN_AWARD_PANEL, selfView.award, &UIToolsHelper::NotifyPlayerResourceChanged);
  }
};

const RegisterScreen<GetAwardMoudule> kRegistered("GetAwardPanel");

}  // namespace
}  // namespace ember
