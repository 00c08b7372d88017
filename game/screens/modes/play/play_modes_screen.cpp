// The play modes: a hub that leads to the dungeons, the tower and the guard war. Whichever sub-view is open stays so
// through a run, and is filled anew when the screen comes back.
#include "game/framework/screen.h"
#include "game/framework/sound_system.h"
#include "game/screens/modes/play/dungeons.h"
#include "game/screens/modes/play/endless_mode.h"

namespace ember {
namespace {

using namespace UIToolsHelper;

// Compared with the furthest normal level: at 30 the tower is locked, at 31 it is open.
constexpr int kLevelThatOpensTower = 31;
constexpr int kGuideOpensDungeons = 1;

struct WanfaPanelView {
  Ref<Button> CloseBtn, middle_huodongfb_Button, middle_wujinpata_Button, middle_shouhuzhan_Button;
  Ref<Object> middle, wujinpata_lock;
  Dungeons dungeons;
  Tower wujinpataPart;
  GuardWar shouhuzhanPart;

  void Fields(auto& v) {
    v(".", dungeons);
    EMBER_VISIT(v, CloseBtn, middle_huodongfb_Button, middle_wujinpata_Button, middle_shouhuzhan_Button, middle,
                wujinpata_lock, wujinpataPart, shouhuzhanPart);
  }
};

class WanfaView : public BaseUIView<WanfaPanelView> {
 public:
  void OnInit() override {
    view.dungeons.Init([this] { Hide(); });
    for (EndlessMode* mode : EndlessModes()) mode->Init([this] { Hide(); });
    SetListener(view.CloseBtn, [this] { GoBack(); });
    SetListener(view.middle_huodongfb_Button, [this] { GoTo(view.dungeons.middleNext); });
    SetListener(view.middle_wujinpata_Button, [this] { GoTo(view.wujinpataPart.self); });
    SetListener(view.middle_shouhuzhan_Button, [this] { GoTo(view.shouhuzhanPart.self); });
    ToShow();
  }

  // Runs on return to the screen and after each change of page. An endless mode is refilled only
  // if its page is open, because Refill also sends a request for its ranking.
  void OnShow() override {
    const bool isTowerOpen = Player().PlayerBaseData->pveMaxLevel >= kLevelThatOpensTower;
    view.wujinpata_lock->SetActive(!isTowerOpen);
    view.middle_wujinpata_Button->interactable = isTowerOpen;
    view.dungeons.Refill();
    for (EndlessMode* mode : EndlessModes()) {
      if (mode->self->IsActive()) mode->Refill();
    }
  }

  void uishow() {
    // The resource event can come before the template is loaded, when there are no widgets to
    // fill.
    if (!SelfUIView) return;
    view.dungeons.ShowTickets();
    // Only the counts are renewed here; a full Refill would ask for the ranking at every change of
    // resources.
    for (EndlessMode* mode : EndlessModes()) {
      if (mode->self->IsActive()) mode->ShowAttempts();
    }
  }

  void newPlayerGuideSelectEvent(int step) {
    if (IsActive() && step == kGuideOpensDungeons) GoTo(view.dungeons.middleNext);
  }

 private:
  std::array<EndlessMode*, 2> EndlessModes() { return {&view.wujinpataPart, &view.shouhuzhanPart}; }

  // Opens one page and closes the other four, the road of levels included. The page has to be
  // active before OnShow, which skips the endless modes whose page is closed.
  void GoTo(const Ref<Object>& page) {
    for (const Ref<Object>& each : {view.middle, view.dungeons.middleNext, view.dungeons.LevelPart.self,
                                    view.wujinpataPart.self, view.shouhuzhanPart.self}) {
      each->SetActive(each == page);
    }
    OnShow();
  }

  // Goes one step up: road, dungeons, hub, main panel. The road is tested first because the hub is
  // closed then too, and the second test would skip the dungeons.
  void GoBack() {
    if (view.dungeons.LevelPart.self->IsActive()) return GoTo(view.dungeons.middleNext);
    if (!view.middle->IsActive()) return GoTo(view.middle);
    Hide();
    SendEvent(UINotifEnum::OPEN_MAIN_PANEL);
  }
};

struct WanfaViewModule : BaseUIModule<WanfaView> {
  WanfaViewModule() {
    On(UINotifEnum::OPEN_WANFA_PANEL, [this] {
      Audio().Play("bgm_world_map", SoundLayer::BG);
      // Set before the template is asked for, so that a guide event arriving straight afterwards
      // knows that an opening is on its way.
      wasOpened = true;
      InstanceOrReuse();
    });
    On(UINotifEnum::UPDATE_MAIN_RES, [this] { selfView.uishow(); });
    // A mission sends it right after the open event, which at its first time has only asked for the template.
    On(UINotifEnum::OPEN_WANFA_PLAYERGUIDE, [this](int step) {
      // The step is captured by value, as it may run long after this handler has returned.
      const auto lead = [this, step] { selfView.newPlayerGuideSelectEvent(step); };
      // Between the opening and the arrival of the template, the step is handed over to wait for
      // the view. Otherwise it runs at once, and newPlayerGuideSelectEvent drops it if the screen
      // is not active.
      wasOpened && !selfView.SelfUIView ? InstanceOrReuse(lead) : lead();
    });
  }

  bool wasOpened = false;
};

const RegisterScreen<WanfaViewModule> kRegistered("WanfaPanel");

}  // namespace
}  // namespace ember
