#include "engine/base/failure.h"

#include <execinfo.h>

#include <algorithm>

#include "engine/base/log.h"
#include "engine/base/symbol.h"

namespace ember {
namespace {

constexpr int kMostFrames = 40;
constexpr size_t kMostLines = 6;
// They stand in nearly every stack, and say nothing of it.
constexpr std::string_view kPlumbing[] = {"Fail",    "FailOnNone",      "Failure::Failure", "Ref",     "Rec",
                                          "Guarded", "Lifecycle::Call", "RunPhase",         "RunFrame"};

}  // namespace

Failure::Failure(const std::string& reason) : std::runtime_error(reason), frames_(kMostFrames) {
  frames_.resize(backtrace(frames_.data(), kMostFrames));
}

std::string Failure::StackText() const {
  std::vector<std::string> names;
  for (size_t i = 0; i < frames_.size() && names.size() < kMostLines; ++i) {
    // A frame holds the address behind its call, which after a call that never returns is another function's.
    std::string name = FunctionAt(static_cast<const char*>(frames_[i]) - 1);
    if (name.empty() || std::ranges::count(kPlumbing, name) > 0 || std::ranges::count(names, name) > 0) continue;
    names.push_back(std::move(name));
  }
  std::string text;
  for (const std::string& name : names) text += "  at " + name + "\n";
  return text;
}

void LogFailure(std::string_view where, std::exception_ptr failure) {
  const auto log = [&](const char* reason, std::string stack) {
    Log({LogLevel::Exception, fmt::format("{}: {}", where, reason), std::move(stack)});
  };
  try {
    std::rethrow_exception(failure);
  } catch (const Failure& known) {
    log(known.what(), known.StackText());
  } catch (const std::exception& other) {
    log(other.what(), "");
  } catch (...) {
    log("unknown failure", "");
  }
}

}  // namespace ember
