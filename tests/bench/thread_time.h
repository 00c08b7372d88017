#pragma once

#include <ctime>

namespace ember {

// The thread's own time, which other programs on the machine hardly change.
double MillisecondsOf(const auto& work) {
  const auto now = [] {
    timespec time;
    clock_gettime(CLOCK_THREAD_CPUTIME_ID, &time);
    return time.tv_sec * 1e3 + time.tv_nsec / 1e6;
  };
  const double start = now();
  work();
  return now() - start;
}

}  // namespace ember
