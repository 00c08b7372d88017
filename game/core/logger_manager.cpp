/*
 * Queues the log entries that contain a tag and appends them to a file in batches. LoggerManager
 * brings the settings and hands them to the one LogWriter, which listens to the log from its
 * construction on and writes when enough entries wait, on Init and when the application ends.
 * DebugWrapper puts the calendar time before a text and sends it through the common log, so its
 * messages must contain the tag as well to reach the file.
 */
#include "game/core/logger_manager.h"

#include <cstring>
#include <deque>

#include "engine/app/application.h"
#include "engine/base/date.h"
#include "engine/base/files.h"
#include "engine/base/immortal.h"
#include "engine/base/log.h"
#include "engine/object/scene.h"
#include "engine/object/types.h"
#include "engine/time/clock.h"

namespace ember {
namespace {

const RegisterComponent<LoggerManager> kRegistered("LoggerManager");

// While writing fails the queue would grow without end; beyond this the oldest entries are
// dropped.
constexpr size_t kMostWaiting = 1000;
// Indexed by the number of the LogLevel, so the order must follow that enum.
constexpr const char* kLevelNames[] = {"Log", "Warning", "Error", "Exception"};

std::string EntryText(const LogEntry& entry) {
  std::string stack;
  for (const std::string& line : Split(entry.stack, '\n')) stack += "      " + line + "\n";
  return fmt::format("{} : {}\r\n{}  \n", kLevelNames[static_cast<int>(entry.level)], entry.text, stack);
}

class LogWriter {
 public:
  LogWriter() {
    Application::EndNotice().Add([this] { WriteLocal(); });
  }

  // May run again for another LoggerManager: the new settings replace the old, and entries still
  // waiting go to the new file.
  void Init(const LoggerManager& settings, std::filesystem::path file) {
    tag_ = settings.TAG;
    maxCount_ = settings.maxCount;
    file_ = std::move(file);
    WriteLocal();
  }

 private:
  void HandleLog(const LogEntry& entry) {
    if (!Contains(entry.text, tag_)) return;
    queueLogs.push_back(EntryText(entry));
    if (queueLogs.size() > kMostWaiting) queueLogs.pop_front();
    if (std::ssize(queueLogs) >= maxCount_) WriteLocal();
  }

  void WriteLocal() {
    try {
      if (queueLogs.empty()) AppendToFile(file_, "");
      // An entry leaves the queue only after its append has returned, so one that fails stays at
      // the front and the order is kept.
      for (; !queueLogs.empty(); queueLogs.pop_front()) AppendToFile(file_, queueLogs.front());
    } catch (const Failure&) {
      // A full disk is not the fault of whoever logged: the entries wait for the next write.
    }
  }

  std::string tag_;
  int maxCount_ = 1;
  std::filesystem::path file_;
  std::deque<std::string> queueLogs;
  // Declared last, so that the queue and the settings exist before the first entry can arrive.
  LogSubscription subscription_{[this](const LogEntry& entry) { HandleLog(entry); }};
};

std::filesystem::path FileOf(const LoggerManager& log) {
  return log.saveLogPath.empty() ? DataFolder() / "LogSaveFiles/_Log.txt" : std::filesystem::path(log.saveLogPath);
}

void LogWithTime(LogLevel level, std::string_view info) {
  Log({level, fmt::format("{}  : {}", DebugWrapper::TimeFormat(Clock::Calendar()), info)});
}

}  // namespace

void LoggerManager::OnCreated() {
  KeepAcrossScenes(Owner());
  const std::filesystem::path file = FileOf(*this);
  // Comes before the message below, so that the writer already has its tag and file when that is
  // logged.
  Immortal<LogWriter>().Init(*this, file);
  if (isDebug) DebugWrapper::Log("初始化日志文件成功，日志保存路径为 : " + std::filesystem::absolute(file).string());
}

// Gives what has been written so far, without the entries still in the queue. A failed read
// returns an error text instead of throwing.
std::string LoggerManager::ReadLogFile() const {
  const std::optional<std::string> text = ReadFile(FileOf(*this));
  return text ? *text : std::string("日志文件读取错误:") + std::strerror(errno);
}

void DebugWrapper::Log(std::string_view info) { LogWithTime(LogLevel::Message, info); }
void DebugWrapper::LogWarning(std::string_view info) { LogWithTime(LogLevel::Warning, info); }
void DebugWrapper::LogError(std::string_view info) { LogWithTime(LogLevel::Error, info); }

std::string DebugWrapper::TimeFormat(double time) {
  const int64_t seconds = TruncateToLong(time);
  // The fraction is cut to four digits and not rounded: 0.25 gives 2500, and 0.99999 gives 9999
  // and never a fifth digit.
  return fmt::format("{} {}:{:04}", TimeDay(time), LongTimeText(LocalDate(seconds)),
                     Truncate((time - static_cast<double>(seconds)) * 10'000));
}

std::string DebugWrapper::TimeDay(double time) {
  const Date date = LocalDate(TruncateToLong(time));
  return fmt::format("{:04}-{:02}-{:02}", date.year, date.month, date.day);
}

}  // namespace ember
