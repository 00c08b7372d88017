// A fixture whose tests fail by any warning that they have not taken from the log.
#pragma once

#include <gmock/gmock.h>

#include <string>
#include <utility>
#include <vector>

#include "tests/support/support.h"

namespace ember {

class WithoutWarnings : public testing::Test {
 protected:
  void TearDown() override { EXPECT_THAT(TakeProblems(), testing::IsEmpty()); }

  // Those since the last call.
  std::vector<std::string> TakeProblems() {
    const std::vector<std::string>& all = log.Problems();
    return {all.begin() + std::exchange(problemsTaken_, all.size()), all.end()};
  }

  LogCatcher log;

 private:
  size_t problemsTaken_ = 0;
};

}  // namespace ember
