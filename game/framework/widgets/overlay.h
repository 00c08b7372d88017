// The part Overlay: a window on a shade, stored hidden. Code only shows it; its close button and a press on the shade
// hide it again.
#pragma once

#include <vector>

#include "engine/ui/button.h"

namespace ember {

class Overlay : public Component {
 public:
  // When the player has closed it.
  Handlers<> closed;

  void OnCreated() override;

  EMBER_FIELDS(closers)

  std::vector<Ref<Button>> closers;
};

}  // namespace ember
