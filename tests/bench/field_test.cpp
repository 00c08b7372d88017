#include "tests/bench/field.h"

#include <gmock/gmock.h>

#include "engine/draw/picture.h"
#include "tests/support/support.h"

namespace ember {
namespace {

// Every build must arrive at this one value. It changes, rightly, when agents or contacts are made to behave
// otherwise, or the hit moment of the person's attack clips moves: then take the new one from a plain build.
constexpr uint64_t kChecksum = 0xEDAC81F2D7D65E8E;

uint64_t Fight(bool drawn) {
  LogCatcher log;
  Field field(50, 7);
  for (int frame = 0; frame < 60 * 60 && !field.HasQuarterFallen(); ++frame) {
    field.Step();
    if (drawn && frame % 45 == 0) TakePicture({480, 270});
  }
  EXPECT_TRUE(field.HasQuarterFallen());
  EXPECT_THAT(log.Problems(), testing::IsEmpty());
  return field.Checksum();
}

TEST(Field, GivesTheSameChecksumInEveryBuildAndAfterAnotherFight) {
  {
    Field earlier(20, 3);
    RunSeconds(1);
  }
  EXPECT_EQ(Fight(false), kChecksum);
}

TEST(Field, GivesTheSameChecksumWhenItIsDrawn) { EXPECT_EQ(Fight(true), kChecksum); }

}  // namespace
}  // namespace ember
