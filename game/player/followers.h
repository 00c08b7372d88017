// The followers who have joined the player are the text of one record, each with his points of intimacy: "1+70|2+0".
// The points climb through stages, and the stage is the level of the follower's skill.
#pragma once

#include <optional>
#include <string>

#include "engine/base/rec.h"
#include "game/data/tables/unit_rows.h"

namespace ember {

struct Intimacy {
  int stage = 0, stages = 0;
  std::string stageName;
  int points = 0;             // beyond its stage
  std::optional<int> needed;  // for the next; none at the last

  float Share() const { return needed ? static_cast<float>(points) / static_cast<float>(*needed) : 1; }
};

// None also for one whom the tables lack.
Rec<Entourage> FollowerInUse();
bool OwnsFollower(int id);
// One who has not joined has no points.
Intimacy IntimacyOf(int id);
// These two send the record.
void GrantFollower(int id);
void AddIntimacy(int id, int points);

}  // namespace ember
