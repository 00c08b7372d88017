// No button starts a fight: it follows when the hand is small enough. This says, beside the hand, what is still to do.
#pragma once

#include "engine/object/object.h"

namespace ember {

class Label;

class HandHint : public Component {
 public:
  void Step() override;

  EMBER_FIELDS(heroNote, cardsNote, orSell, count)

  Ref<Object> heroNote;   // until the hero stands
  Ref<Object> cardsNote;  // then, while cards must be played
  Ref<Object> orSell;     // a sold card counts too
  Ref<Label> count;
};

}  // namespace ember
