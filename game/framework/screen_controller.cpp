#include "game/framework/screen_controller.h"

#include "engine/base/immortal.h"
#include "engine/object/scene.h"
#include "engine/object/types.h"
#include "game/framework/widgets/resource_bar.h"

namespace ember {
namespace {

const RegisterComponent<UIRoot> kRegistered("UIRoot");

struct ModuleMakers : std::map<std::string_view, std::unique_ptr<IUIModule> (*)()> {};

class Placeholder : public EventListener {
 public:
  explicit Placeholder(const ScreenInfo& screen) : screen_(screen) {}
  void NotificationHandler(const UINotification& event) override {
    if (event.Name == screen_.events.front() && screen_.whenMissing == WhenMissing::SayNotOpenYet)
      ShowTips(kNotOpenYet);
  }

 private:
  const ScreenInfo& screen_;
};

}  // namespace

void RegisterModule(std::string_view prefabName, std::unique_ptr<IUIModule> (*make)()) {
  Immortal<ModuleMakers>()[prefabName] = make;
}

void UIRoot::OnCreated() { KeepAcrossScenes(Owner()); }

Ref<Object> UIRoot::GetPanelRoot(UICanvasType canvasType) const {
  return std::array{BgPanel, UIPanel, TopPanel, NoticeCanvas}.at(static_cast<size_t>(canvasType));
}

void UIModuleController::Init() {
  const auto listenerFor = [&](const ScreenInfo& screen) -> EventListener& {
    const auto& makers = Immortal<ModuleMakers>();
    const auto maker = makers.find(screen.prefabName);
    if (maker == makers.end()) return *placeholders_.emplace_back(std::make_unique<Placeholder>(screen));
    modules.push_back(maker->second());
    modules.back()->TakeRow(screen);
    return *modules.back();
  };
  LetResourceBarsFollowThePlayer();
  for (const ScreenInfo& screen : AllScreens()) {
    EventListener& listener = listenerFor(screen);
    for (const std::string_view name : screen.events) Service<IUIModuleSystem>().RegisterEvent(name, listener);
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
  if (root_) return root_;
  if (const Ref<Object> object = FindObject("UIRoot")) root_ = object->Get<UIRoot>();
  return root_;
}

}  // namespace ember
