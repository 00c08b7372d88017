#include "engine/base/failure.h"

#include <cxxabi.h>
#include <dlfcn.h>
#include <execinfo.h>

#include <cstdlib>
#include <memory>

#include "engine/base/log.h"
#include "engine/base/symbol.h"

namespace ember {
namespace {

constexpr int kMostFrames = 12;

std::string FunctionAt(void* address) {
  Dl_info info{};
  if (!dladdr(address, &info) || !info.dli_sname) return "?";
  const std::string text = ReadableSymbol(info.dli_sname);
  return text.substr(0, text.find('('));
}

}  // namespace

std::string ReadableSymbol(const char* symbol) {
  const std::unique_ptr<char, decltype(&std::free)> name(abi::__cxa_demangle(symbol, nullptr, nullptr, nullptr),
                                                         &std::free);
  return name ? name.get() : symbol;
}

Failure::Failure(const std::string& reason) : std::runtime_error(reason), frames_(kMostFrames) {
  frames_.resize(backtrace(frames_.data(), kMostFrames));
}

std::string Failure::StackText() const {
  std::string text;
  for (size_t i = 1; i < frames_.size(); ++i) text += "  at " + FunctionAt(frames_[i]) + "\n";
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
