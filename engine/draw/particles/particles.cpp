/*
 * Works out each particle afresh from the effect's clock, so none is stored. Begin sets the clock
 * back, Advance moves it on, and StopEmitting notes when the stream ends. Draw finds the numbers
 * that can be alive at that time and hands them to DrawParticle, which rolls their traits again
 * from the same seed and adds one quad for each that still lives.
 */
#include "engine/draw/particles/particles.h"

#include <algorithm>
#include <cmath>

#include "engine/base/hash.h"
#include "engine/base/random.h"
#include "engine/draw/running_list.h"
#include "engine/object/types.h"
#include "engine/time/delayed.h"
#include "engine/time/frame.h"

namespace ember {
namespace {

const RegisterComponent<Particles> kRegistered("Particles");
const RegisterComponent<EffectLife> kLifeRegistered("EffectLife");
const FrameWork kParticles(Phase::Figures, &RunningList<Particles>::AdvanceAll);

Vec2 Towards(float degrees) { return {std::cos(glm::radians(degrees)), std::sin(glm::radians(degrees))}; }

// 0 at the edge of a life, 1 from `width` on.
float Ramp(float share, float width) { return share < width ? share / width : 1; }

Color Mixed(Color a, Color b, float t) {
  return {glm::mix(a.r, b.r, t), glm::mix(a.g, b.g, t), glm::mix(a.b, b.b, t), glm::mix(a.a, b.a, t)};
}

}  // namespace

void PlayParticles(const Object& root) {
  for (const Ref<Particles>& effect : root.GetAllBelow<Particles>(Hidden::Include)) effect->Begin();
}

// The earliest stop counts, so a second call changes nothing. A stop during the delay is noted as
// a negative time, and Lives then stays false until the next Begin.
void StopEmitting(const Object& root) {
  for (const Ref<Particles>& effect : root.GetAllBelow<Particles>(Hidden::Include)) {
    effect->stoppedAt_ = std::min(effect->stoppedAt_, effect->time_);
  }
}

bool AnyParticlesAlive(const Object& root) {
  return std::ranges::any_of(root.GetAllBelow<Particles>(),
                             [](const Ref<Particles>& effect) { return effect->Lives(); });
}

// The new play count changes the seeds, so a replay rolls other particles. The clock starts at
// minus the delay, and nothing is drawn below 0.
void Particles::Begin() {
  playing_ = IsRunning();
  ++plays_;
  time_ = -delay;
  stoppedAt_ = kNever;
}

double Particles::StreamEnd() const { return rate > 0 ? std::min(stoppedAt_, loop ? kNever : duration) : 0; }

bool Particles::Lives() const { return playing_ && stoppedAt_ >= 0 && time_ < StreamEnd() + std::max(life.x, life.y); }

void Particles::OnEnabled() {
  Drawable::OnEnabled();
  RunningList<Particles>::Enter(*this);
  if (playOnShow) Begin();
}

void Particles::OnDisabled() {
  Drawable::OnDisabled();
  playing_ = false;
}

void Particles::Draw(Paint& paint, const Plane& plane, float alpha) const {
  if (!sprite || time_ < 0 || !Lives()) return;
  const float longest = std::max(life.x, life.y);
  // Negative numbers keep the burst's seeds apart from the stream's, which count from 0.
  for (int i = 0; i < burst && time_ < longest; ++i)
    DrawParticle(paint, plane, alpha, -1 - i, static_cast<float>(time_));
  if (rate <= 0) return;
  const double newest = std::min(time_, StreamEnd());
  // Particle i is born at i / rate. At time 2.03 with rate 10 and lives up to .5, numbers 15 to 20
  // are tried; 15 is .53 old and DrawParticle drops it.
  for (auto i = static_cast<int64_t>(std::max(0.0, time_ - longest) * rate); i <= newest * rate; ++i) {
    DrawParticle(paint, plane, alpha, i, static_cast<float>(time_ - static_cast<double>(i) / rate));
  }
}

void Particles::DrawParticle(Paint& paint, const Plane& plane, float alpha, int64_t number, float age) const {
  const int64_t seed[] = {Id(), plays_, number};
  // The rolls come in a fixed order, one in a statement. A roll added between them changes those
  // after it, and two in one expression could swap.
  Dice luck(Hash({reinterpret_cast<const char*>(seed), sizeof seed}));
  const float lifetime = luck.Float(life.x, life.y);
  if (age >= lifetime) return;
  const float share = age / lifetime;
  // The root spreads births evenly over the ellipse; without it they would crowd at the centre.
  const float away = std::sqrt(luck.Float(0, 1));
  const Vec2 birthplace = area * Towards(luck.Float(0, 360)) * away;
  const Vec2 heading = Towards(direction + luck.Float(-spread, spread) / 2);
  const Vec2 launch = heading * luck.Float(speed.x, speed.y);
  const float slowed = std::exp(-drag * age);
  // The launch part is the integral of the slowing speed, and plain launch * age without drag,
  // which avoids 0 / 0. With drag 2 at age .5 it is .316 of launch.
  const Vec2 place = birthplace + launch * (drag > 0 ? (1 - slowed) / drag : age) - Vec2(0, gravity * age * age / 2);

  const Vec2 flight = launch * slowed - Vec2(0, gravity * age);
  Vec2 right(1, 0);
  if (aim) {
    right = flight == Vec2(0) ? heading : glm::normalize(flight);
  } else if (spin != Vec2(0)) {
    const float born = luck.Float(0, 360);
    right = Towards(born + luck.Float(spin.x, spin.y) * age);
  }
  const float width = glm::mix(size.x, size.y, share) * luck.Float(1 - vary, 1);
  const Vec2 half = Vec2(width, width * sprite->size.y / sprite->size.x) / 2.0f;
  Color tint = Mixed(color, endColor.value_or(color), share);
  // A fade width of 0 gives 1 without dividing. With fade.y .4, a share of .8 gives .2 / .4, half
  // the alpha.
  tint.a *= alpha * Ramp(share, fade.x) * Ramp(1 - share, fade.y);
  const Plane own{plane(place), plane.x * right.x + plane.y * right.y, plane.y * right.x - plane.x * right.y};
  paint.Add({.page = sprite->page,
             .source = sprite->source,
             .corners = {own(-half), own({half.x, -half.y}), own(half), own({-half.x, half.y})},
             .color = tint,
             .blend = glow ? Blend::Add : Blend::Normal});
}

void EffectLife::OnStart() { DestroyAfter(Owner(), seconds); }

}  // namespace ember
