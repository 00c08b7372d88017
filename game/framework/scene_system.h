// The name of the scene that the loading screen opens next, and scenes beside the open one.
#pragma once

#include <functional>
#include <string>
#include <vector>

#include "engine/object/object.h"
#include "game/core/locator.h"

namespace ember {

class SceneSystem : public IFSystem {
 public:
  bool ContainScene(const std::string& name) const;
  // Its top objects; none when it is not loaded.
  std::vector<Ref<Object>> GetScene(const std::string& name) const;
  // Beside the open scene. The callback, if there is one, runs when the scene has come or gone, or cannot.
  void LoadScene(const std::string& name, std::function<void()> callback) const;
  void UnLoadScene(const std::string& name, std::function<void()> callback) const;

  std::string CurrentSceneName;
};
using ISceneSystem = SceneSystem;

inline ISceneSystem& Scenes() { return Service<ISceneSystem>(); }

// Every change of scene goes through the loading screen.
void ChangeScene(std::string name);
// Whether that screen is shown.
bool IsChangingScene();

}  // namespace ember
