/*
 * Hands scene queries and loads beside the open scene on to the engine's scene store. A change of
 * the open scene loads nothing here: ChangeScene leaves the name in CurrentSceneName and then
 * sends the event, so that a listener already finds the new name.
 */
#include "game/framework/scene_system.h"

#include "engine/store/scenes.h"
#include "game/core/events.h"
#include "game/framework/screen_controller.h"

namespace ember {
namespace {

Task<> CallWhenEnded(Task<bool> change, std::function<void()> callback) {
  co_await change;
  if (callback) callback();
}

}  // namespace

bool SceneSystem::ContainScene(const std::string& name) const { return HasSceneBeside(name); }
std::vector<Ref<Object>> SceneSystem::GetScene(const std::string& name) const { return RootsOfSceneBeside(name); }

void SceneSystem::LoadScene(const std::string& name, std::function<void()> callback) const {
  CallWhenEnded(LoadSceneBeside(name), std::move(callback));
}

void SceneSystem::UnLoadScene(const std::string& name, std::function<void()> callback) const {
  if (HasSceneBeside(name)) CallWhenEnded(UnloadSceneBeside(name), std::move(callback));
}

void ChangeScene(std::string name) {
  Scenes().CurrentSceneName = std::move(name);
  SendEvent(UINotifEnum::OPEN_LOADING_PANEL);
}

bool IsChangingScene() {
  // Null before the loading panel's first open, which counts as no change under way.
  const Ref<Object> screen = Screens().RootOf("LoadingPanel");
  return screen && screen->IsActive();
}

}  // namespace ember
