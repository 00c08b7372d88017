/*
 * Steps the clock by hand and checks in which frame, and in what order, routines, tasks, delayed
 * calls, posted calls and tweens go on. Note writes "what@frame" into one shared list, so a single
 * comparison covers both. The Time fixture gives each test an object below a parent, a component
 * to run routines on, and a log catcher. What is started before the first RunFrames belongs to
 * frame 0. A plain frame lasts 1/60 of a second, so 0.05 real seconds are three frames.
 */
#include <gmock/gmock.h>

#include "engine/time/delayed.h"
#include "engine/time/frame.h"
#include "engine/time/routine.h"
#include "engine/time/task.h"
#include "engine/time/tween.h"
#include "tests/support/support.h"

namespace ember {
namespace {

using testing::ElementsAre;

std::vector<std::string> notes;
void Note(std::string_view what) { notes.push_back(fmt::format("{}@{}", what, Clock::Frame())); }

// Has no behaviour of its own and serves to own routines.
struct Runner : Component {};

// The object sits below a parent so that tests can hide or destroy it from above, and so that log
// lines show a path: parent/object.
struct Time : testing::Test {
  Ref<Object> parent = Object::Make("parent");
  Ref<Object> object = Object::Make("object", parent);
  Ref<Runner> runner = object->Add<Runner>();
  LogCatcher log;
};

// Takes its arguments by value, because a coroutine outlives the call that starts it and
// references to temporaries would dangle after the first wait.
template <class Awaited>
Routine NoteAfter(Awaited awaited, std::string what) {
  co_await std::move(awaited);
  Note(what);
}

Routine TwoWaits() {
  co_await NextFrame();
  co_await NextFrame();
}

// Tells apart the ways a routine can end: "undone" comes whenever its frame is destroyed, "ran on"
// if first() returned, and "resumed" only if the wait was over.
Routine UndoAtEnd(std::function<void()> first) {
  const AtExit undo([] { Note("undone"); });
  first();
  Note("ran on");
  co_await NextFrame();
  Note("resumed");
}

TEST_F(Time, AStallNeverReachesGameTimeAndANewScaleCountsFromTheNextFrame) {
  // Of a frame of 100 seconds, game time gets 1/3 second while Steady() counts all of it. The
  // scale set afterwards leaves this delta alone and doubles the next: 0.1 becomes 0.2.
  RunFrame(100);
  Clock::SetScale(2);
  EXPECT_FLOAT_EQ(Clock::Delta(), 1.f / 3);
  EXPECT_DOUBLE_EQ(Clock::Steady(), 100);
  RunFrame(0.1f);
  EXPECT_FLOAT_EQ(Clock::Delta(), 0.2f);
}

TEST_F(Time, TheCalendarCountsSleepAndTicksAreLocal) {
  // The calendar counts whole seconds and drops the half, which the ticks keep as 5'000'000 at ten
  // million a second.
  Clock::Skip(3600.5);
  EXPECT_EQ(Clock::RealTime(), 0);
  EXPECT_EQ(Clock::CalendarSeconds(), kTestCalendar + 3600);
  EXPECT_EQ(Clock::LocalTicks(), 639'032'040'005'000'000);  // 2026-01-05 10:00:00.5
}

TEST_F(Time, WaitsEndInTheFirstFrameThatReachesThemInTheOrderInWhichTheyBegan) {
  Clock::SetScale(0.5f);
  // At half scale, 0.05 game seconds take 0.1 real seconds, which is six frames. A follower goes
  // on in the frame in which the routine it waits for ends.
  const RoutineHandle slow = runner->StartRoutine(NoteAfter(Seconds(0.05f), "game"));
  runner->StartRoutine(NoteAfter(slow, "follower"));
  const RoutineHandle twoWaits = runner->StartRoutine(TwoWaits());
  runner->StartRoutine(NoteAfter(twoWaits, "early follower"));
  runner->StartRoutine(NoteAfter(EndOfFrame(), "end"));
  runner->StartRoutine(NoteAfter(RealSeconds(0.05f), "real"));
  runner->StartRoutine(NoteAfter(Seconds(0), "zero"));
  runner->StartRoutine(NoteAfter(Until([] { return Clock::Frame() >= 3; }), "until"));
  // A condition that holds at once does not suspend the routine, hence frame 0. A wait of zero
  // seconds still costs a frame.
  runner->StartRoutine(NoteAfter(Until([] { return true; }), "holds"));
  RunFrames(7);
  EXPECT_THAT(notes, ElementsAre("holds@0", "zero@1", "end@1", "early follower@2", "real@3", "until@3", "game@6",
                                 "follower@6"));
  EXPECT_FALSE(slow);
}

TEST_F(Time, HidingEndsRoutinesForGood) {
  const RoutineHandle routine = runner->StartRoutine(UndoAtEnd([] {}));
  Object::Make("other")->Add<Runner>()->StartRoutine(NoteAfter(routine, "follower"));
  parent->SetActive(false);
  // A hidden object takes no new routine: the handle is empty, the body does not run, and the
  // refusal is the one problem in the log. Showing the parent again revives nothing.
  EXPECT_FALSE(runner->StartRoutine(UndoAtEnd([] {})));
  parent->SetActive(true);
  RunFrames(2);
  EXPECT_THAT(notes, ElementsAre("ran on@0", "undone@0", "follower@1"));
  EXPECT_EQ(log.Problems().size(), 1u);
}

TEST_F(Time, ARoutineThatDestroysItsObjectRunsOnToItsNextWait) {
  // Destroying the object cannot cut off code that is running. The body goes on to its next
  // co_await, and there its frame is destroyed instead of waiting.
  runner->StartRoutine(UndoAtEnd([&] { Destroy(parent); }));
  RunFrames(2);
  EXPECT_THAT(notes, ElementsAre("ran on@0", "undone@0"));
}

TEST_F(Time, ARoutineThatFailsAfterDestroyingItsObjectIsLoggedWithThePath) {
  runner->StartRoutine(UndoAtEnd([&] {
    Destroy(parent);
    Fail("too late");
  }));
  // The path is still known here although the object was destroyed before the failure.
  EXPECT_THAT(log.Problems(), ElementsAre("routine of parent/object: too late"));
}

TEST_F(Time, StoppingAComponentLeavesTheRoutinesOfItsNeighbour) {
  const RoutineHandle own = runner->StartRoutine(NoteAfter(Seconds(1), "never"));
  // A second Runner on the same object. Stopping by component must spare its routine, while
  // stopping by object ends it too.
  const RoutineHandle other = object->Add<Runner>()->StartRoutine(NoteAfter(Seconds(1), "never"));
  runner->StopRoutines();
  EXPECT_TRUE(!own && other);
  object->StopRoutines();
  EXPECT_FALSE(other);
}

struct Busy : Component {
  void OnStart() override { Note("start"); }
  void Step() override {
    Note("step");
    // Starts its waits in the first frame alone, so that the second shows when they come due.
    if (Clock::Frame() > 1) return;
    StartRoutine(NoteAfter(EndOfFrame(), "end"));
    StartRoutine(NoteAfter(Seconds(0), "routine"));
    Post([] { Note("posted"); });
  }
  void LateStep() override { Note("late"); }
};

TEST_F(Time, AFrameKeepsItsOrderAndWhatAStepWaitsForComesInTheNext) {
  object->Add<Busy>();
  RunFrames();
  MoveTo(object, kUp, 0)->OnComplete([] { Note("tween"); });
  CallAfter(*object, 0, [] { Note("call"); });
  RunFrames();
  // The order within a frame reads from this list: posted calls, steps, delayed calls, routines,
  // tweens, late steps, end of frame. A step can still reach the end of its own frame, but its
  // wait of zero seconds falls into the next.
  EXPECT_THAT(notes, ElementsAre("start@1", "step@1", "late@1", "end@1", "posted@2", "step@2", "call@2", "routine@2",
                                 "tween@2", "late@2"));
}

TEST_F(Time, AFailingRoutineOrConditionEndsAlone) {
  runner->StartRoutine(UndoAtEnd([] { Fail("body"); }));
  // The frame check keeps the failure out of the first test of the condition, so that it strikes
  // while the routine is already waiting.
  runner->StartRoutine(NoteAfter(Until([] { return Clock::Frame() > 0 && (Fail("condition"), true); }), "never"));
  runner->StartRoutine(NoteAfter(NextFrame(), "next"));
  RunFrames(3);
  EXPECT_THAT(notes, ElementsAre("undone@0", "next@1"));
  EXPECT_THAT(log.Problems(), ElementsAre("routine of parent/object: body", "routine of parent/object: condition"));
}

TEST_F(Time, AConditionThatStopsItsOwnRoutineDoesNotResumeIt) {
  // The condition hides the object, which ends the routine, and then returns true. That result
  // must not resume a routine that is gone.
  runner->StartRoutine(
      NoteAfter(Until([&] { return Clock::Frame() > 0 && (object->SetActive(false), true); }), "never"));
  RunFrames(2);
  EXPECT_TRUE(notes.empty() && log.Problems().empty());
}

// The guard notes when the task's frame goes, whether by its end, by a failure or because it was
// abandoned.
Task<int> Doubled(Task<int> inner) {
  const AtExit undo([] { Note("left"); });
  co_return 2 * co_await inner;
}

TEST_F(Time, ATaskResumesItsCallersInsideTheCallThatEndsIt) {
  TaskSource<int> source;
  const Task<int> task = Doubled(Doubled(source.GetTask()));
  runner->StartRoutine(NoteAfter(task, "routine"));
  Stop(runner->StartRoutine(NoteAfter(task, "stopped")));
  // No frame runs in this test. The result passes through both tasks inside this call, 3 to 6 to
  // 12, and then resumes the waiting routine, but not the stopped one.
  source.SetResult(3);
  EXPECT_EQ(task.Result(), 12);
  EXPECT_THAT(notes, ElementsAre("left@0", "left@0", "routine@0"));
}

TEST_F(Time, AFailureOfATaskThatNobodyAwaitsIsLoggedOnce) {
  // The source is a temporary and dies at the end of this statement without a result. The inner
  // failure goes to the outer task, which awaits it, so one line is logged and not two.
  Doubled(Doubled(TaskSource<int>().GetTask()));
  EXPECT_THAT(log.Problems(), ElementsAre("task: an awaited operation was dropped"));
}

TEST_F(Time, AbandonedWaitsAreDestroyedNotResumed) {
  TaskSource<int> source;
  const RoutineHandle routine = runner->StartRoutine(NoteAfter(Doubled(source.GetTask()), "never"));
  // Abandoning is silent, unlike dropping the source: the task and the routine that wait are
  // destroyed, with no failure and no log line.
  source.Abandon();
  EXPECT_THAT(notes, ElementsAre("left@0"));
  EXPECT_FALSE(routine);
  EXPECT_TRUE(log.Problems().empty());
}

TEST_F(Time, DelayedCallsOutliveHidingAndFollowTheirObjectsClock) {
  const Ref<Object> canvas = Object::Make("canvas");
  canvas->MarkAsCanvas();
  Clock::SetScale(0.5f);
  // Below a canvas the time scale does not count, so this takes three frames. The same delay on
  // the other object takes six at half scale, and restarted after four frames it ends in frame 10.
  CallAfter(*Object::Make("widget", canvas), 0.05f, [] { Note("widget"); });
  const auto restarted = CallAfter(*object, 0.05f, [] { Note("world"); });
  CallAfter(*object, 1, [] { Note("after its end"); });
  // 0.2 game seconds are 24 frames here, well before the call set for one game second, which is
  // dropped with its object.
  DestroyAfter(*object, 0.2f);
  Post([] { Post([] { Note("posted"); }); });
  object->SetActive(false);
  RunFrames(4);
  restarted->Restart();
  RunSeconds(3);
  EXPECT_THAT(notes, ElementsAre("posted@2", "widget@3", "world@10"));
}

TEST_F(Time, WhileTheGameStandsOnlyCanvasesAndRealTimeTweensGoOn) {
  // Running on at scale 0 drives game time and real time a second apart. A deadline taken on one
  // clock and read on the other would then show as an error.
  RunSeconds(1);
  Clock::SetScale(0);
  RunSeconds(1);
  const Ref<Object> canvas = Object::Make("canvas"), effect = Object::Make("effect");
  canvas->MarkAsCanvas();
  DestroyAfter(*effect, 0.5f);
  // The delay was begun under the standing game clock. After the move it must run by the canvas
  // clock: the effect lives at 0.4 seconds and is gone at 0.6.
  effect->SetParent(canvas);
  CallAfter(*canvas, 0.1f, [] { Note("cancelled"); })->Cancel();
  MoveTo(object, kUp, 0.5f);
  ScaleTo(object, Vec3(2), 0.5f)->OnRealTime();
  RunSeconds(0.4f);
  EXPECT_TRUE(effect);
  RunSeconds(0.2f);
  EXPECT_FALSE(effect);
  EXPECT_EQ(object->Position(), Vec3(0));
  EXPECT_EQ(object->LocalScale(), Vec3(2));
  EXPECT_TRUE(notes.empty());
}

// As with a wait for a tween, whose caller goes on when the tween is dropped.
TEST_F(Time, WhatADroppedTweenOrCallHoldsMayMakeNewOnesAsItGoes) {
  int done = 0;
  // The returned callback does nothing when called. Dropping its last copy runs make, which starts
  // a new tween or call while the old one is being removed.
  const auto holding = [](std::function<void()> make) { return [held = std::make_shared<AtExit>(make)] {}; };
  const auto tween = [&] { MoveTo(object, kUp, 0)->OnComplete([&] { ++done; }); };
  const auto call = [&] { CallAfter(*object, 0, [&] { ++done; }); };
  for (int i = 0; i < 4; ++i) {
    Kill(MoveTo(object, kUp, 1)->OnComplete(holding(tween)));
    CallAfter(*object, 1, holding(call))->Cancel();
  }
  RunFrames(2);
  // Four rounds each drop one tween and one call, and each of those starts a successor that
  // completes: 4 * 2 = 8.
  EXPECT_EQ(done, 8);
}

TEST_F(Time, EachPassOfASequenceMakesAllItsCalls) {
  const auto note = [](const char* what) { return [what] { Note(what); }; };
  const Ref<Tween> inner = Sequence(object)->AppendCall(note("inner"))->AppendInterval(0.1f);
  Sequence(object)
      ->AppendCall(note("first"))
      ->Append(inner)
      ->AppendInterval(0.15f)
      ->AppendCall(note("last"))
      ->SetLoops(3);
  // A pass lasts 0.1 + 0.15 = 0.25 seconds. The second frame ends at 0.4, so it finishes the first
  // pass, with "last", and begins the second.
  for (const float seconds : {0.2f, 0.2f, 0.2f, 0.2f}) RunFrame(seconds);
  EXPECT_THAT(notes, ElementsAre("first@1", "inner@1", "last@2", "first@2", "inner@2", "last@3", "first@3", "inner@3",
                                 "last@4"));
}

TEST_F(Time, AFailingTweenCompletionOrCallEndsAlone) {
  Sequence(object)->AppendCall([] { Fail("piece"); })->AppendCall([] { Note("next piece"); });
  CallAfter(*object, 0, [] { Fail("call"); });
  CallAfter(*object, 0, [] { Note("next call"); });
  // The tween fails in its first frame and ends there, so the second frame adds no further line. A
  // failed piece of a sequence does not stop the next piece.
  StartTween(*object, 1, [] { return [](float) { Fail("value"); }; });
  RunFrames(2);
  EXPECT_THAT(notes, ElementsAre("next call@1", "next piece@1"));
  EXPECT_THAT(log.Problems(), ElementsAre("delayed call of parent/object: call", "tween of parent/object: piece",
                                          "tween of parent/object: value"));
}

TEST_F(Time, ATweenReadsItsStartAfterItsDelay) {
  MoveTo(object, {20, 0, 0}, 1)->SetEase(Ease::Linear)->SetDelay(0.5f)->OnComplete([] { Note("done"); });
  object->SetPosition({10, 0, 0});
  object->SetActive(false);
  RunSeconds(1);
  // After one second, half of the move has run from 10 to 20. A start read at creation would be 0
  // and give 10 here. Hiding the object does not hold the tween up.
  EXPECT_NEAR(object->Position().x, 15, 1e-3f);
  RunSeconds(1);
  EXPECT_EQ(object->Position().x, 20);
  EXPECT_THAT(notes, ElementsAre("done@90"));
}

TEST_F(Time, ASequenceIsOneTimeline) {
  const auto move = [&](float x) { return MoveTo(object, {x, 0, 0}, 0.1f)->SetEase(Ease::Linear); };
  Sequence(parent)
      ->Append(move(10))
      ->Join(TurnTo(object, {0, 0, 720}, 0.05f))
      ->AppendCall([] { Note("between"); })
      ->AppendInterval(0.1f)
      ->Append(move(30))
      ->SetLoops(2);
  // One pass takes 0.3 seconds. At 0.25 the second move is half done, from 10 to 30, so x is 20.
  // At 0.35 the second pass is 0.05 in and starts from 0 again, so x is 5.
  RunFrame(0.25f);
  EXPECT_NEAR(object->Position().x, 20, 1e-3f);
  EXPECT_EQ(object->LocalAngles().z, 720);
  RunFrame(0.1f);
  EXPECT_NEAR(object->Position().x, 5, 1e-3f);
  RunFrame(0.3f);
  EXPECT_EQ(object->Position().x, 30);
  EXPECT_THAT(notes, ElementsAre("between@1", "between@3"));
}

TEST_F(Time, KillingOrDestroyingDropsTheCompletion) {
  const auto completion = [] { Note("never"); };
  const Ref<Object> doomed = Object::Make("doomed");
  const auto swing = ScaleTo(parent, Vec3(2), 0.1f)->SetEase(Ease::Linear)->SetLoops(kEndless, Loop::BackAndForth);
  Sequence(parent)->Append(MoveTo(object, kUp, 0.5f))->OnComplete(completion);
  MoveTo(doomed, kUp, 0.5f)->OnComplete(completion);
  const Ref<Object> spark = Object::Make("spark");
  Sequence(spark)->AppendCall([=] { Destroy(spark); })->OnComplete(completion);
  RunFrame(0.175f);
  // At 0.175 the swing is three quarters through its way back from 2 to 1.
  EXPECT_NEAR(parent->LocalScale().x, 1.25f, 1e-3f);
  // The move belongs to a sequence on the parent. Killing it by its own target drops that
  // sequence's completion too, while the swing on the parent goes on.
  KillTweensOf(*object);
  Destroy(doomed);
  RunSeconds(1);
  EXPECT_TRUE(swing);
  EXPECT_TRUE(notes.empty() && log.Problems().empty());
}

TEST_F(Time, AShakeEndsWhereItBeganAndItsSuccessorBeginsInTheNextFrame) {
  object->SetLocalAngles({0, 0, 30});
  ShakeRotation(object, 0.5f, {.randomness = 0})->OnComplete([&] { MoveTo(object, kUp, 0); });
  // Sampled every 0.1 seconds, the angle swings about 30 by +10, -8, +6, -4 and 0, alternating and
  // dying away. The move begun in the completion has no effect until the frame after.
  for (const float angle : {40, 22, 36, 26, 30}) {
    RunFrames(6);
    EXPECT_NEAR(object->LocalAngles().z, angle, 1e-3f);
  }
  EXPECT_EQ(object->LocalAngles().z, 30);
  EXPECT_EQ(object->Position(), Vec3(0));
  RunFrames();
  EXPECT_EQ(object->Position(), kUp);
}

TEST(Eases, HaveTheirOwnShapes) {
  // One value for each ease, in the order of the enum. The loop runs over this list, so an ease
  // appended to the enum is checked here once its value is added. Values may leave the range from
  // 0 to 1.
  const float atAQuarter[] = {0.25f, 0.0625f, 0.4375f, 0.125f, 0.5781f, 0.7627f, 0.1464f, 0.8174f, -0.0641f, 0.4727f};
  for (size_t ease = 0; ease < std::size(atAQuarter); ++ease) {
    EXPECT_NEAR(Eased(static_cast<Ease>(ease), 0.25f), atAQuarter[ease], 1e-4f) << EnumNames(Ease{})[ease];
  }
}

TEST(Eases, RunWithoutJumpsFromNoughtToOne) {
  for (size_t ease = 0; ease < EnumNames(Ease{}).size(); ++ease) {
    for (int i = 0; i < 1000; ++i) {
      const auto at = [&](int step) { return Eased(static_cast<Ease>(ease), static_cast<float>(step) / 1000); };
      // A thousandth of the way may change the value by 0.01 at most. The assertion leaves the
      // test at the first jump instead of reporting the rest.
      ASSERT_NEAR(at(i), at(i + 1), 0.01f) << EnumNames(Ease{})[ease] << " " << i;
    }
  }
}

}  // namespace
}  // namespace ember
