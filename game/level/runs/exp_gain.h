// What a gain of experience makes of a level.
#pragma once

#include <vector>

#include "engine/base/rec.h"

namespace ember {

struct EXP;

struct ExpGain {
  // `table` has a row for each level from 1. At `cap`, and at the table's end, the experience grows on.
  static ExpGain Of(const std::vector<Rec<EXP>>& table, int level, int experience, int gain, int cap);

  int gain = 0;
  int oldLv = 1, newLv = 1;
  float oldExpFactor = 0, newExpFactor = 0;  // how full the bar is: 0 to 1
  int newExp = 0;
};

// The experience that leaves this level, or the nearest one that the table has.
int ExpOfLevel(const std::vector<Rec<EXP>>& table, int level);

}  // namespace ember
