// The engine and the game keep state for the life of the process, so every test gets a process of its own: this
// program starts itself once for each test that it is asked to run.
#include <gmock/gmock.h>
#include <unistd.h>

#include <cstdio>
#include <cstdlib>

#include "engine/base/random.h"
#include "engine/time/clock.h"
#include "tests/support/support.h"

namespace ember {
namespace {

std::vector<std::string> ChosenTests() {
  std::vector<std::string> names;
  const testing::UnitTest& all = *testing::UnitTest::GetInstance();
  for (int s = 0; s < all.total_test_suite_count(); ++s) {
    const testing::TestSuite& suite = *all.GetTestSuite(s);
    for (int t = 0; t < suite.total_test_count(); ++t) {
      const testing::TestInfo& test = *suite.GetTestInfo(t);
      if (test.should_run()) names.push_back(fmt::format("{}.{}", suite.name(), test.name()));
    }
  }
  return names;
}

[[noreturn]] void RunEachAlone(const std::vector<std::string>& names) {
  size_t failed = 0;
  for (const std::string& name : names) {
    const std::string filter = "--gtest_filter=" + name;
    if (RunInOwnProcess([&] { _exit(execl("/proc/self/exe", "tests", filter.c_str(), "--alone", nullptr)); })) continue;
    fmt::print("FAILED {}\n", name);
    ++failed;
  }
  fmt::print("{} passed, {} failed\n", names.size() - failed, failed);
  std::exit(failed > 0);
}

class FreshProcess : public testing::EmptyTestEventListener {
  void OnTestProgramStart(const testing::UnitTest&) override {
    if (const auto names = ChosenTests(); names.size() > 1) RunEachAlone(names);
    scratch_ = MakeScratchFolder();
    setenv("EMBERVEIL_DATA", (scratch_ / "data").c_str(), true);
    setenv("TZ", "CST-8", true);
    tzset();
    Clock::DriveByHand(kTestCalendar);
    SeedRandom(1);
  }
  // More than once, for a copy of the preferences may still be under way there.
  void OnTestProgramEnd(const testing::UnitTest&) override {
    std::error_code changed;
    for (int tries = 0; tries < 100 && exists(scratch_); ++tries) remove_all(scratch_, changed);
  }

  std::filesystem::path scratch_;
};

// One of many processes says only what went wrong.
class FailurePrinter : public testing::EmptyTestEventListener {
  void OnTestPartResult(const testing::TestPartResult& result) override {
    if (!result.failed()) return;
    fmt::print("{}:{}: {}\n", result.file_name() ? result.file_name() : "", result.line_number(), result.message());
  }
};

}  // namespace
}  // namespace ember

int main(int count, char** arguments) {
  testing::InitGoogleMock(&count, arguments);
  testing::TestEventListeners& listeners = testing::UnitTest::GetInstance()->listeners();
  if (count > 1 && std::string_view(arguments[1]) == "--alone") {
    delete listeners.Release(listeners.default_result_printer());
    listeners.Append(new ember::FailurePrinter);
  }
  listeners.Append(new ember::FreshProcess);
  return RUN_ALL_TESTS();
}
