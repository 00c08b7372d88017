// What the rules of a level tell its player, and ask him. Each operation does nothing, or gives a neutral answer, until
// a HUD overrides it: so a level plays the same when nobody looks.
#pragma once

#include "engine/object/object.h"

namespace ember {

class LevelView : public Component {
 public:
  void OnCreated() override;

  // The cards (level/cards/).

  // The armies (level/units/).

  // The run (level/runs/).
};

// That of the open level. Where there is none a neutral one answers.
LevelView& View();

}  // namespace ember
