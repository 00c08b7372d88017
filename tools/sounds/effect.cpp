/*
 * Reads a text of many effects into Effect values. The lines are cut into groups, each running up
 * to the next line that begins with `effect`; the first line of a group gives the name and the
 * overall settings, the others give layers. A fault is thrown from deep in the reading and caught
 * per group, so one broken effect does not cost the others.
 */
#include "tools/sounds/effect.h"

#include <fmt/format.h>

#include <algorithm>
#include <span>

#include "engine/base/text.h"

namespace ember {
namespace {

constexpr std::pair<std::string_view, Timbre> kTimbres[] = {
    {"sine", Timbre::Sine},       {"fm", Timbre::Fm},       {"pluck", Timbre::Pluck}, {"noise", Timbre::BandNoise},
    {"rumble", Timbre::LowNoise}, {"wood", Timbre::Wood},   {"bar", Timbre::Bar},     {"bell", Timbre::Bell},
    {"glass", Timbre::Glass},     {"blade", Timbre::Blade}, {"skin", Timbre::Skin},
};

constexpr NumberSetting<Effect> kEffectSettings[] = {
    {"room", &Effect::room, 0, 1},
    {"level", &Effect::level, -20, 6},
    {"duck", &Effect::duck, 0, 1},
};

// The sweeps `hz` and `index` and the list `steps` are not single numbers, so ReadLayer reads them
// itself.
constexpr NumberSetting<EffectLayer> kLayerSettings[] = {
    {"ratio", &EffectLayer::ratio, 0.01, 16},
    {"every", &EffectLayer::every, 0, 1},
    {"at", &EffectLayer::at, 0, 5},
    {"len", &EffectLayer::length, 0.01, 5},
    {"in", &EffectLayer::attack, 0.001, 2},
    {"vol", &EffectLayer::volume, -40, 12},
    {"q", &EffectLayer::q, 0.3, 30},
    {"drive", &EffectLayer::drive, 0, 20},
    {"flutter", &EffectLayer::flutter, 0, 200},
    {"times", &EffectLayer::times, 1, 50},
    {"over", &EffectLayer::over, 0, 5},
    {"spread", &EffectLayer::spread, 0, 24},
};

// "+0,4,7"
std::vector<double> ReadSteps(WordLine& words) {
  std::vector<double> steps;
  // The list replaces the default of one strike at 0 semitones: "+4,7" gives two strikes and none
  // at the base pitch, which needs its own 0.
  for (const std::string& step : Split(words.Next().substr(1), ',')) steps.push_back(words.Number(step, -24, 24));
  return steps;
}

EffectLayer ReadLayer(WordLine& words) {
  const std::string_view name = words.Next();
  const auto* timbre = std::ranges::find(kTimbres, name, [](const auto& row) { return row.first; });
  // Fail has to leave by an exception, since the next line reads through `timbre`.
  if (timbre == std::end(kTimbres)) words.Fail(fmt::format("'{}' is no source", name));
  EffectLayer layer{.timbre = timbre->second, .hz = words.NextSweep(30, 10000)};
  // Settings may come in any order up to a bar or the end of the line. Skip takes the bar away, so
  // the next call starts at a source name.
  while (!words.AtEnd() && !words.Skip("|")) {
    if (words.Peek().starts_with('+')) {
      layer.steps = ReadSteps(words);
    } else if (words.Skip("index")) {
      layer.index = words.NextSweep(0, 30);
    } else {
      words.ReadSetting(kLayerSettings, layer);
    }
  }
  return layer;
}

Effect ReadEffect(std::span<WordLine> lines) {
  Effect effect;
  for (const WordLine& words : lines) effect.text += words.Text() + "\n";
  WordLine& head = lines.front();
  if (!head.Skip("effect")) head.Fail("an effect begins with 'effect' and its name");
  effect.name = head.NextName();
  effect.line = head.Line();
  while (!head.AtEnd()) head.ReadSetting(kEffectSettings, effect);
  for (WordLine& words : lines.subspan(1)) {
    while (!words.AtEnd()) effect.layers.push_back(ReadLayer(words));
  }
  if (effect.layers.empty()) head.Fail(fmt::format("'{}' has no source", effect.name));
  return effect;
}

}  // namespace

std::vector<Effect> ReadEffects(std::string_view text, std::vector<TextFault>& faults) {
  std::vector<Effect> effects;
  std::vector<WordLine> lines = ReadWordLines(text);
  for (auto head = lines.begin(); head != lines.end();) {
    // The search starts after `head`, so a group has at least one line and the loop moves on.
    // Lines before the first `effect` form a group that ReadEffect refuses as one fault.
    const auto next =
        std::find_if(head + 1, lines.end(), [](const WordLine& words) { return words.Peek() == "effect"; });
    try {
      effects.push_back(ReadEffect({head, next}));
    } catch (const TextFault& fault) {
      faults.push_back(fault);
    }
    head = next;
  }
  return effects;
}

}  // namespace ember
