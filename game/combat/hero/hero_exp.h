// The hero's level within a run.
#pragma once

#include "engine/object/object.h"

namespace ember {

class HeroExp : public Component {
 public:
  // One gain may bring several levels. What goes beyond the player's level cap is dropped.
  void gainEXP(int gain);

  int level = 1;
  int exp = 0;
  int maxExp = 100;
  int zongExp = 0;  // all that was gained
};

}  // namespace ember
