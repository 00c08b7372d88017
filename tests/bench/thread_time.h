#pragma once

#include <algorithm>
#include <ctime>
#include <numeric>
#include <span>
#include <vector>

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

// Of something that goes the same way in every run: each step counts with the least of its times.
class StepTimes {
 public:
  void Note(size_t step, double time) {
    if (step == times_.size()) times_.push_back(time);
    times_[step] = std::min(times_[step], time);
  }
  size_t Count() const { return times_.size(); }
  double Sum(size_t first, size_t count) const {
    const auto some = std::span(times_).subspan(first, count);
    return std::accumulate(some.begin(), some.end(), 0.0);
  }
  double Mean() const { return Sum(0, Count()) / Count(); }
  double Worst() const { return std::ranges::max(times_); }

 private:
  std::vector<double> times_;
};

}  // namespace ember
