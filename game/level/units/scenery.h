// Components for the things of a land: the points at which obstacles stand, and two more ways to a drawing order
// besides `RendenrSort`.
#pragma once

#include <vector>

#include "engine/object/object.h"

namespace ember {

class ObsThing : public Component {
 public:
  void OnCreated() override;

  std::vector<Ref<Object>> obsTrans;  // every active object below it
};

// Numbers the figures, towers and sprites below it from the farthest to the nearest, every frame.
class UnitsSortC : public Component {
 public:
  void Step() override;
};

// Gives what its object draws a fixed order.
class MeshChangeSort : public Component {
 public:
  void OnCreated() override;

  EMBER_FIELDS(SortingOrder)

  int SortingOrder = 2;
};

}  // namespace ember
