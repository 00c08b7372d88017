// The hub's events. Refreshes reach it once it has been made, the tutorial and the shop only while it is shown.
#include "game/framework/sound_system.h"
#include "game/screens/lobby/hub/main_view.h"

namespace ember {
namespace {

struct MainViewModule : BaseUIModule<MainView> {
  MainViewModule() {
    using namespace UINotifEnum;
    On(OPEN_MAIN_PANEL, [this](const UINotification&) {
      InstanceOrReuse();
      Audio().Play("bgm_world_map", SoundLayer::BG);
    });
    On(UPDATE_MAIN_RES, [this](const UINotification&) {
      if (selfView.SelfUIView) selfView.UpdateUIData();
    });
    On(UPDATE_MAIN_TIPS, [this](const UINotification&) {
      if (selfView.SelfUIView) selfView.UpdateTipsData();
    });
    On(OPEN_MAIN_PLAYERGUIDE, [this](const UINotification& event) {
      if (IsActive()) MainView::newPlayerGuideSelectEvent(event.GetParms<int>());
    });
    On(OPEN_MAIN_SHOUCHONGBTN, [this](const UINotification& event) {
      if (IsActive()) selfView.nowShouchongid = event.GetParms<int>();
    });
    On(CLOSE_MAIN_SHOUCHONGPART, [this](const UINotification&) {
      if (IsActive()) selfView.CloseChongzhiPart();
    });
  }
};

const RegisterScreen<MainViewModule> kRegistered("MainPanel");

}  // namespace
}  // namespace ember
