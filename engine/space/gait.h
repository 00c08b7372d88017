#pragma once

#include <array>

#include "engine/base/fields.h"
#include "engine/space/walk_mesh.h"

namespace ember {

// Whether an agent steers round others. It is kept from overlapping them either way.
enum class Avoidance { Off, Medium };
constexpr auto EnumNames(Avoidance) { return std::array{"off", "medium"}; }

// How an agent moves. Every value may be changed at any time.
struct Gait {
  float speed = 3.5f;
  float acceleration = 40;
  float radius = 0.25f;
  float stoppingDistance = 0;
  AreaMask areas = kWalkingArea;  // agents of different masks pass through each other
  Avoidance avoidance = Avoidance::Medium;
  int priority = 50;    // it gives way to lower numbers; equals push each other
  bool replans = true;  // when the mesh changes; else a path over changed ground is dropped
  int party = 0;
  bool leads = false;           // its party lets it through wherever they stand or are held up
  bool keepsToTheRear = false;  // it steps aside for its party; while it walks, only for those who do not

  EMBER_FIELDS(speed, acceleration, radius, stoppingDistance, areas, avoidance, priority, replans, party, leads,
               keepsToTheRear)
};

}  // namespace ember
