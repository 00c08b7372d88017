/*
 * Starts a routine at each enabling, which drives scale, height and opacity together by one share
 * that runs from 0 to 1.
 */
#include "game/framework/widgets/pop_in.h"

#include "engine/draw/particles/particles.h"
#include "engine/object/types.h"
#include "engine/sound/source.h"
#include "engine/time/ease.h"
#include "engine/ui/canvas.h"

namespace ember {
namespace {

const RegisterComponent<PopIn> kRegistered("PopIn");

constexpr float kFadeShare = 0.4f;  // of its duration

}  // namespace

// The delay is set before the widget is switched off and on, because that restart runs Pop, which
// reads it.
void PopIn::ShowAfter(float seconds) {
  delay = seconds;
  Owner().SetActive(false);
  Owner().SetActive(true);
}

void PopIn::OnEnabled() { StartRoutine(Pop()); }

Routine PopIn::Pop() {
  const Ref<FadeGroup> group = Owner().GetOrAdd<FadeGroup>();
  float lift = 0;
  const auto show = [&](float share) {
    const float way = Eased(Ease::OutBack, share);
    const float scale = glm::mix(from, 1.f, way);
    const float height = drop * (1 - way);
    Owner().SetLocalScale({scale, scale, 1});
    // Adds just the change since the last step, so a position given by the layout is kept. With a
    // drop of 100, heights of 100 and then 60 move it by +100 and -40.
    Owner().SetLocalPosition(Owner().LocalPosition() + kUp * (height - std::exchange(lift, height)));
    if (group) group->alpha = std::min(1.f, share / kFadeShare);
  };
  // Runs however the routine ends, so a widget does not stay half grown or transparent.
  const AtExit rest([&] { show(1); });

  group->alpha = 0;
  co_await RealSeconds(delay);
  PlayParticles(Owner());
  if (!sound.empty()) Owner().GetOrAdd<SoundSource>()->PlayOver(sound);
  for (float time = 0; time < duration; time += Clock::RealDelta()) {
    show(time / duration);
    co_await NextFrame();
  }
}

}  // namespace ember
