// Changing the scene. A change happens between two frames: all objects that are not marked to stay are destroyed, then
// those of the new scene are made. Objects of a scene have the names of their template, without "(Clone)".
#pragma once

#include <string>
#include <vector>

#include "engine/base/rec.h"
#include "engine/object/object.h"
#include "engine/time/task.h"

namespace ember {

struct SceneLoad {
  enum class State { Running, Done, Failed };

  std::string name;
  State state = State::Running;
  float progress = 0;  // 1 when the new scene stands

  bool HasEnded() const { return state != State::Running; }
};

// Sets the time scale to 1, and lets at least one whole frame pass. When there is no such scene the load is logged and
// fails, and the open scene stands. A load of the same name that is running is joined; one of another name fails.
Rec<const SceneLoad> LoadScene(std::string name);
// At once, for the first scene and for tests; never from inside a frame. Answers whether there is such a scene.
bool OpenScene(const std::string& name);
// Already the new name while that scene's objects are created. Empty before the first.
const std::string& OpenSceneName();

// Scenes beside the open one come and go in a later frame, and all go with the next scene change. Both answer false
// when there is no such scene. Loading one that stands already changes nothing.
Task<bool> LoadSceneBeside(std::string name);
Task<bool> UnloadSceneBeside(std::string name);
bool HasSceneBeside(const std::string& name);
// Those of its top objects that still live.
std::vector<Ref<Object>> RootsOfSceneBeside(const std::string& name);

}  // namespace ember
