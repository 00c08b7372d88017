// No button starts a fight: it follows when the hand is small enough. This says, beside the hand, what is still to do.
#pragma once

#include "engine/object/object.h"

namespace ember {

class Label;

class HandHint : public Component {
 public:
  void Step() override;

  EMBER_FIELDS(heroNote, cardsNote, count)

  Ref<Object> heroNote;   // until the hero stands
  Ref<Object> cardsNote;  // then, while cards must be played
  Ref<Label> count;
};

}  // namespace ember
