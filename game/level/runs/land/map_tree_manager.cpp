/*
 * Dresses a land: it switches between two grounds, plants trees picked from the template list and
 * gives the haze for a distance. PlantTree takes a tree's colour from the land's light and its
 * sorting from the anchor's depth. The tree then stands until the message "Fall" starts a routine
 * that flattens its picture and switches it off.
 */
#include "game/level/runs/land/map_tree_manager.h"

#include "engine/base/random.h"
#include "engine/draw/world_sprite.h"
#include "engine/object/types.h"
#include "engine/store/preferences.h"
#include "engine/time/clock.h"
#include "engine/time/routine.h"
#include "game/combat/look/depth_sorter.h"
#include "game/core/preference_keys.h"
#include "game/level/cards/draws.h"

namespace ember {
namespace {

const RegisterComponent<MapTreeManager> kLand("MapTreeManager");
const RegisterComponent<StandingTree> kTree("StandingTree");
const RegisterComponent<WorldTint> kTint("WorldTint");

constexpr float kSmallestTree = 1.5f, kLargestTree = 1.7f;
constexpr float kFallSeconds = 0.4f;

Routine SinkDown(Ref<Object> tree) {
  // After 0.1 seconds the height is 0.3 / 0.4 = 0.75. The loop ends before a height of 0 is set,
  // so the last sliver has to be hidden below.
  for (float left = kFallSeconds; left > 0; left -= Clock::Delta()) {
    tree->SetLocalScale({1, left / kFallSeconds, 1});
    co_await NextFrame();
  }
  tree->SetActive(false);
}

}  // namespace

void MapTreeManager::ShowGround(bool isRealTime) {
  cardGround->SetActive(!isRealTime);
  fieldGround->SetActive(isRealTime);
}

void MapTreeManager::PlantTree(Object& anchor) const {
  const Ref<Object> object = Instantiate(AnyOf(treePrefabList), {anchor});
  const bool isMirrored = canReverse && RandomFloat(0, 1) < 0.5f;
  const float size = RandomFloat(kSmallestTree, kLargestTree);
  object->SetLocalScale({isMirrored ? -size : size, size, size});

  const StandingTree& tree = *object->Get<StandingTree>();
  tree.picture->color = ambientLight;
  tree.picture->order = DepthOrder(anchor.Position().z, RendenrType::Building);
  tree.shade->SetActive(ShowsShadows());
  // A second -1 on x cancels the root's.
  if (isMirrored) tree.shade->SetLocalScale({-1, 1, 1});  // the sun stays where it is
}

float MapTreeManager::HazeAt(float distance) const {
  // With 14 and 80 there is no haze up to 14, half of the alpha at 47 and the full alpha from 80
  // on.
  return fogColor.a * glm::smoothstep(fogStartDis, fogEndDIs, distance);
}

bool MapTreeManager::ShowsShadows() { return Preferences::GetInt(PreferenceKey::kShadows, 1) == 1; }

bool StandingTree::OnMessage(std::string_view name) {
  if (name != "Fall") return false;
  shade->SetActive(false);
  StartRoutine(SinkDown(picture->Owner()));
  return true;
}

void WorldTint::Draw(Paint& paint, const Plane&, float) const { paint.AddArea({}, {Vec2(0), CanvasSize()}, color); }

}  // namespace ember
