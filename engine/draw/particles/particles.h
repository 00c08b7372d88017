// A particle effect, in the world or at its place on a canvas. Each particle's path is a formula of its number and its
// age, so a step only counts time, and how long the effect lives does not depend on any drawing.
// Lengths are the object's own units, times seconds, angles degrees from the right, counter-clockwise.
//
//   <Particles sprite="Common[ember]" burst="24" life=".4 .7" speed="2 4" gravity="5" size=".3 0"/>
#pragma once

#include <limits>
#include <optional>

#include "engine/draw/drawable.h"

namespace ember {

// These act on all effects at and below the object, hidden ones included. A hidden one never lives.
void PlayParticles(const Object& root);
void StopEmitting(const Object& root);
bool AnyParticlesAlive(const Object& root);

class Particles : public Drawable {
 public:
  // From the start, with those below it.
  void Play() { PlayParticles(Owner()); }
  // Those that are there live on. With those below it.
  void Stop() { StopEmitting(Owner()); }
  // Whether this one, or one below it, has particles or will have.
  bool IsAnyAlive() const { return AnyParticlesAlive(Owner()); }
  void SetLifetime(float seconds) { life = Vec2(seconds); }

  void Advance(float seconds) { time_ += seconds; }
  void OnEnabled() override;
  void OnDisabled() override;
  void Draw(Paint& paint, const Plane& plane, float alpha) const override;

  void Fields(auto& v) {
    Drawable::Fields(v);
    EMBER_VISIT(v, sprite, glow, playOnShow, delay, burst, rate, duration, loop, life, area, direction, spread, speed,
                drag, gravity, size, vary, spin, aim, endColor, fade);
  }

  Sprite sprite = nullptr;
  bool glow = false;  // adds its light to what lies behind
  bool playOnShow = true;

  float delay = 0;
  int burst = 0;   // at once
  float rate = 0;  // a second, for `duration` or, with `loop`, until it is stopped
  float duration = 1;
  bool loop = false;

  Vec2 life{1};  // least and most, as are speed and spin
  Vec2 area{0};  // half width and height of the ellipse in which they are born
  float direction = 90;
  float spread = 360;
  Vec2 speed{0};
  float drag = 0;     // the speed falls to 1/e in 1/drag seconds
  float gravity = 0;  // downwards
  Vec2 size{1};       // width at birth and at the end
  float vary = 0;     // share by which a particle may be smaller
  Vec2 spin{0};       // a second; one that spins is born at any angle
  bool aim = false;   // the sprite's right side points the way it flies
  std::optional<Color> endColor;
  Vec2 fade{0, 0.4f};  // shares of its life in which it comes and goes

 private:
  friend void PlayParticles(const Object&);
  friend void StopEmitting(const Object&);
  friend bool AnyParticlesAlive(const Object&);
  static constexpr double kNever = std::numeric_limits<double>::infinity();

  void Begin();
  bool Lives() const;
  double StreamEnd() const;
  void DrawParticle(Paint& paint, const Plane& plane, float alpha, int64_t number, float age) const;

  bool playing_ = false;
  int plays_ = 0;
  double time_ = 0;  // since the end of the delay, as is the next
  double stoppedAt_ = kNever;
};

// An effect's own life: destroys the object this long after it was first shown, unless code has done so before.
class EffectLife : public Component {
 public:
  void OnStart() override;

  EMBER_FIELDS(seconds)

  float seconds = 1;
};

}  // namespace ember
