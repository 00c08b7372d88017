#include "game/battle/combat/look/floating_text.h"

#include "engine/base/immortal.h"
#include "engine/base/random.h"
#include "engine/draw/floating_texts.h"

namespace ember {
namespace {

constexpr Vec3 kHeadHeight{0, 1.3f, 0};

struct Scatter : Dice {
  Scatter() : Dice(1) {}
};

}  // namespace

// Each drifts off to a side of its own, so that a quick row of hits stays readable and the face stays free.
void ShowFloatingText(Vec3 place, std::string_view text, Color color, float scale, float age) {
  const Ref<FloatingTexts> texts = FloatingTexts::Main();
  if (!texts) return;
  const float aside = Immortal<Scatter>().Float(-0.9f, 0.9f);
  const float up = Immortal<Scatter>().Float(0.5f, 1.1f);
  texts->Add({std::string(text), place + kHeadHeight, {aside, up}, color, scale, age});
}

void ShowFloatingNumber(Vec3 place, int amount, Color color) {
  if (!FloatingTexts::Main()) return;
  ShowFloatingText(place, (color == kFloatingGreen ? "+" : "") + std::to_string(amount), color);
}

}  // namespace ember
