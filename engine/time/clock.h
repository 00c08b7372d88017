// The four clocks: game time, real frame time, a steady clock and the calendar.
#pragma once

#include <cstdint>

namespace ember {

class Object;

enum class TimeKind { Game, Real };

// Real frame time on a canvas, game time in the world.
TimeKind TimeKindOf(const Object& object);

class Clock {
 public:
  // Seconds of this frame, and their sum since the start. Game time is real frame time times the scale.
  static float Delta(TimeKind kind = TimeKind::Game);
  static double Time(TimeKind kind = TimeKind::Game);
  static float RealDelta() { return Delta(TimeKind::Real); }
  static double RealTime() { return Time(TimeKind::Real); }
  // Whether the clock has come to this moment; sums of frames may miss it by a rounding error.
  static bool HasReached(double moment, TimeKind kind) { return Time(kind) >= moment - 1e-6; }
  static int Frame();

  static float Scale();
  // Counts from the next frame on.
  static void SetScale(float scale);

  // Seconds since the start. It counts suspended time too, and never jumps.
  static double Steady();
  // The calendar: seconds since 1970 (UTC), with their fraction or whole.
  static double Calendar();
  static int64_t CalendarSeconds() { return static_cast<int64_t>(Calendar()); }
  // The local date and time, in steps of 100 ns since the year 1.
  static int64_t LocalTicks();

  // From here on the steady clock and the calendar move only with the frames and with Skip. Sets the calendar.
  static void DriveByHand(double calendar);
  // Time that passes without frames, as while the device sleeps. Only for a clock that is driven by hand.
  static void Skip(double seconds);

 private:
  friend void RunFrame(float realSeconds);
  static void Advance(float realSeconds);
};

}  // namespace ember
