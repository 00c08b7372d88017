// The log hands each entry to its subscribers, always on the main thread, and prints warnings and worse.
#pragma once

#include <fmt/core.h>

#include <functional>
#include <string>

namespace ember {

enum class LogLevel { Message, Warning, Error, Exception };

struct LogEntry {
  LogLevel level;
  std::string text;
  std::string stack;
};

// May be called from any thread: entries of other threads wait for DeliverQueuedLog.
void Log(LogEntry entry);
void DeliverQueuedLog();
// A warning that is written the first time only, for what is asked for again and again and stays missing.
void LogOnce(const std::string& text);

template <class... Args>
void LogMessage(fmt::format_string<Args...> text, Args&&... args) {
  Log({LogLevel::Message, fmt::format(text, std::forward<Args>(args)...)});
}
template <class... Args>
void LogWarning(fmt::format_string<Args...> text, Args&&... args) {
  Log({LogLevel::Warning, fmt::format(text, std::forward<Args>(args)...)});
}
template <class... Args>
void LogError(fmt::format_string<Args...> text, Args&&... args) {
  Log({LogLevel::Error, fmt::format(text, std::forward<Args>(args)...)});
}

// Hears the log for as long as it lives. It never hears what is logged while it is being told, its own failure too.
class LogSubscription {
 public:
  explicit LogSubscription(std::function<void(const LogEntry&)> hear);
  LogSubscription(const LogSubscription&) = delete;
  LogSubscription& operator=(const LogSubscription&) = delete;
  ~LogSubscription();

 private:
  friend void Log(LogEntry entry);
  std::function<void(const LogEntry&)> hear_;
  bool hearing_ = false;
};

}  // namespace ember
