#include "game/combat/look/floating_text.h"

#include "engine/base/immortal.h"
#include "engine/base/random.h"
#include "engine/draw/floating_texts.h"

namespace ember {
namespace {

struct Scatter : Dice {
  Scatter() : Dice(1) {}
};

// What a hit does by now. The size of a number is measured against it.
struct UsualDamage {
  float amount = 0;
};

float ScaleOf(int amount, bool isDamage) {
  float& usual = Immortal<UsualDamage>().amount;
  if (isDamage) usual = glm::mix(usual, static_cast<float>(amount), usual > 0 ? 0.1f : 1);
  const float share = amount / std::max(usual, 1.f);
  return share < 0.6f ? 0.8f : share < 1.4f ? 1 : share < 3 ? 1.35f : 1.7f;
}

}  // namespace

// Each rises from a place of its own beside the head, so that a quick row of hits stays readable and the face free.
// On the right, because most are the enemy's wounds, and on his left stands whoever struck him.
void ShowFloatingText(Vec3 place, std::string_view text, Color color, float scale, float age) {
  const Ref<FloatingTexts> texts = FloatingTexts::Main();
  if (!texts) return;
  Dice& dice = Immortal<Scatter>();
  const Vec3 begin{dice.Float(0.45f, 1.2f), dice.Float(0.8f, 1.7f), 0};
  const float weight = color == kFloatingYellow ? 1.3f : 1;  // of what is rare
  texts->Add({std::string(text), place + begin, {0.15f, 0.5f}, color, scale * weight, age});
}

void ShowFloatingNumber(Vec3 place, int amount, Color color) {
  if (!FloatingTexts::Main()) return;
  ShowFloatingText(place, (color == kFloatingGreen ? "+" : "") + std::to_string(amount), color,
                   ScaleOf(amount, color == kFloatingRed));
}

}  // namespace ember
