/*
 * Swaps the objects of one scene for those of another, built from a template. LoadScene only
 * leaves a request, which the hook of the scene-change phase carries out in two passes, one to
 * read the template and one to replace the objects; OpenScene replaces them at once. Scenes beside
 * the open one are kept as lists of their top objects, so each can be destroyed alone, until a
 * replacement forgets them all.
 */
#include "engine/store/scenes.h"

#include <algorithm>
#include <map>
#include <utility>

#include "engine/base/immortal.h"
#include "engine/base/log.h"
#include "engine/object/scene.h"
#include "engine/store/template_source.h"
#include "engine/time/clock.h"
#include "engine/time/frame.h"

namespace ember {
namespace {

// What a load shows between reading its template and replacing the objects.
constexpr float kProgressWhenRead = 0.5f;

struct Scenes {
  std::string open;
  Rec<SceneLoad> load;
  std::map<std::string, std::vector<Ref<Object>>> beside;
};

Template FindScene(const std::string& name) {
  const Template source = FindTemplate(name);
  if (source && KindOf(source) == TemplateKind::Scene) return source;
  LogError("there is no scene \"{}\"", name);
  return nullptr;
}

void ReplaceScene(const std::string& name, Template source) {
  DestroySceneObjects();
  Immortal<Scenes>().beside.clear();
  Immortal<Scenes>().open = name;
  BringToLife(BuildObjects(source));
}

// Callbacks of the old and the new scene may ask for another load, which then follows this one.
void AdvanceLoad() {
  const Rec<SceneLoad> load = Immortal<Scenes>().load;
  if (!load) return;
  const Template source = FindScene(load->name);
  // First pass: 0 becomes 0.5 and stays visible until the next pass, which ends at 1. A missing
  // scene skips this and fails at once.
  if (source && load->progress == 0) {
    TreeOf(source);
    load->progress = kProgressWhenRead;
    return;
  }
  // Cleared before the change: with the slot still full, a callback asking for the same name would
  // join this load, and no new one would follow.
  Immortal<Scenes>().load = nullptr;
  if (!source || !Guarded(load->name, [&] { ReplaceScene(load->name, source); })) {
    load->state = SceneLoad::State::Failed;
    return;
  }
  load->progress = 1;
  load->state = SceneLoad::State::Done;
}

const FrameWork kSceneChange(Phase::SceneChange, &AdvanceLoad);

Task<> LaterFrame() {
  const auto source = std::make_shared<TaskSource<>>();
  Post([source] { source->SetResult(); });
  return source->GetTask();
}

}  // namespace

Rec<const SceneLoad> LoadScene(std::string name) {
  Clock::SetScale(1);
  Rec<SceneLoad>& load = Immortal<Scenes>().load;
  if (load && load->name == name) return load;
  if (load) load->state = SceneLoad::State::Failed;
  return load = New(SceneLoad{std::move(name)});
}

bool OpenScene(const std::string& name) {
  const Template source = FindScene(name);
  if (source) ReplaceScene(name, source);
  return source;
}

const std::string& OpenSceneName() { return Immortal<Scenes>().open; }

Task<bool> LoadSceneBeside(std::string name) {
  co_await LaterFrame();
  // Asked only after the wait: of two calls for one name in the same frame, the second then finds
  // the first one's scene instead of building it twice.
  if (HasSceneBeside(name)) co_return true;
  const Template source = FindScene(name);
  if (!source) co_return false;
  const std::vector<Ref<Object>> roots = BuildObjects(source);
  Immortal<Scenes>().beside[name] = roots;
  BringToLife(roots);
  co_return true;
}

Task<bool> UnloadSceneBeside(std::string name) {
  co_await LaterFrame();
  // Taken out before anything is destroyed, so HasSceneBeside already answers false while the
  // objects go.
  const auto scene = Immortal<Scenes>().beside.extract(name);
  if (!scene) co_return false;
  // What has since been marked to stay, or was put into another tree, is no longer this scene's.
  for (const Ref<Object>& root : SceneRootObjects()) {
    if (std::ranges::count(scene.mapped(), root) > 0) Destroy(root);
  }
  co_return true;
}

bool HasSceneBeside(const std::string& name) { return Immortal<Scenes>().beside.contains(name); }

std::vector<Ref<Object>> RootsOfSceneBeside(const std::string& name) {
  if (!HasSceneBeside(name)) return {};
  std::vector<Ref<Object>> roots = Immortal<Scenes>().beside.at(name);
  std::erase_if(roots, [](const Ref<Object>& root) { return !root; });
  return roots;
}

}  // namespace ember
