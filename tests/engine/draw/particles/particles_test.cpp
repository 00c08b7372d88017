/*
 * Checks how long particle effects live, when they play and where their particles are painted.
 * MakeEffect builds an object with an effect, sets it up and only then brings it to life; time
 * moves through RunSeconds or a direct Advance. Painted turns the live particles into quads, so
 * the tests can count them or read their corners. Playing, stopping and asking for life on an
 * effect also take in the effects below it.
 */
#include "engine/draw/particles/particles.h"

#include <gmock/gmock.h>

#include "engine/base/random.h"
#include "engine/time/clock.h"
#include "tests/support/support.h"

namespace ember {
namespace {

const SpriteData kSpark{.name = "spark", .source = {{0, 0}, {8, 4}}, .size = {8, 4}};

Ref<Particles> MakeEffect(Ref<Object> parent, const std::function<void(Particles&)>& setUp) {
  const Ref<Object> object = Object::Make("effect", parent);
  Particles& effect = object->Attach<Particles>();
  effect.sprite = &kSpark;
  // Has to run before BringToLife, because an effect may begin to play as soon as it is shown and
  // would do so with the default values.
  setUp(effect);
  BringToLife({object});
  return effect;
}

std::vector<Quad> Painted(const Particles& effect) {
  Paint paint;
  paint.SetClip({{0, 0}, {1920, 1080}});
  // One unit of the effect is 10 pixels, with its origin at (500, 500).
  effect.Draw(paint, {{500, 500}, {10, 0}, {0, 10}}, 1);
  return paint.Quads();
}

TEST(Particles, AStoppedEffectLivesUntilItsLastParticleIsGone) {
  const Ref<Particles> root = MakeEffect({}, [](Particles& p) { p.burst = 1, p.life = Vec2(0.1f); });
  const Ref<Particles> stream = MakeEffect(root->Owner(), [](Particles& p) { p.rate = 10, p.loop = true; });
  // A hidden effect below the root must not keep the whole alive.
  MakeEffect(root->Owner(), [](Particles& p) { p.rate = 10, p.loop = true; })->Owner().SetActive(false);
  root->Play();
  // Ten particles a second that live for one second settle at 10. The extra 0.05 keeps the count
  // away from the moments at which particles come and go; half a second after the stop 5 are left,
  // and after 1.05 none.
  RunSeconds(5.05f);
  EXPECT_EQ(Painted(*stream).size(), 10u);
  root->Stop();
  RunSeconds(0.5f);
  EXPECT_EQ(Painted(*stream).size(), 5u);
  EXPECT_TRUE(root->IsAnyAlive());
  RunSeconds(0.55f);
  EXPECT_FALSE(root->IsAnyAlive());
  root->Play();
  EXPECT_TRUE(root->IsAnyAlive());
}

TEST(Particles, LifetimeIsSettableAndCountsOnTheObjectsClock) {
  const Ref<Object> canvas = Object::Make("canvas");
  canvas->MarkAsCanvas();
  const auto burst = [](Particles& p) { p.burst = 3, p.SetLifetime(2); };
  const Ref<Particles> inWorld = MakeEffect({}, burst), onCanvas = MakeEffect(canvas, burst);
  // Stops the game's time. Effects on a canvas go on regardless, so a life of 2 ends between 1.9
  // and 2.1 there and not at all in the world.
  Clock::SetScale(0);
  RunSeconds(1.9f);
  EXPECT_TRUE(onCanvas->IsAnyAlive());
  RunSeconds(0.2f);
  EXPECT_FALSE(onCanvas->IsAnyAlive());
  EXPECT_TRUE(inWorld->IsAnyAlive());
}

TEST(Particles, HidingEndsThemAndShowingPlaysOnlyThoseThatAskForIt) {
  const Ref<Particles> eager = MakeEffect({}, [](Particles& p) { p.burst = 1; });
  const Ref<Particles> waiting = MakeEffect({}, [](Particles& p) { p.burst = 1, p.playOnShow = false; });
  for (const Ref<Particles>& effect : {eager, waiting}) {
    // Plays both by hand, so that hiding has something to end in the one that does not start by
    // itself.
    effect->Play();
    effect->Owner().SetActive(false);
    EXPECT_FALSE(effect->IsAnyAlive());
    effect->Owner().SetActive(true);
  }
  EXPECT_TRUE(eager->IsAnyAlive());
  EXPECT_FALSE(waiting->IsAnyAlive());
}

TEST(Particles, FlyFallAndShrinkWithoutTouchingTheGamesLuck) {
  SeedRandom(7);
  const int draw = RandomInt(0, 1'000'000);
  // Seeding again rewinds the game's random numbers. If the effect drew from them, the number at
  // the end would differ from draw.
  SeedRandom(7);
  const Ref<Particles> effect = MakeEffect({}, [](Particles& p) {
    p.burst = 1, p.life = Vec2(2), p.direction = 0, p.spread = 0, p.speed = Vec2(3), p.gravity = 4, p.size = {4, 0};
  });
  effect->Advance(1);
  const Quad quad = Painted(*effect).at(0);
  // After 1 second the particle is 3 to the right and 4 / 2 = 2 down, so its centre is at (530,
  // 480). Halfway through its life of 2 the size is 2, and the 8 by 4 sprite makes that 20 by 10
  // pixels.
  EXPECT_EQ(quad.corners[0], Vec2(520, 475));
  EXPECT_EQ(quad.corners[2], Vec2(540, 485));
  EXPECT_EQ(RandomInt(0, 1'000'000), draw);
}

TEST(EffectLife, CountsFromTheFirstShowing) {
  const Ref<Object> effect = Object::Make("effect");
  effect->SetActive(false);
  effect->Add<EffectLife>()->seconds = 0.5f;
  // A whole second passes while hidden, twice the lifetime; counting starts only when the object
  // is shown.
  RunSeconds(1);
  effect->SetActive(true);
  RunSeconds(0.4f);
  EXPECT_TRUE(effect);
  RunSeconds(0.2f);
  EXPECT_FALSE(effect);
}

}  // namespace
}  // namespace ember
