/*
 * Computes a drawing order from depth and type, and writes it to the drawable whenever that is set
 * or an update is asked for.
 */
#include "game/combat/look/depth_sorter.h"

#include "engine/draw/drawable.h"
#include "engine/object/types.h"

namespace ember {
namespace {

const RegisterComponent<RendenrSort> kRegistered("RendenrSort");

}  // namespace

int DepthOrder(float depth, RendenrType type) {
  static constexpr std::array kAddedFor = {6, 3, 4, 2, 1};
  // Hundredths of depth count in tens, which leaves the last digits to the type: at depth 1.5 a
  // boss gets -1500 + 1000 + 4 = -496, a hero -498.
  return Round(-100 * depth) * 10 + 1000 + kAddedFor.at(static_cast<size_t>(type));
}

void RendenrSort::SetSkeleton(Ref<Drawable> drawable, RendenrType type) {
  meshRenderer = drawable;
  rendenrType = type;
  UpdateOrder();
}

void RendenrSort::OnStart() { SetSkeleton(meshRenderer ? meshRenderer : Owner().GetBelow<Drawable>(), rendenrType); }

void RendenrSort::UpdateOrder() {
  if (!meshRenderer) return;
  meshRenderer->order = DepthOrder(Owner().Position()[static_cast<int>(sortAxis)], rendenrType) + AddOrder;
}

}  // namespace ember
