// Shows on the HUD what the rules of a level tell, and hands their questions to its panels.
#include "engine/object/types.h"
#include "game/level/level_view.h"

namespace ember {
namespace {

class HudView : public LevelView {
 public:
  // The cards.

  // The armies.

  // The run.
};

const RegisterComponent<HudView> kRegistered("HudView");

}  // namespace
}  // namespace ember
