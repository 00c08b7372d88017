/*
 * Checks the helpers that the engine is built on: conversion between numbers and text, UTF-8,
 * dates, random draws, the ordered map, rotations, the log, event handlers and files. Most tests
 * call a function and compare its answer. The random tests reseed one shared generator, so the
 * order of draws within them matters. The log tests subscribe first and then cause an entry,
 * because a failure inside a handler reaches them as a log entry and not as an exception.
 */
#include <gmock/gmock.h>

#include <algorithm>
#include <cmath>
#include <set>
#include <thread>

#include "engine/base/date.h"
#include "engine/base/files.h"
#include "engine/base/geometry.h"
#include "engine/base/handlers.h"
#include "engine/base/number.h"
#include "engine/base/ordered_map.h"
#include "engine/base/random.h"
#include "engine/base/rec.h"
#include "engine/base/text.h"
#include "tests/support/support.h"

namespace ember {
namespace {

using testing::ElementsAre;
using testing::Pair;

TEST(Numbers, RoundHalfToEvenAndClamp) {
  // Halves go to the even neighbour, so 0.5 gives 0 while 1.5 gives 2. Values beyond 32 bits stop
  // at the limit, and NaN becomes 0.
  const struct {
    double value;
    int rounded, truncated;
  } cases[] = {
      {0.5, 0, 0}, {1.5, 2, 1}, {2.5, 2, 2}, {-1.7, -2, -1}, {3e9, INT32_MAX, INT32_MAX}, {-3e9, INT32_MIN, INT32_MIN},
      {NAN, 0, 0}};
  for (const auto& c : cases) {
    EXPECT_EQ(Round(c.value), c.rounded) << c.value;
    EXPECT_EQ(Truncate(c.value), c.truncated) << c.value;
  }
  EXPECT_EQ(TruncateToLong(1e30), INT64_MAX);
  // The true product is -10,000,000,000, which 32 bits cannot hold.
  EXPECT_EQ(ClampedProduct(100'000, -100'000), INT32_MIN);
}

TEST(Numbers, OnlyAWholeTextInRangeIsANumber) {
  EXPECT_EQ(ParseInt(" +12 "), 12);
  // 2147483648 is one more than the largest 32-bit integer.
  for (const char* text : {"", "1x", "1.5", "2147483648", "+-1", "1 2"}) EXPECT_THROW(ParseInt(text), Failure) << text;
  EXPECT_FALSE(TryParseFloat("nan"));
}

TEST(Numbers, Texts) {
  // NumberText rounds halves away from zero, so 2.5 gives 3 where Round gives 2. The float 0.35f
  // lies slightly below 0.35 and must still give 0.4. A value that rounds to zero loses its minus
  // sign.
  const std::pair<std::string, const char*> cases[] = {
      {ShortestText(0.1f), "0.1"},       {ShortestText(1e10f), "10000000000"}, {PlainText(1.f / 3), "0.3333333"},
      {PlainText(0.1f * 3), "0.3"},      {PlainText(123456789), "123456789"},  {NumberText(2.5f, "0"), "3"},
      {NumberText(0.35f, "0.0"), "0.4"}, {NumberText(-9.96f, "0.#"), "-10"},   {NumberText(1.5f, "0.##"), "1.5"},
      {NumberText(-0.01f, "F1"), "0.0"}, {NumberText(7, "D2"), "07"},          {NumberText(123, "D2"), "123"},
  };
  for (const auto& [got, wanted] : cases) EXPECT_EQ(got, wanted);
}

TEST(Texts, PatternsFillTheirPlacesAndLeaveOtherBraces) {
  // Place 5 has no argument and x is no number, so both stay as written. The surplus argument is
  // ignored.
  EXPECT_EQ(Format("{1:D2}:{0} {x} {5} {{0} }", "甲", 3, "surplus"), "03:甲 {x} {5} {甲 }");
  EXPECT_EQ(Format("{0} {0:F1}", 1.f / 3), "0.3333333 0.3");
}

TEST(Texts, SplittingKeepsEmptyPieces) {
  EXPECT_THAT(Split("a||b|", '|'), ElementsAre("a", "", "b", ""));
  EXPECT_THAT(Split("", '|'), ElementsAre(""));
  EXPECT_THAT(Words("  a \n b"), ElementsAre("a", "b"));
}

TEST(Texts, BrokenUtf8LosesOnlyItself) {
  EXPECT_EQ(Encode(Decode("aé余😀")), "aé余😀");
  // The first two bytes begin a three-byte character that z cuts short. Together they become one
  // replacement mark, z survives, and the stray last byte becomes another mark.
  EXPECT_EQ(Decode("\xE4\xBDz\x80"), U"\uFFFDz\uFFFD");
}

TEST(Dates, GoThereAndBack) {
  const auto now = static_cast<int64_t>(kTestCalendar);
  EXPECT_EQ(DateTimeText(LocalDate(now + 303)), "2026/1/5 09:05:03");
  EXPECT_EQ(UtcSeconds(UtcDate(now)), now);
}

TEST(Random, KeepsItsBoundsAndRepeatsForASeed) {
  std::set<int> seen;
  for (int i = 0; i < 200; ++i) seen.insert(RandomInt(-1, 2));
  EXPECT_THAT(seen, ElementsAre(-1, 0, 1));
  EXPECT_EQ(RandomInt(5, 5), 5);
  // An empty or reversed range gives its lower bound.
  EXPECT_EQ(RandomInt(5, 2), 5);
  const auto draws = [](uint64_t seed) {
    SeedRandom(seed);
    std::vector<float> all(500);
    for (float& draw : all) draw = RandomFloat(2, 4);
    return all;
  };
  EXPECT_EQ(draws(7), draws(7));
  EXPECT_NE(draws(7), draws(8));
  EXPECT_NEAR(std::ranges::min(draws(7)), 2.02f, 0.02f);
  EXPECT_NEAR(std::ranges::max(draws(7)), 3.98f, 0.02f);

  const float firstOfSeven = draws(7)[0], firstOfEight = draws(8)[0];
  // The inner seed must not use up a draw of the outer one: after the block, seed 7 still gives
  // its first number.
  SeedRandom(7);
  {
    const SeededDraws aside(8);
    EXPECT_EQ(RandomFloat(2, 4), firstOfEight);
  }
  EXPECT_EQ(RandomFloat(2, 4), firstOfSeven);
}

TEST(OrderedMap, KeepsThePlaceOfAReplacedValue) {
  OrderedMap<int, int> map;
  for (const int key : {9, 1, 5}) map[key] = key;
  map[1] = 2;
  map.erase(9);
  EXPECT_THAT(std::vector(map.begin(), map.end()), ElementsAre(Pair(1, 2), Pair(5, 5)));
  EXPECT_EQ(map.at(5), 5);
  EXPECT_THROW(map.at(9), Failure);
}

TEST(Geometry, AnglesApplyAboutZThenXThenY) {
  EXPECT_LT(glm::distance(RotationOf({90, 0, 0}) * kForward, -kUp), 1e-5f);
  // Right turns to up about Z, up to forward about X, and forward to right about Y, so this order
  // ends where it began.
  EXPECT_LT(glm::distance(RotationOf({90, 90, 90}) * kRight, kRight), 1e-5f);
  EXPECT_LT(glm::distance(AnglesOf(RotationOf({20, 200, 310})), Vec3(20, 200, 310)), 1e-2f);
  EXPECT_LT(glm::distance(RotationTowards({3, -4, 0}) * kForward, Vec3(0.6f, -0.8f, 0)), 1e-5f);
}

TEST(Log, AFailingSubscriberIsNotLoggedThroughItself) {
  const LogCatcher log;
  int heard = 0;
  const LogSubscription failing([&](const LogEntry&) { Fail("broken {}", ++heard); });
  LogMessage("hello");
  // If the subscriber heard its own failure, it would fail again and the count would pass 1.
  EXPECT_EQ(heard, 1);
  EXPECT_TRUE(log.Has("broken 1"));
}

TEST(Log, EntriesOfOtherThreadsWaitForTheFrame) {
  const LogCatcher log;
  // Joining first makes sure that the entry exists, so its absence below cannot be a matter of
  // timing.
  std::thread([] { LogMessage("from afar"); }).join();
  EXPECT_FALSE(log.Has("from afar"));
  RunFrames();
  EXPECT_TRUE(log.Has("from afar"));
}

// Both functions must stay out of line, or their names would be missing from the stack.
template <class T>
[[gnu::noinline]] int ReadWick(Rec<T> wick) {
  return *wick + 1;
}

struct Lantern {
  [[gnu::noinline]] void Light() {
    handlers.Add([this] { flame += ReadWick<int>(nullptr); });
    handlers.Raise("lantern");
    // Work after Raise keeps that call from being a tail call, which could remove this function
    // from the stack.
    ++flame;
  }
  Handlers<> handlers;
  int flame = 0;
};

TEST(Log, AStackTextNamesOnlyTheProjectsOwnFunctions) {
  std::string stack;
  const LogSubscription log([&](const LogEntry& entry) { stack = entry.stack; });
  Lantern().Light();
  // The pattern must match the whole text, and its letters exclude angle brackets, so template
  // arguments may not appear.
  EXPECT_THAT(stack, testing::MatchesRegex("  at ReadWick\n  at Lantern::Light\n(  at [A-Za-z_:]+\n){0,4}"));
}

TEST(Handlers, RunOverACopyAndSurviveAFailure) {
  Handlers<int> handlers;
  int sum = 0;
  handlers.Add([&](int) {
    handlers.Clear();
    Fail("broken");
  });
  const int removed = handlers.Add([&](int) { sum += 100; });
  handlers.Add([&](int value) { sum += value; });
  handlers.Remove(removed);
  handlers.Raise("test", 2);
  handlers.Raise("test", 5);
  // The third handler still gets the 2 although the first has cleared the list and failed. The 5
  // finds nobody.
  EXPECT_EQ(sum, 2);
}

TEST(Files, AWriteThatCannotSucceedThrowsAndKeepsTheRest) {
  const auto file = DataFolder() / "a/b.txt";
  WriteFile(file, "one");
  AppendToFile(file, "two");
  // A file stands where this path needs a folder.
  EXPECT_THROW(WriteFile(file / "below", "x"), Failure);
  EXPECT_EQ(ReadFile(file), "onetwo");
  EXPECT_FALSE(ReadFile(DataFolder() / "a"));
}

}  // namespace
}  // namespace ember
