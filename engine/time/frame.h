// One frame is a fixed row of phases. Each folder puts its own work into its phase, so nobody edits the loop:
//
//   const FrameWork kAgents(Phase::Agents, &MoveAgents);
#pragma once

#include <functional>

namespace ember {

enum class Phase {
  Input,
  PostedCalls,
  Starts,
  Steps,
  DelayedCalls,
  Routines,
  Tweens,
  Agents,
  Figures,
  Contacts,
  LateSteps,
  Layout,
  EndOfFrameRoutines,
  SecondLayout,
  Freeing,
  Preferences,
  Sound,
  Drawing,
  SceneChange,
  Count
};

// Work of one phase runs in no fixed order, so two pieces must not depend on each other.
struct FrameWork {
  FrameWork(Phase phase, void (*work)());
};

// Moves the clocks, then runs every phase.
void RunFrame(float realSeconds);
// One phase out of turn, as when the program ends.
void RunPhase(Phase phase);

// Calls it in a later frame, in the order of posting.
void Post(std::function<void()> call);

}  // namespace ember
