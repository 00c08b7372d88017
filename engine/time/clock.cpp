/*
 * Keeps the time for the whole program in one static set of clocks. Advance moves the frame clocks
 * once a frame, by a capped step. The steady clock and the calendar ask the system until
 * DriveByHand switches both to a sum moved by Advance and Skip.
 */
#include "engine/time/clock.h"

#include <algorithm>
#include <ctime>

#include "engine/base/date.h"
#include "engine/object/object.h"

namespace ember {
namespace {

// A stall, or a stay in the background, must not reach the rules.
constexpr float kLongestFrame = 1.f / 3;

struct FrameClock {
  float delta = 0;
  // A double, because a float past 131,072 seconds could only move in steps of 1/64 s.
  double sum = 0;

  void Advance(float seconds) {
    delta = seconds;
    sum += seconds;
  }
};

constinit struct {
  FrameClock game, real;
  float scale = 1;
  int frame = 0;
  bool byHand = false;
  // Grows with every frame even while the system clocks are in use.
  double steadyByHand = 0;
  double calendarAtSteadyZero = 0;
} clocks;

const FrameClock& Of(TimeKind kind) { return kind == TimeKind::Game ? clocks.game : clocks.real; }

double SystemSeconds(clockid_t which) {
  timespec now{};
  clock_gettime(which, &now);
  return static_cast<double>(now.tv_sec) + static_cast<double>(now.tv_nsec) * 1e-9;
}

const double kBootSecondsAtStart = SystemSeconds(CLOCK_BOOTTIME);

}  // namespace

TimeKind TimeKindOf(const Object& object) { return object.IsOnCanvas() ? TimeKind::Real : TimeKind::Game; }

float Clock::Delta(TimeKind kind) { return Of(kind).delta; }
double Clock::Time(TimeKind kind) { return Of(kind).sum; }
int Clock::Frame() { return clocks.frame; }
float Clock::Scale() { return clocks.scale; }
// A negative scale becomes 0, so game time can stop but not run backwards.
void Clock::SetScale(float scale) { clocks.scale = std::max(scale, 0.f); }

double Clock::Steady() {
  return clocks.byHand ? clocks.steadyByHand : SystemSeconds(CLOCK_BOOTTIME) - kBootSecondsAtStart;
}

double Clock::Calendar() {
  return clocks.byHand ? clocks.calendarAtSteadyZero + clocks.steadyByHand : SystemSeconds(CLOCK_REALTIME);
}

int64_t Clock::LocalTicks() {
  constexpr int64_t kSecondsBefore1970 = 62'135'596'800;
  constexpr int64_t kTicksPerSecond = 10'000'000;
  const double now = Calendar();
  const auto whole = static_cast<int64_t>(now);
  // Seconds and fraction are converted apart, as a double cannot hold a tick count of this size
  // exactly. A fraction of 0.25 adds 2,500,000 ticks.
  return (UtcSeconds(LocalDate(whole)) + kSecondsBefore1970) * kTicksPerSecond +
         static_cast<int64_t>((now - static_cast<double>(whole)) * kTicksPerSecond);
}

void Clock::DriveByHand(double calendar) {
  clocks.byHand = true;
  // Subtracts what has already been summed, so the calendar reads the given value now: 1000 with
  // 20 summed stores 980.
  clocks.calendarAtSteadyZero = calendar - clocks.steadyByHand;
}

void Clock::Skip(double seconds) { clocks.steadyByHand += seconds; }

// Real time must move before game time, which uses its delta. A frame of 2 s at scale 0.5 adds 2 s
// to the sum by hand, 1/3 s to real time and 1/6 s to game time.
void Clock::Advance(float realSeconds) {
  ++clocks.frame;
  Skip(realSeconds);
  clocks.real.Advance(std::min(realSeconds, kLongestFrame));
  clocks.game.Advance(clocks.real.delta * clocks.scale);
}

}  // namespace ember
