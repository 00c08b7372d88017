// What the traveller has. He notes it whenever all of it is on disk, and the next login must bring it back.
#pragma once

#include <string>
#include <vector>

#include "engine/base/fields.h"
#include "game/data/model_records.h"

namespace ember::traveller {

struct Belongings {
  int day = 0;  // on which they were noted; 0 before he has a role
  PlayerBaseData base;
  std::vector<std::string> records;  // a text for each hero, troop and piece in the bag

  EMBER_FIELDS(day, base, records)
};

// True at the end of a frame that leaves nothing to be written.
bool AreBelongingsStored();
Belongings NoteBelongings(int day);
// Throws for whatever else than a new day's gifts has changed since.
void CheckBelongings(Belongings noted, int day);

}  // namespace ember::traveller
