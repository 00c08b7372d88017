// What every test may use. Each test runs in a process of its own, with an empty data folder, a fixed seed and a
// clock that moves only with the frames.
#pragma once

#include <filesystem>
#include <functional>
#include <string>
#include <string_view>
#include <vector>

#include "engine/base/log.h"

namespace ember {

inline constexpr float kFrameSeconds = 1.f / 60;
// 2026-01-05 09:00 at UTC+8, a Monday: the calendar with which a test begins.
inline constexpr double kTestCalendar = 1'767'574'800;

void RunFrames(int count = 1);
// Real frame time.
void RunSeconds(float seconds);
// Answers whether the condition came to hold within that time.
bool RunUntil(const std::function<bool()>& condition, float mostSeconds = 10);

// The folder tests/data/.
std::filesystem::path TestData();
// A new empty folder, which the caller removes.
std::filesystem::path MakeScratchFolder();
// `./check --long`: what has a short form runs whole.
bool IsLongRun();

// Runs it in a copy of this process, as one life of the program: only what it writes to disk stays. Answers whether
// it ended well, with no failed expectation.
bool RunInOwnProcess(const std::function<void()>& life);

// Collects the log while it lives.
class LogCatcher {
 public:
  // Warnings and worse.
  const std::vector<std::string>& Problems() const { return problems_; }
  // Of any level.
  bool Has(std::string_view part) const;

 private:
  std::vector<std::string> all_;
  std::vector<std::string> problems_;
  LogSubscription subscription_{[this](const LogEntry& entry) {
    all_.push_back(entry.text);
    if (entry.level != LogLevel::Message) problems_.push_back(entry.text);
  }};
};

}  // namespace ember
