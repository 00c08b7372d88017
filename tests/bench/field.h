// Two armies march at each other through a wood, strike on the events of their clips with shots that hit by contact,
// and die. It is a whole fight in the engine's terms alone: what it costs is what the engine costs, and its checksum
// shows that every build computes the same.
#pragma once

#include <cstdint>
#include <vector>

#include "engine/base/hash.h"
#include "engine/object/object.h"

namespace ember {

class Agent;
class FieldSoldier;

class Field {
 public:
  Field(int figures, uint64_t seed);
  Field(const Field&) = delete;
  Field& operator=(const Field&) = delete;
  ~Field();

  // One frame of 1/60 s.
  void Step();
  // Somebody has been hit.
  bool IsJoined() const;
  bool HasQuarterFallen() const;
  // Of every place and all hit points, once a second.
  uint64_t Checksum() const { return checksum_; }
  // Always in the same order; those of the dead are disabled.
  std::vector<Ref<Agent>> Agents() const;

 private:
  void PlantTrees();
  void Muster(int side, int count);

  Ref<Object> root_;
  std::vector<Ref<FieldSoldier>> soldiers_;
  int frames_ = 0;
  uint64_t checksum_ = Hash("");
};

}  // namespace ember
