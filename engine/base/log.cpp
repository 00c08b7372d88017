/*
 * Passes log entries to the living subscriptions. What another thread logs is queued under the
 * mutex until DeliverQueuedLog, called on the main thread, sends it through Log again. The list of
 * subscribers has no lock, so subscriptions must begin and end on the main thread.
 */
#include "engine/base/log.h"

#include <unistd.h>

#include <algorithm>
#include <cstdio>
#include <mutex>
#include <set>
#include <utility>
#include <vector>

#include "engine/base/failure.h"
#include "engine/base/immortal.h"

namespace ember {
namespace {

struct LogState {
  std::vector<LogSubscription*> subscribers;
  std::mutex mutex;  // guards the two below
  std::vector<LogEntry> queued;
  std::set<std::string> saidOnce;
};

// On Linux the first thread's number equals that of the process.
bool OnMainThread() { return gettid() == getpid(); }

}  // namespace

void Log(LogEntry entry) {
  auto& state = Immortal<LogState>();
  if (!OnMainThread()) {
    const std::lock_guard lock(state.mutex);
    state.queued.push_back(std::move(entry));
    return;
  }
  if (entry.level != LogLevel::Message) std::fprintf(stderr, "%s\n%s", entry.text.c_str(), entry.stack.c_str());
  // Walks a copy, since a subscriber may begin or end subscriptions while it hears. A pointer is
  // followed only while it is still in the real list.
  for (LogSubscription* subscriber : std::vector(state.subscribers)) {
    const auto subscribed = [&] { return std::ranges::count(state.subscribers, subscriber) > 0; };
    if (!subscribed() || std::exchange(subscriber->hearing_, true)) continue;
    Guarded("log subscriber", [&] { subscriber->hear_(entry); });
    if (subscribed()) subscriber->hearing_ = false;
  }
}

void DeliverQueuedLog() {
  auto& state = Immortal<LogState>();
  std::unique_lock lock(state.mutex);
  // Subscribers must run without the lock: one that calls LogOnce would wait for it forever.
  auto entries = std::exchange(state.queued, {});
  lock.unlock();
  for (LogEntry& entry : entries) Log(std::move(entry));
}

void LogOnce(const std::string& text) {
  auto& state = Immortal<LogState>();
  std::unique_lock lock(state.mutex);
  if (!state.saidOnce.insert(text).second) return;
  // Off the main thread Log takes this same mutex.
  lock.unlock();
  Log({LogLevel::Warning, text});
}

LogSubscription::LogSubscription(std::function<void(const LogEntry&)> hear) : hear_(std::move(hear)) {
  Immortal<LogState>().subscribers.push_back(this);
}

LogSubscription::~LogSubscription() { std::erase(Immortal<LogState>().subscribers, this); }

}  // namespace ember
