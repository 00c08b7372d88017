// The hub's events. Refreshes reach it once it has been made, the tutorial and the shop only while it is shown.
#include "game/framework/sound_system.h"
#include "game/screens/lobby/hub/main_view.h"

namespace ember {
namespace {

struct MainViewModule : BaseUIModule<MainView> {
  MainViewModule() {
    using namespace UINotifEnum;
    On(OPEN_MAIN_PANEL, [this] {
      InstanceOrReuse();
      Audio().Play("bgm_world_map", SoundLayer::BG);
    });
    // What changes the player's resources often completes a mission too.
    On(UPDATE_MAIN_RES, [this] {
      if (!selfView.SelfUIView) return;
      selfView.UpdateUIData();
      selfView.UpdateTipsData();
    });
    On(UPDATE_MAIN_TIPS, [this] {
      if (selfView.SelfUIView) selfView.UpdateTipsData();
    });
    WhileShown(OPEN_MAIN_PLAYERGUIDE, &MainView::newPlayerGuideSelectEvent);
    WhileShown(OPEN_MAIN_SHOUCHONGBTN, [this](int id) {
      selfView.nowShouchongid = id;
      selfView.OpenShouchongBtn();
    });
    WhileShown(CLOSE_MAIN_SHOUCHONGPART, [this] { selfView.CloseChongzhiPart(); });
  }
};

const RegisterScreen<MainViewModule> kRegistered("MainPanel");

}  // namespace
}  // namespace ember
