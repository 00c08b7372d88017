/*
 * Tests collision shapes from the bare geometry up to contact messages between objects. Touch and
 * FirstTouch are checked on hulls alone, and then rays, overlap queries and contacts on colliders
 * that Put places in a scene. Queries answer for the present moment, without a frame in between,
 * while contacts are found when frames run and are told to the Ear components, which note the
 * names they hear. Several tests compare names in order, because hits along a way come by distance
 * and overlaps by age.
 */
#include <gmock/gmock.h>

#include "engine/base/random.h"
#include "engine/space/queries.h"
#include "tests/support/support.h"

namespace ember {
namespace {

using testing::ElementsAre;
using testing::HasSubstr;
using testing::IsEmpty;
using Names = std::vector<std::string>;

constexpr Solid kBall{};
constexpr Solid kCube{.form = SolidForm::Box};
constexpr Solid kPost{.form = SolidForm::Capsule};

Ref<Collider> Put(std::string name, Vec3 place, const Solid& solid = kBall) {
  const Ref<Object> object = Object::Make(std::move(name));
  const Ref<Collider> collider = object->Add<Collider>();
  collider->SetSolid(solid);
  object->SetPosition(place);
  return collider;
}

Names NamesOf(const auto& hits) {
  Names names;
  for (const ColliderHit& hit : hits) names.push_back(hit.collider->Owner().Name());
  return names;
}

TEST(Hull, EveryPairOfFormsTouchesAtItsTrueDistance) {
  const Hull ball = Hull::Sphere(Vec3(0), 0.5f), cube{Vec3(0), Vec3(1)}, post{Vec3(0), kUp * 2.f, 0.5f};
  // Takes the hull by value, so the turned copy is returned and the original stays as it was.
  const auto turned = [](Hull hull, Vec3 angles) { return hull.axes = glm::mat3_cast(RotationOf(angles)), hull; };
  const float diagonal = std::sqrt(2.f);
  // The distance is the one between the centres along x at which the two just touch. A post lying
  // along x reaches 2 + 0.5 and the ball 0.5, which makes 3.
  const struct {
    Hull standing, moving;
    float distance;
  } cases[] = {
      {ball, ball, 1},
      {ball, cube, 1.5f},
      {post, post, 1},
      {post, turned(post, {90, 0, 0}), 1},
      {ball, turned(post, {0, 0, 90}), 3},
      {turned(cube, {0, 45, 0}), post, diagonal + 0.5f},
      {cube, cube, 2},
      {turned(cube, {0, 45, 0}), turned(cube, {0, 0, 45}), 2 * diagonal},  // edge across edge
      {Hull{Vec3(0), {1, 9, 9}}, turned(cube, {0, 45, 0}), 1 + diagonal},
  };
  for (auto [standing, moving, distance] : cases) {
    SCOPED_TRACE(distance);
    moving.center.x = distance - 0.01f;
    EXPECT_TRUE(Touch(standing, moving) && Touch(moving, standing));
    moving.center.x = distance + 0.01f;
    EXPECT_FALSE(Touch(standing, moving) || Touch(moving, standing));
    moving.center.x = 10;
    // The hull moves from x = 10 over a way of -20, and the result is the part of the way covered
    // at first touch: for two balls (10 - 1) / 20 = 0.45. A miss gives -1 and fails.
    EXPECT_NEAR(FirstTouch(moving, {-20, 0, 0}, standing).value_or(-1), (10 - distance) / 20, 1e-4);
  }
}

TEST(Hull, ASweepFindsWhatSmallStepsFind) {
  Dice dice(5);
  const auto vector = [&](float least, float most) {
    return Vec3{dice.Float(least, most), dice.Float(least, most), dice.Float(least, most)};
  };
  const auto hull = [&](int form) {
    // Form 0 has no extent besides its radius and is a ball, form 1 extends along one axis and is
    // a capsule, and form 2 is a box without rounding.
    const Vec3 half = vector(0.2f, 1) * std::array{Vec3(0), kUp, Vec3(1)}[form];
    return Hull{vector(-2, 2), half, form == 2 ? 0 : 0.4f, glm::mat3_cast(RotationOf(vector(0, 360)))};
  };
  for (int round = 0; round < 200; ++round) {
    // The two indices run through all nine pairs of forms in every nine rounds.
    const Hull standing = hull(round % 3), start = hull(round / 3 % 3);
    // Twice the way between the centres, plus some scatter, leads the moving hull near or through
    // the standing one at about half way, so most rounds have a chance to hit.
    const Vec3 way = vector(-1.5f, 1.5f) + (standing.center - start.center) * 2.f;
    const auto at = [&](float part) { return Hull{start.center + way * part, start.half, start.radius, start.axes}; };
    const std::optional<float> first = FirstTouch(start, way, standing);
    if (first) EXPECT_TRUE(Touch(at(*first), standing)) << round;
    // Up to just before the reported touch, or along nearly the whole way if none is reported, no
    // small step may find one. The margin of 0.01 allows for rounding.
    for (float part = 0; part < first.value_or(1) - 0.01f; part += 0.04f)
      ASSERT_FALSE(Touch(at(part), standing)) << round;
  }
}

TEST(Ray, MeetsAPlaneUnlessItIsParallelOrBehind) {
  // The outer brackets are needed, since the macro would take the commas within the braces for
  // separators of its arguments.
  EXPECT_EQ((Ray{{1, 5, 0}, -kUp}.OnPlane({0, 2, 0})), Vec3(1, 2, 0));
  EXPECT_FALSE((Ray{{1, 5, 0}, kRight}.OnPlane(Vec3(0))));
  EXPECT_FALSE((Ray{{1, 5, 0}, kUp}.OnPlane(Vec3(0))));
}

TEST(Ray, HitsNearestFirstWithinLengthAndFilter) {
  const auto far = Put("far", {0, 0, 20}, kCube), middle = Put("middle", {0, 0.4f, 10}, kPost);
  const auto near = Put("near", {0, 0, 5}), around = Put("around", Vec3(0)), aside = Put("aside", {0.6f, 0, 7});
  far->Owner().SetLayer(13);
  far->Owner().SetLocalScale(Vec3(4));
  near->SetTrigger(true);
  const Ray ray;
  EXPECT_THAT(NamesOf(AllHits(ray, INFINITY)), ElementsAre("near", "middle", "far"));
  // The cube is scaled by 4, so its front face is at z = 20 - 2 = 18, just beyond this length.
  EXPECT_THAT(NamesOf(AllHits(ray, 17.9f)), ElementsAre("near", "middle"));
  EXPECT_NEAR(NearestHit(ray, 100)->distance, 4.5f, 1e-3);
  EXPECT_EQ(NearestHit(ray, 100, {.skipTriggers = true})->collider, middle);
  // The filter is a bit mask: 8192 is 1 shifted by 13, the layer given to the far cube.
  EXPECT_NEAR(NearestHit(ray, 100, {.layers = 8192})->point.z, 18, 1e-3);
  EXPECT_TRUE(HitOn(*far, ray, 100));
  // One ball lies 0.6 beside the ray with a radius of 0.5. The other encloses the ray's start and
  // does not count as hit either.
  EXPECT_FALSE(HitOn(*aside, ray, 100) || HitOn(*around, ray, 100));
  far->SetEnabled(false);
  EXPECT_FALSE(HitOn(*far, ray, 100));
}

TEST(Overlap, ListsOldestFirstAndSeesThisMoment) {
  const auto a = Put("a", {3.4f, 0, 0}), b = Put("b", {1, 0, 0}, kCube), c = Put("c", {0, 3.9f, 0}, kPost);
  const auto found = [](std::string_view tag = {}) { return NamesOf(FindOverlaps(Vec3(0), 3, {.tag = tag})); };
  EXPECT_THAT(found(), ElementsAre("a", "b", "c"));
  a->Owner().SetActive(false);
  EXPECT_THAT(found(), ElementsAre("b", "c"));
  a->Owner().SetActive(true);
  EXPECT_THAT(found(), ElementsAre("a", "b", "c"));

  c->Owner().SetTag("Red");
  EXPECT_THAT(found("Red"), ElementsAre("c"));
  EXPECT_THAT(found("Blue"), IsEmpty());
  const Ref<Object> cart = Object::Make("cart");
  a->Owner().SetParent(cart);
  EXPECT_THAT(found(), ElementsAre("a", "b", "c"));
  // Moves the first ball along with its parent, from 3.4 to 3.6, beyond the 3 + 0.5 at which it
  // still touches. No frame runs in between, so the query must see the move at once.
  cart->SetPosition({0.2f, 0, 0});
  Destroy(b->Owner());
  EXPECT_THAT(found(), ElementsAre("c"));
}

struct LastLook : Component {
  // Takes its look from within the callback, the earliest moment at which other code could still
  // find a collider that is on its way out.
  void OnDisabled() override { *seen = NamesOf(FindOverlaps(Vec3(0), 3)); }
  Names* seen = nullptr;
};

TEST(Overlap, WhatIsHiddenOrDestroyedIsGoneBeforeTheFirstCallback) {
  Names seen;
  Put("other", Vec3(0));
  const Ref<Object> cart = Object::Make("cart");
  cart->Add<LastLook>()->seen = &seen;
  Put("load", Vec3(0))->Owner().SetParent(cart);
  for (const bool destroy : {false, true}) {
    cart->SetActive(true);
    EXPECT_THAT(NamesOf(FindOverlaps(Vec3(0), 3)), ElementsAre("other", "load"));
    destroy ? Destroy(cart) : cart->SetActive(false);
    EXPECT_THAT(seen, ElementsAre("other")) << destroy;
  }
}

struct Ear : Component, ContactListener {
  void OnContact(Collider& other) override {
    heard.push_back(other.Owner().Name());
    // Runs after the name is noted, so it can read the list, and it may destroy the object that is
    // being told.
    if (then) then();
  }
  Names heard;
  std::function<void()> then;
};

TEST(Overlap, AHitBringsItsSubject) {
  const auto collider = Put("a", {1, 0, 0});
  EXPECT_FALSE(FindOverlaps(Vec3(0), 3).at(0).Subject<Ear>());
  const Ref<Ear> ear = collider->Owner().Add<Ear>();
  collider->SetSubject(ear);
  const ColliderHit hit = FindOverlaps(Vec3(0), 3).at(0);
  EXPECT_EQ(hit.Subject<Ear>(), ear);
  EXPECT_EQ(hit.place, Vec3(1, 0, 0));
}

Ref<Ear> Listening(std::string name, Vec3 place, std::string_view layer, bool trigger, bool body) {
  const Ref<Collider> collider = Put(std::move(name), place);
  collider->SetTrigger(trigger);
  collider->SetBody(body);
  collider->Owner().SetLayer(Layers().Number(layer));
  return collider->Owner().Add<Ear>();
}

TEST(Contact, NeedsATriggerABodyAndLayersThatMeet) {
  const struct {
    const char *first, *second;
    bool trigger, body, told;
  } cases[] = {
      {"Default", "Default", true, true, true},  {"Default", "Default", false, true, false},
      {"Default", "Ground", true, false, false}, {"Shot", "Hero", true, true, true},
      {"Shot", "Shot", true, true, false},       {"Default", "Shot", true, true, false},
  };
  for (const auto& [first, second, trigger, body, told] : cases) {
    const auto a = Listening("a", Vec3(0), first, trigger, false), b = Listening("b", kRight, second, false, body);
    // This switches off the listener and not its collider. It is told all the same.
    b->SetEnabled(false);
    RunFrames(3);
    // Builds a list with one name or none, as told is 1 or 0. After three frames of touching, one
    // entry also shows that a lasting contact is not told again.
    EXPECT_EQ(a->heard, Names(told, "b")) << first << second;
    EXPECT_EQ(b->heard, Names(told, "a")) << first << second;
    Destroy(a->Owner());
    Destroy(b->Owner());
  }
}

TEST(Contact, IsToldAgainOnlyAfterPartingOrHiding) {
  const auto area = Listening("area", Vec3(0), "FieldObject", true, false);
  Object& unit = Listening("unit", {5, 0, 0}, "Unit", false, true)->Owner();
  // The second number is the total heard so far. Moving within the area, leaving it and staying
  // outside add nothing, and only the return to x = 0 makes it 2.
  for (const auto& [x, told] : {std::pair(5.f, 0), {0.9f, 1}, {-0.5f, 1}, {-3.f, 1}, {-3.f, 1}, {0.f, 2}}) {
    unit.SetPosition({x, 0, 0});
    RunFrames();
    EXPECT_EQ(std::ssize(area->heard), told) << x;
  }
  // Hiding and showing between two frames ends the old contact, so the unit is told of again
  // although it never moved.
  unit.SetActive(false);
  unit.SetActive(true);
  RunFrames();
  EXPECT_EQ(std::ssize(area->heard), 3);
}

TEST(Contact, AFastShotMeetsEverybodyInTheOrderOfItsWay) {
  for (const int x : {9, 3, 6}) Listening(std::to_string(x), {x, 0, 0}, "Unit", false, true);
  Listening("aside", {5, 0, 1.1f}, "Unit", false, true);
  const auto shot = Listening("shot", Vec3(0), "Shot", true, true);
  RunFrames();
  shot->Owner().SetPosition({20, 0, 0});
  RunFrames();
  // The shot jumps over all of them in one frame, so the way between is searched. The order is
  // that of distance, not of making, and the one aside is missed because 1.1 exceeds the two radii
  // of 0.5.
  EXPECT_THAT(shot->heard, ElementsAre("3", "6", "9"));

  shot->Owner().SetPosition(Vec3(0));
  // Without this the jump back would count as a way and meet the same three again.
  shot->Owner().Get<Collider>()->ForgetWay();
  RunFrames();
  EXPECT_EQ(std::ssize(shot->heard), 3);
}

TEST(Contact, AShotThatEndsAtItsFirstHitReachesNoSecond) {
  const auto shot = Listening("shot", Vec3(0), "Shot", true, true);
  const auto second = Listening("second", {6, 0, 0}, "Unit", false, true);
  Listening("first", {3, 0, 0}, "Unit", false, true);
  Names heard;
  // The names are copied out first, because the list goes away with the shot. The second target
  // was made before the first, so only the order along the way can spare it.
  shot->then = [&] { heard = shot->heard, Destroy(shot->Owner()); };
  RunFrames();
  shot->Owner().SetPosition({20, 0, 0});
  LogCatcher log;
  RunFrames();
  EXPECT_THAT(heard, ElementsAre("first"));
  EXPECT_THAT(second->heard, IsEmpty());
  EXPECT_THAT(log.Problems(), IsEmpty());
}

TEST(Layers, ABrokenTableNamesLineAndReason) {
  const auto read = [] { LayerTable("<layers>\n<layer number='1' name='A' meets='B'/></layers>"); };
  // The number in the message is the line within the table's text, where the faulty layer stands
  // on the second line.
  EXPECT_THAT(read, testing::ThrowsMessage<std::exception>(HasSubstr("2: no layer is named \"B\"")));
}

}  // namespace
}  // namespace ember
