/*
 * Tests walking on three levels: path queries on a WalkMesh, Walkers that a Crowd moves in steps,
 * and Agent components in a scene. The mesh and crowd tests lay their own ground and call Step
 * themselves, so they need no scene or clock. The Yard tests build a scene from templates, give
 * agents destinations and let frames run, and paths are planned during those frames. Random places
 * come from dice with fixed seeds, so a failure can be repeated. Limits on time and distance are
 * mostly the ideal value plus some slack, and depend on the speeds and sizes set beside them.
 */
#include "engine/space/agent.h"

#include <gmock/gmock.h>
#include <recastnavigation/DetourCrowd.h>

#include <deque>

#include "engine/base/random.h"
#include "engine/space/crowd.h"
#include "engine/space/ground.h"
#include "engine/space/queries.h"
#include "engine/store/template.h"
#include "engine/time/clock.h"
#include "tests/support/support.h"

namespace ember {
namespace {

// 40 by 30, with a wall across the middle that leaves a gap at the far end, and a gate, open at first, in the gap.
class Yard : public testing::Test {
 protected:
  // The ground spans x from -20 to 20 and z from -15 to 15. The wall covers z from -16 to 10, and
  // the gate, turned by 90 degrees, z from 8 to 16, so together they cut the yard in two.
  Yard() {
    AddTemplates(R"(
      <prefab name="Yard"> <WalkArea size="40 30"/>
        <object name="Wall" place="0 0 -3"> <Obstacle form="box" size="1 2 26"/> </object>
        <object name="Gate" place="0 0 12" angles="0 90 0" active="false"> <Obstacle form="box" size="8 2 1"/> </object>
      </prefab>
      <prefab name="Walker"> <Agent speed="4"/> <Collider form="capsule" radius="0.25" body="true"/> </prefab>)");
    yard_ = Instantiate("Yard");
  }

  static Ref<Agent> Put(Vec3 place) {
    const Ref<Object> object = Instantiate("Walker");
    object->SetPosition(place);
    return object->Get<Agent>();
  }
  static Vec3 At(Ref<Agent> agent) { return agent->Owner().Position(); }
  // Gives up after the given seconds, so the limit also tests the speed. The distance includes
  // height, which matters for an agent with a base offset.
  static bool Reaches(Ref<Agent> agent, Vec3 place, float seconds) {
    return RunUntil([&] { return glm::distance(At(agent), place) < 0.05f; }, seconds);
  }
  void Show(std::string_view name, bool shown) { yard_->Child(name)->SetActive(shown); }

  // Both lie at z = 0 with the wall between them, so a walker has to go round by the gap while the
  // wall stands.
  static constexpr Vec3 kWest{-10, 0, 0}, kEast{10, 0, 0};
  Ref<Object> yard_;
};

TEST_F(Yard, TheNearestPointKeepsToRadiusAndArea) {
  const WalkMesh& mesh = SceneMesh();
  EXPECT_EQ(mesh.Nearest({3, 0.5f, 4}, 1), Vec3(3, 0, 4));
  EXPECT_EQ(mesh.Nearest({25, 0, 4}, 10), Vec3(20, 0, 4));
  // The nearest corner of the ground is (20, 0, 15), about 5.7 away and so beyond the radius of 5.
  // In the next line it is the height of 2 that exceeds the radius.
  EXPECT_FALSE(mesh.Nearest({24, 0, 19}, 5));
  EXPECT_FALSE(mesh.Nearest({3, 2, 4}, 1));
  // The point is inside the wall, whose face is at x = 0.5. The walkable ground begins about 0.25
  // further out, and the flying area ignores the wall.
  EXPECT_NEAR(mesh.Nearest({0.1f, 0, 1}, 1, kWalkingArea).value().x, 0.75f, 0.13f);
  EXPECT_EQ(mesh.Nearest({0.1f, 0, 1}, 1, kFlyingArea), Vec3(0.1f, 0, 1));
}

TEST_F(Yard, PathsAreCompletePartialOrNoneAndFollowTheObstacles) {
  const auto path = [](AreaMask areas) { return SceneMesh().FindPath(kWest, kEast, areas); };
  EXPECT_EQ(path(kWalkingArea).state, PathState::Complete);
  // The corners are the start, the two at the wall's far end and the goal, so index 2 is the
  // second one at the end, near z = 10.
  EXPECT_GT(path(kWalkingArea).corners.at(2).z, 9.9f);
  EXPECT_THAT(path(kFlyingArea).corners, testing::ElementsAre(kWest, kEast));
  EXPECT_EQ(SceneMesh().FindPath(kWest, {90, 0, 0}).state, PathState::None);
  Show("Gate", true);
  EXPECT_EQ(path(kWalkingArea).state, PathState::Partial);
  // With the gate closed the path ends on the near side of the wall, as close to the goal as it
  // can get.
  EXPECT_NEAR(path(kWalkingArea).corners.back().x, -0.75f, 0.13f);
  Show("Wall", false);
  EXPECT_THAT(path(kWalkingArea).corners, testing::ElementsAre(kWest, kEast));
}

// On the seam between two tiles it stands in either, and its way may lie in the other.
TEST_F(Yard, AWalkerOnTheSeamBetweenTilesPassesTheirCorners) {
  Show("Wall", false);
  const std::array<Vec3, 4> ends = {Vec3(-14, 0, 0), Vec3(14, 0, 0), Vec3(0, 0, -14), Vec3(0, 0, 14)};
  for (const Vec3 end : ends) {
    const Ref<Agent> agent = Put(-end);
    agent->SetDestination(end);
    // The way of 28 takes 7 s at speed 4, which leaves half a second for any delay at the seam.
    EXPECT_TRUE(Reaches(agent, end, 7.5f)) << "on the way to " << end.x << ", " << end.z;
    Destroy(Ref(agent->Owner()));
  }
}

TEST(WalkMesh, PathsThroughAWoodTouchNoTreeAndAreNearlyStraight) {
  Dice dice(3);
  std::vector<Patch> trees;
  while (trees.size() < 80) trees.push_back({Hull::Sphere({dice.Float(-20, 20), 0, dice.Float(-18, 18)}, 0.8f)});
  WalkMesh mesh;
  mesh.Lay({{Hull{Vec3(0), {25, 0, 20}}}}, trees);
  for (int round = 0; round < 50; ++round) {
    const Vec3 from{-23, 0, dice.Float(-19, 19)}, to{23, 0, dice.Float(-19, 19)};
    const WalkPath path = mesh.FindPath(from, to);
    ASSERT_EQ(path.state, PathState::Complete);
    float length = 0;
    for (size_t i = 1; i < path.corners.size(); ++i) {
      const Vec3 way = path.corners[i] - path.corners[i - 1];
      length += glm::length(way);
      for (const Patch& tree : trees) {
        // Sweeps a point along each leg of the path. The trees were laid with a radius of 0.8 and
        // are tested with 0.6, so a path may cut 0.2 into a tree's edge before this fails.
        ASSERT_FALSE(FirstTouch(Hull::Sphere(path.corners[i - 1], 0), way, Hull::Sphere(tree.hull.center, 0.6f)));
      }
    }
    EXPECT_LT(length, 1.2f * glm::distance(from, to));
  }
}

TEST(Crowd, AnArmyGetsThroughAWoodWithoutLeavingAnybodyStuck) {
  Dice dice(5);
  std::vector<Patch> trees;
  while (trees.size() < 60) trees.push_back({Hull::Sphere({dice.Float(-11, 11), 0, dice.Float(-13, 13)}, 0.55f)});
  WalkMesh mesh;
  mesh.Lay({{Hull{Vec3(0), {36, 0, 17}}}}, trees);
  Crowd crowd(mesh);
  const Gait gait{.speed = 3};
  // A deque does not move its elements when it grows at the end, so each Walker stays where it was
  // made.
  std::deque<Walker> army;
  for (int i = 0; i < 200; ++i) {
    // The division is one of whole numbers, so it gives ranks of thirty, half a unit apart: walker
    // 65 stands in the third rank at x = -13.
    const Vec3 place{-12 - i / 30 * 0.5f, 0, (i % 30 - 15) * 0.5f};
    army.emplace_back(crowd, gait).PutAt(place);
    army.back().SetDestination(place + kRight * 40.f);
  }
  // The trees reach to about x = 11.6, so beyond 12 a walker has left the wood behind. At speed 3
  // the free way takes some 9 s of the 40 allowed.
  const auto through = [&] { return std::ranges::all_of(army, [](Walker& one) { return one.Place().x > 12; }); };
  for (int frame = 0; frame < 60 * 40 && !through(); ++frame) crowd.Step(kFrameSeconds);
  EXPECT_TRUE(through());
}

// Each would wait for the other, who tries again only while he himself waits.
TEST(Crowd, TwoStreamsThatWereHeldUpAtAGateGetThroughOnceItIsFree) {
  WalkMesh mesh;
  // The two blocks leave an opening from z = -0.5 to 0.5, which the two guards fill until they are
  // removed.
  mesh.Lay({{Hull{Vec3(0), {20, 0, 10}}}}, {{Hull{{0, 0, 5.5f}, {0.5f, 1, 5}}}, {Hull{{0, 0, -5.5f}, {0.5f, 1, 5}}}});
  const Gait firm{.priority = 20}, gait{.speed = 3, .stoppingDistance = 4};
  for (int seed = 1; seed <= 4; ++seed) {
    Dice dice(seed);
    Crowd crowd(mesh);
    std::deque<Walker> guards, streams;
    for (const float z : {-0.2f, 0.2f}) guards.emplace_back(crowd, firm).PutAt({0, 0, z});
    for (int i = 0; i < 30; ++i) {
      const float side = i % 2 ? 1 : -1;
      const Vec3 place{side * dice.Float(2, 7), 0, dice.Float(-3, 3)};
      streams.emplace_back(crowd, gait).PutAt(place);
      streams.back().SetDestination({side * -18, 0, place.z});
    }
    for (int frame = 0; frame < 60 * 4; ++frame) crowd.Step(kFrameSeconds);
    // Destroying the guards takes them out of the crowd and frees the gate, after four seconds in
    // which both streams have jammed against it.
    guards.clear();
    // Each one starts on the side away from his destination, so the product of the two x values is
    // negative until he has crossed the middle.
    const auto isThrough = [](Walker& one) { return one.Place().x * one.Destination()->x > 0; };
    for (int frame = 0; frame < 60 * 20 && !std::ranges::all_of(streams, isThrough); ++frame) crowd.Step(kFrameSeconds);
    EXPECT_EQ(std::ranges::count_if(streams, isThrough), 30) << "seed " << seed;
  }
}

TEST(Crowd, TwoWhoTouchShouldersDoNotCreep) {
  WalkMesh mesh;
  mesh.Lay({{Hull{Vec3(0), {20, 0, 4}}}}, {});
  const Gait gait{.speed = 2.5f};
  Crowd crowd(mesh);
  std::deque<Walker> pair;
  for (const Vec3 place : {Vec3(0, 0, 0), Vec3(0.04f, 0, 0.45f)}) {
    pair.emplace_back(crowd, gait).PutAt(place);
    pair.back().SetDestination({18, 0, place.z});
    pair.back().SetVelocity(kRight * gait.speed / 4.f);
  }
  for (int frame = 0; frame < 60 * 2; ++frame) crowd.Step(kFrameSeconds);
  // Two seconds at 2.5 make 5 units. Starting at a quarter of the speed may cost up to 0.7 of
  // that, and more would mean that the two hold each other back.
  for (const Walker& one : pair) EXPECT_GT(one.Place().x, 4.3f);
}

// Presses on a closed row of standers; the first one is at its very front.
struct Throng {
  explicit Throng(float speed) : gait{.speed = speed} {
    mesh.Lay({{Hull{Vec3(0), {20, 0, 4}}}}, {});
    // Twenty-one standers, 0.4 apart, span the whole width from z = -4 to 4 and leave no gap to
    // slip through.
    for (int i = -10; i <= 10; ++i) front.emplace_back(crowd, firm).PutAt({0, 0, 0.4f * i});
    Dice dice(1);
    for (int i = 0; i < 120; ++i) {
      const Vec3 place = i == 0 ? Vec3(-0.6f, 0, 0) : Vec3{dice.Float(-9, -1), 0, dice.Float(-4, 4)};
      walkers.emplace_back(crowd, gait).PutAt(place);
      walkers.back().SetDestination({5, 0, place.z});
    }
  }

  // The order of these members matters: the crowd is built on the mesh, and the walkers, declared
  // last, are destroyed before the crowd they belong to.
  WalkMesh mesh;
  Crowd crowd{mesh};
  const Gait firm{.priority = 20}, gait;
  std::deque<Walker> front, walkers;
};

TEST(Crowd, AThrongNeitherTremblesNorLeaksThroughAFrontInLongSteps) {
  Throng throng(3.8f);
  int reversals = 0;
  std::vector<Vec3> before(throng.walkers.size(), Vec3(0));
  for (int frame = 0; frame < 30 * 20; ++frame) {
    // Steps of double length make the walkers push deeper into each other between two corrections,
    // which is the harder case.
    throng.crowd.Step(2 * kFrameSeconds);
    for (size_t i = 0; i < before.size(); ++i) {
      const Vec3 velocity = throng.walkers[i].Velocity();
      // Counts a walker whose velocity turned against that of the step before. The product must
      // fall below -1, so slow shivering is not counted, and the zero vectors at the start count
      // nothing. The limit of 2000 is under 3 percent of the 72000 comparisons.
      reversals += glm::dot(std::exchange(before[i], velocity), velocity) < -1;
    }
  }
  EXPECT_LT(reversals, 2000);
  for (const Walker& walker : throng.walkers) EXPECT_LT(walker.Place().x, 0);
}

TEST(Crowd, OneWhoIsCalledBackGetsOutOfAThrongThatPressesForward) {
  Throng throng(3);
  // Gives the throng four seconds to close up behind its first walker, who must then make his way
  // back against all the others.
  for (int frame = 0; frame < 60 * 4; ++frame) throng.crowd.Step(kFrameSeconds);
  Walker& recalled = throng.walkers.front();
  recalled.SetDestination({-12, 0, 0});
  for (int frame = 0; frame < 60 * 15 && recalled.Place().x > -8; ++frame) throng.crowd.Step(kFrameSeconds);
  EXPECT_LE(recalled.Place().x, -8);
}

TEST(Crowd, ARankThatKeepsToTheRearOpensOnlyForItsOwnParty) {
  for (const int party : {0, 1}) {
    WalkMesh mesh;
    mesh.Lay({{Hull{Vec3(0), {20, 0, 1}}}}, {});
    Crowd crowd(mesh);
    const Gait rear{.priority = 20, .keepsToTheRear = true}, gait{.party = party};
    std::deque<Walker> rank;
    for (int i = -2; i <= 2; ++i) rank.emplace_back(crowd, rear).PutAt({0, 0, 0.5f * i});
    Walker walker(crowd, gait);
    walker.PutAt({-3, 0, 0.1f});
    walker.SetDestination({5, 0, 0});
    for (int frame = 0; frame < 60 * 4; ++frame) crowd.Step(kFrameSeconds);
    // One check for both rounds: a walker of the rank's own party has to be past x = 4, and one of
    // another party must not be. In either case the standers end near their places.
    EXPECT_EQ(walker.Place().x > 4, party == rear.party);
    for (const Walker& stander : rank) EXPECT_NEAR(stander.Place().x, 0, 0.6f);
  }
}

// In a lane one agent wide, five want to get past one who stands.
class Queue : public testing::Test {
 protected:
  Queue() {
    mesh_.Lay({{Hull{Vec3(0), {20, 0, 0.125f}}}}, {});
    stander_.emplace(crowd_, firm_).PutAt(Vec3(0));
    for (int i = 1; i <= 5; ++i) {
      // The first in the queue stands nearest to the stander, the fifth at x = -3.5. The lane is
      // too narrow for anyone to pass.
      queue_.emplace_back(crowd_, gait_).PutAt({-0.7f * i, 0, 0});
      queue_.back().SetDestination({10, 0, 0});
    }
    Run(3);
    // Each tries again now and then.
    for (int frame = 0; frame < 600 && Waiting() < 5; ++frame) crowd_.Step(kFrameSeconds);
  }
  void Run(float seconds) {
    for (int frame = 0; frame < seconds / kFrameSeconds; ++frame) crowd_.Step(kFrameSeconds);
  }
  // Somebody who waits is taken out of Detour's walking state, so any other state counts as
  // waiting.
  static bool Waits(const Walker& walker) { return walker.InLibrary().state != DT_CROWDAGENT_STATE_WALKING; }
  int Waiting() const { return std::ranges::count_if(queue_, Waits); }

  WalkMesh mesh_;
  Crowd crowd_{mesh_};
  const Gait firm_{.priority = 20}, gait_;
  std::optional<Walker> stander_;
  std::deque<Walker> queue_;
};

TEST_F(Queue, ThoseWhoAreHeldUpWaitMostOfTheTime) {
  int waiting = 0;
  for (int frame = 0; frame < 300; ++frame) {
    crowd_.Step(kFrameSeconds);
    waiting += Waiting();
  }
  // Five walkers over 300 frames give 1500 samples, of which more than 900 must be waiting. The
  // rest is left for their attempts to go on.
  EXPECT_GT(waiting, 300 * 5 * 0.6);
  EXPECT_LT(queue_[0].Place().x, 0);
}

TEST_F(Queue, TheFirstMovesUpAtOnceAndTheOthersFollow) {
  // Removes the stander from the crowd, which must rouse the first in the queue without waiting
  // for his next attempt.
  stander_.reset();
  const float first = queue_.front().Place().x, last = queue_.back().Place().x;
  Run(0.2f);
  EXPECT_GT(queue_.front().Place().x, first + 0.3f);
  Run(0.6f);
  EXPECT_GT(queue_.back().Place().x, last + 0.3f);
}

TEST_F(Queue, WhoIsSentElsewhereGoesAtOnce) {
  Walker& last = queue_.back();
  const float from = last.Place().x;
  last.SetDestination({-10, 0, 0});
  Run(0.2f);
  EXPECT_LT(last.Place().x, from - 0.3f);
}

TEST_F(Queue, WhoWaitsStillGivesWay) {
  Walker intruder(crowd_, firm_);
  intruder.PutAt(queue_.back().Place() + kRight * 0.1f);
  Run(0.1f);
  // The intruder was put 0.1 away and does not yield, so the distance can only grow this fast if
  // the waiting walker is pushed.
  EXPECT_GT(glm::distance(intruder.Place(), queue_.back().Place()), 0.4f);
}

TEST_F(Queue, NobodyWaitsForThoseWhoMustGiveWayToHim) {
  Walker officer(crowd_, firm_);
  officer.PutAt(queue_.back().Place() - kRight * 0.6f);
  officer.SetDestination({10, 0, 0});
  Run(0.05f);
  EXPECT_FALSE(Waits(queue_.back())) << "he is roused before he is pushed";
  for (int frame = 0; frame < 180; ++frame) {
    crowd_.Step(kFrameSeconds);
    ASSERT_FALSE(Waits(officer));
  }
}

TEST_F(Yard, AnAgentWalksRoundTheWallAtItsSpeedAndNeverTurns) {
  const auto agent = Put(kWest);
  agent->baseOffset = 1;
  EXPECT_TRUE(agent->SetDestination(kEast));
  EXPECT_TRUE(agent->IsPathPending());
  RunFrames();
  EXPECT_FALSE(agent->IsPathPending());
  EXPECT_EQ(agent->Path(), PathState::Complete);
  // The way round the wall is about 29 long and takes some 7.3 s at speed 4, so 7 s must be too
  // short and 8.5 s enough. The base offset of 1 lifts the object above its place on the mesh.
  EXPECT_FALSE(Reaches(agent, kEast + kUp, 7));
  EXPECT_TRUE(Reaches(agent, kEast + kUp, 1.5f));
  EXPECT_EQ(agent->Owner().Rotation(), kUnturned);
  // A refused destination leaves the earlier one in force.
  EXPECT_FALSE(agent->SetDestination({90, 0, 0}));
  EXPECT_EQ(agent->Destination(), kEast);
}

TEST_F(Yard, AllWhoAskEachFrameHaveWholePathsAfterOneTurnWithoutTime) {
  std::vector<Ref<Agent>> agents;
  for (int i = 0; i < 40; ++i) agents.push_back(Put({-10 - i % 5, 0, i / 5}));
  Clock::SetScale(0);
  for (const auto& agent : agents) agent->SetDestination(kEast);
  RunFrames();
  for (const auto& agent : agents) {
    EXPECT_EQ(agent->Path(), PathState::Complete);
    // Small shifts of the goal keep the path, larger ones ask for a new one. The second goal is
    // only 0.2 from the first, so the shift is measured from the goal the path was planned for,
    // and many small steps cannot add up unnoticed.
    agent->SetDestination(kEast + kRight * 0.4f);
    EXPECT_FALSE(agent->IsPathPending());
    agent->SetDestination(kEast + kRight * 0.6f);
    EXPECT_TRUE(agent->IsPathPending());
  }
  EXPECT_EQ(At(agents[0]), kWest);
  Clock::SetScale(2);
  EXPECT_TRUE(RunUntil([&] {
    // Asking for the same place in each frame must neither restart the planning nor hold anybody
    // up.
    for (const auto& agent : agents) agent->SetDestination(kEast);
    return std::ranges::all_of(agents, [](const auto& agent) { return At(agent).x > 3; });
  }));
}

TEST_F(Yard, StoppingKeepsThePathAndASmallChangeOfDestinationCounts) {
  const auto agent = Put(kWest);
  agent->SetStopped(true);
  agent->SetDestination({-5, 0, 0});
  RunSeconds(1);
  EXPECT_EQ(At(agent), kWest);
  agent->SetStopped(false);
  RunSeconds(0.5f);
  EXPECT_NEAR(agent->Velocity().x, 4, 0.4f);
  agent->SetStopped(true);
  // Without speed left over the agent stands still from this moment, so its place can be compared
  // exactly.
  agent->SetVelocity(Vec3(0));
  const Vec3 stop = At(agent);
  RunSeconds(1);
  EXPECT_EQ(At(agent), stop);
  agent->SetStopped(false);
  EXPECT_TRUE(Reaches(agent, {-5, 0, 0}, 2));
  RunSeconds(1);
  // A shift of 0.3 is too small for a new plan in the test above, yet the agent still has to
  // arrive within 0.05 of the new place.
  agent->SetDestination({-5, 0, 0.3f});
  EXPECT_TRUE(Reaches(agent, {-5, 0, 0.3f}, 1));
  agent->stoppingDistance = 2;
  agent->SetDestination(kWest);
  RunSeconds(3);
  // Coming from x = -5 it halts 2 short of x = -10.
  EXPECT_NEAR(At(agent).x, -8, 0.3f);
}

TEST_F(Yard, LongFramesDoNotOvershoot) {
  const auto agent = Put(kWest);
  agent->speed = 9;
  agent->SetDestination(kEast);
  // One frame now covers as much way as one at speed 270 would at normal scale, far more than the
  // distance within which the agent has to stop.
  Clock::SetScale(30);
  RunFrames(30);
  EXPECT_LT(glm::distance(At(agent), kEast), 0.1f);
}

TEST_F(Yard, DisabledOrOffTheMeshOnlyWarpActs) {
  const auto agent = Put({40, 0, 0});
  EXPECT_FALSE(agent->IsOnMesh() || agent->SetDestination(kEast));
  RunFrames();
  EXPECT_EQ(At(agent), Vec3(40, 0, 0));
  EXPECT_TRUE(agent->Warp({21, 0, 0}));
  EXPECT_EQ(At(agent), Vec3(20, 0, 0));
  agent->SetDestination(kEast);
  agent->Warp(kWest);
  EXPECT_FALSE(agent->HasPath() || agent->IsPathPending());
  agent->SetDestination(kEast);
  agent->SetEnabled(false);
  // The second call runs only because the first returns false. Warp reports false here but still
  // sets the exact place, without drawing it to the mesh.
  EXPECT_FALSE(agent->SetDestination(kEast) || agent->Warp({0, 3, 0}));
  RunFrames(5);
  EXPECT_EQ(At(agent), Vec3(0, 3, 0));
}

TEST_F(Yard, MovedByCodeItGoesOnFromThere) {
  const auto agent = Put(kWest);
  agent->SetDestination(kEast);
  RunSeconds(0.5f);
  agent->Owner().SetPosition({5, 0, 0});
  RunFrames();
  EXPECT_NEAR(At(agent).x, 5, 0.1f);
  EXPECT_TRUE(Reaches(agent, kEast, 2));
  // The collider has to come along and be found once, at the new place only.
  EXPECT_EQ(std::ssize(FindOverlaps(kEast, 0.1f)), 1);
}

TEST_F(Yard, ItPlansAnewByItselfWhenAnObstacleGoes) {
  Show("Gate", true);
  const auto agent = Put(kWest), dull = Put({-10, 0, 3});
  dull->replans = false;
  agent->SetDestination(kEast);
  dull->SetDestination(kEast);
  RunSeconds(5);
  EXPECT_EQ(agent->Path(), PathState::Partial);
  Show("Wall", false);
  EXPECT_TRUE(Reaches(agent, kEast, 5));
  // Without leave to plan anew, the other agent ends up with no path at all and does not profit
  // from the open way.
  EXPECT_FALSE(dull->HasPath());
}

TEST_F(Yard, WhoGivesWayDependsOnPriorityAndFlyersPassThrough) {
  const struct {
    int priority;
    AreaMask areas;
    bool pushed, met;
  } cases[] = {{20, kWalkingArea, false, true}, {50, kWalkingArea, true, true}, {50, kFlyingArea, false, false}};
  for (const auto& [priority, areas, pushed, met] : cases) {
    SCOPED_TRACE(priority + areas);
    const auto stander = Put(kWest), walker = Put({-13, 0, 0.1f});
    stander->priority = priority;
    stander->areas = areas;
    // Without avoidance the walker runs straight into the stander, so only pushing and priority
    // decide who yields. His line passes 0.1 beside the stander's centre, and the nearest distance
    // shows whether the two met as bodies.
    walker->avoidance = Avoidance::Off;
    walker->SetDestination({-6, 0, 0.1f});
    float nearest = 9;
    EXPECT_TRUE(RunUntil([&] {
      nearest = std::min(nearest, glm::distance(At(stander), At(walker)));
      return At(walker).x > -6.1f;
    }));
    EXPECT_EQ(glm::distance(At(stander), kWest) > 0.001f, pushed);
    EXPECT_EQ(nearest > 0.45f, met);
    Destroy(stander->Owner());
    Destroy(walker->Owner());
  }
}

TEST_F(Yard, TwoWhoMeetHeadOnPassEachOther) {
  const auto a = Put({5, 0, 0}), b = Put({15, 0, 0});
  a->SetDestination({15, 0, 0});
  b->SetDestination({5, 0, 0});
  // The way of 10 takes 2.5 s at speed 4, so there is time to step aside but not to stand and
  // block each other.
  EXPECT_TRUE(Reaches(a, {15, 0, 0}, 4));
  EXPECT_TRUE(Reaches(b, {5, 0, 0}, 1));
}

}  // namespace
}  // namespace ember
