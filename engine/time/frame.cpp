/*
 * Runs a frame as a fixed row of phases, after moving the clock so that all of them see the same
 * time. Static FrameWork objects enter functions into a phase, and Post queues a call for a later
 * frame.
 */
#include "engine/time/frame.h"

#include <array>
#include <deque>
#include <vector>

#include "engine/base/failure.h"
#include "engine/base/immortal.h"
#include "engine/base/log.h"
#include "engine/time/clock.h"

namespace ember {
namespace {

struct PostedCall {
  int frame;
  std::function<void()> call;
};

struct Schedule {
  std::array<std::vector<void (*)()>, static_cast<size_t>(Phase::Count)> work;
  std::deque<PostedCall> posted;
};

void RunPostedCalls() {
  DeliverQueuedLog();
  auto& posted = Immortal<Schedule>().posted;
  // Only calls from earlier frames run, so one that posts itself again cannot keep the loop going.
  // Frame numbers rise along the queue, so checking the front is enough.
  while (!posted.empty() && posted.front().frame < Clock::Frame()) {
    const auto call = std::move(posted.front().call);
    posted.pop_front();
    Guarded("posted call", call);
  }
}

const FrameWork kPostedCalls(Phase::PostedCalls, &RunPostedCalls);

}  // namespace

FrameWork::FrameWork(Phase phase, void (*work)()) {
  // Within a phase, work runs in the order it was entered, which between static objects of
  // different files is not fixed.
  Immortal<Schedule>().work[static_cast<size_t>(phase)].push_back(work);
}

void RunPhase(Phase phase) {
  for (const auto work : Immortal<Schedule>().work[static_cast<size_t>(phase)]) Guarded("frame", work);
}

void RunFrame(float realSeconds) {
  Clock::Advance(realSeconds);
  for (int phase = 0; phase < static_cast<int>(Phase::Count); ++phase) RunPhase(static_cast<Phase>(phase));
}

void Post(std::function<void()> call) { Immortal<Schedule>().posted.push_back({Clock::Frame(), std::move(call)}); }

}  // namespace ember
