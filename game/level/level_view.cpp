#include "game/level/level_view.h"

#include "engine/base/immortal.h"

namespace ember {
namespace {

Ref<LevelView> current;

}  // namespace

void LevelView::OnCreated() { current = this; }

LevelView& View() { return current ? *current : Immortal<LevelView>(); }

}  // namespace ember
