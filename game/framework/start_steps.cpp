// Two components for the start scene of a phone's build. Ours needs neither.
#include "engine/base/log.h"
#include "engine/object/types.h"
#include "engine/time/routine.h"
#include "game/core/events.h"
#include "game/framework/atlas_controller.h"

namespace ember {
namespace {

// Opens the login screen a second after the pictures' catalog has come.
class AssetCatalogUpdater : public Component {
 public:
  void OnStart() override { StartRoutine(Update()); }

 private:
  Routine Update() {
    LogMessage("loading the built-in catalog");
    co_await Until([] { return Atlases().HasLoaded(); });
    LogMessage("the catalog is loaded");
    co_await Seconds(1);
    Destroy(Ref(Owner()));
    SendEvent(UINotifEnum::OPEN_LOGIN_PANEL);
  }
};

// Takes the player's consent, as the message "AccessQuanXian". A desktop has no permission to ask for.
class BeginGame : public Component {
 public:
  bool OnMessage(std::string_view name) override {
    if (name == "AccessQuanXian") LogMessage("同意权限进入主场景");
    return name == "AccessQuanXian";
  }
};

const RegisterComponent<AssetCatalogUpdater> kUpdater("AssetCatalogUpdater");
const RegisterComponent<BeginGame> kBeginGame("BeginGame");

}  // namespace
}  // namespace ember
