/*
 * Writes the player's money, crystals and skill points into the pills of each bar. A bar fills
 * itself when it is enabled, and again by a direct call or by the event UPDATE_MAIN_RES. The event
 * goes from NotifyPlayerResourceChanged through ResourceListener to
 * SyncAllActivePanelResourceBars, so LetResourceBarsFollowThePlayer must have registered the
 * listener before.
 */
#include "game/framework/widgets/resource_bar.h"

#include "engine/base/immortal.h"
#include "engine/object/scene.h"
#include "engine/object/types.h"
#include "game/core/events.h"
#include "game/framework/ui_tools.h"
#include "game/player/player_data_controller.h"

namespace ember {
namespace {

class ResourceBar : public Component {
 public:
  void OnEnabled() override { Fill(); }

  void Fill() const {
    const Rec<PlayerBaseData> player = Player().PlayerBaseData;
    if (!player) return;
    Write("Gold", UIToolsHelper::GetLargeNumberOf(player->money));
    Write("zuanshi", std::to_string(player->crystal));
    Write("skillpoint", std::to_string(player->skillPoint));
  }

 private:
  void Write(std::string_view pillName, const std::string& amount) const {
    // A bar may leave out a pill, but one that is there needs a child "Text" with a label.
    if (const Ref<Object> pill = Owner().Child(pillName)) pill->Child("Text")->Get<Label>()->SetText(amount);
  }
};

const RegisterComponent<ResourceBar> kRegistered("ResourceBar");

struct ResourceListener : EventListener {
  void NotificationHandler(const UINotification&) override { UIToolsHelper::SyncAllActivePanelResourceBars(); }
};

}  // namespace

void LetResourceBarsFollowThePlayer() {
  Service<IUIModuleSystem>().RegisterEvent(UINotifEnum::UPDATE_MAIN_RES, Immortal<ResourceListener>());
}

void UIToolsHelper::NotifyPlayerResourceChanged() { SendEvent(UINotifEnum::UPDATE_MAIN_RES); }

void UIToolsHelper::SyncPlayerResourceBar(Object& screen) {
  // Hidden bars of the screen are filled too.
  for (const Ref<ResourceBar>& bar : screen.GetAllBelow<ResourceBar>(Hidden::Include)) bar->Fill();
}

void UIToolsHelper::SyncAllActivePanelResourceBars() {
  for (const Ref<ResourceBar>& bar : FindComponents<ResourceBar>()) bar->Fill();
}

}  // namespace ember
