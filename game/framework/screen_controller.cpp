/*
 * Makes the screen modules from the table and finds canvases and screen roots. Makers gather by
 * template name as RegisterScreen objects are constructed, and Init must run after that, since it
 * looks up a maker for each row.
 */
#include "game/framework/screen_controller.h"

#include "engine/base/immortal.h"
#include "engine/object/scene.h"
#include "engine/object/types.h"
#include "game/framework/widgets/resource_bar.h"

namespace ember {
namespace {

const RegisterComponent<UIRoot> kRegistered("UIRoot");

struct ModuleMakers : std::map<std::string_view, std::unique_ptr<IUIModule> (*)()> {};

}  // namespace

void RegisterModule(std::string_view prefabName, std::unique_ptr<IUIModule> (*make)()) {
  Immortal<ModuleMakers>()[prefabName] = make;
}

void UIRoot::OnCreated() { KeepAcrossScenes(Owner()); }

Ref<Object> UIRoot::GetPanelRoot(UICanvasType canvasType) const {
  // The list must keep the order of UICanvasType: BG is 0 and gives BgPanel, Notice is 3 and gives
  // NoticeCanvas.
  return std::array{BgPanel, UIPanel, TopPanel, NoticeCanvas}.at(static_cast<size_t>(canvasType));
}

void UIModuleController::Init() {
  LetResourceBarsFollowThePlayer();
  for (const ScreenInfo& screen : AllScreens()) {
    IUIModule& module = *modules.emplace_back(Immortal<ModuleMakers>().at(screen.prefabName)());
    // Before the subscription, because NotificationHandler reads the row.
    module.TakeRow(screen);
    for (const std::string_view name : screen.events) Service<IUIModuleSystem>().RegisterEvent(name, module);
  }
}

Ref<Object> UIModuleController::RootOf(std::string_view prefabName) const {
  for (const auto& module : modules) {
    const Ref<UIView> root = module->View().SelfUIView;
    if (root && module->Info().prefabName == prefabName) return root->Owner();
  }
  return nullptr;
}

Ref<UIRoot> UIModuleController::Root() {
  // A miss is not remembered, so the next call searches again.
  if (root_) return root_;
  if (const Ref<Object> object = FindObject("UIRoot")) root_ = object->Get<UIRoot>();
  return root_;
}

}  // namespace ember
