/*
 * Turns the text of an event's choice into a list of effect texts, and answers questions about
 * such lists. A plain value is only split, while one with weights is settled by a random draw, so
 * a caller that needs the result twice has to keep it. A wheel goes its own way, because its
 * result also tells whether the player won. In both, no value at all means a broken text, whereas
 * an empty list is a valid choice that does nothing. The questions about effects draw nothing and
 * can be asked at any time.
 */
#include "game/level/cards/event_choice.h"

#include <algorithm>

#include "engine/base/log.h"
#include "engine/base/random.h"
#include "engine/base/text.h"
#include "game/data/number_fields.h"

namespace ember {
namespace {

struct WeightedText {
  float weight;
  std::string text;
};

// Empty when no weight is above 0.
std::string GetRandomValue(const std::vector<WeightedText>& choices) {
  float sum = 0;
  for (const WeightedText& choice : choices) sum += std::max(choice.weight, 0.f);
  if (sum <= 0) return "";
  // The draw is used up weight by weight. With weights 50 and 30 and a draw of 60, the first
  // leaves 10 and the second -20, so the second is chosen.
  float rest = RandomFloat(0, sum);
  for (const WeightedText& choice : choices) {
    rest -= std::max(choice.weight, 0.f);
    // Strictly below 0, so that a weight of 0 in front is passed over even when the draw is
    // exactly 0.
    if (rest < 0) return choice.text;
  }
  return choices.back().text;
}

// The first number of an effect of this type.
std::optional<int> AmountOf(std::string_view effect, EventEffectType wanted) {
  // For "1*-15", asked for gold, this gives -15. Another type, or text without two leading
  // numbers, gives none.
  int type = 0, amount = 0;
  if (!ReadFirst(Split(effect, '*'), type, amount) || type != wanted) return {};
  return amount;
}

// Returns nullopt itself, so that one return statement can log and fail in functions with
// different optional results.
std::nullopt_t Broken(std::string_view reason, std::string_view value) {
  LogError("{}{}", reason, value);
  return std::nullopt;
}

}  // namespace

bool IsRouletteEvent(std::string_view value) { return value.starts_with("0*") && Contains(value, "|"); }

std::optional<EventEffects> TryResolveSelectEvents(std::string_view value) {
  if (value.empty()) return Broken("CardValue配置为null", value);
  if (value == "0") return EventEffects{};
  if (!value.starts_with('0')) return Split(value, '#');

  const std::vector<std::string> parts = Split(value, '|'), weights = Split(parts[0], '*');
  if (parts.size() < 2) return Broken("随机事件权重配置错误：", value);
  std::vector<WeightedText> choices;
  // Entry 0 of the weights is the leading 0 mark, so weight i belongs to part i: in
  // "0*50*50|2*1|2*-1", weight 1 is 50 and part 1 is "2*1".
  for (size_t i = 1; i < std::min(parts.size(), weights.size()); ++i) {
    float weight = 0;
    if (!ReadField(weights[i], weight)) return Broken("随机事件权重数值错误：", weights[i]);
    choices.push_back({weight, parts[i]});
  }
  const std::string drawn = GetRandomValue(choices);
  // Catches two cases: no weight above 0, and a drawn group without text.
  if (drawn.empty()) return Broken("随机事件未取得有效权重结果：", value);
  return Split(drawn, '#');
}

std::optional<RouletteOutcome> TrySpinRoulette(std::string_view value) {
  if (!IsRouletteEvent(value)) return {};
  const std::vector<std::string> parts = Split(value, '|');
  float mark = 0, win = 0, loss = 0;
  if (parts.size() < 3 || !ReadFirst(Split(parts[0], '*'), mark, win, loss)) {
    return Broken("转盘随机事件配置错误：", value);
  }
  const float sum = std::max(win, 0.f) + std::max(loss, 0.f);
  if (sum == 0) return Broken("转盘随机事件权重无效：", value);
  // Weights of 30 and 70 give a sum of 100, and a draw below 30 wins. A win weight of 0 or less
  // can never win.
  const bool isWin = RandomFloat(0, sum) < win;
  const std::string& effects = parts[isWin ? 1 : 2];
  if (effects.empty()) return Broken("转盘随机事件结果为空：", value);
  return RouletteOutcome{Split(effects, '#'), isWin};
}

int GoldCostOf(const EventEffects& effects) {
  int64_t cost = 0;
  // The effects 1*-15 and 1*20 together cost 15. The sum has 64 bits, so large costs cannot wrap
  // before they are clamped.
  for (const std::string& effect : effects) cost -= std::min(AmountOf(effect, kGoldEffect).value_or(0), 0);
  return ClampToInt(cost);
}

// 2*-1 and 2*0 count as removal. Effects of other types fall back to 1 and so do not.
bool IsRemoveCardEvent(std::string_view effect) { return AmountOf(effect, kCardsEffect).value_or(1) <= 0; }

bool IsType6Event(std::string_view effect) { return effect.starts_with("6*"); }

bool HasEventCardSelection(const EventEffects& effects) { return std::ranges::any_of(effects, IsType6Event); }

}  // namespace ember
