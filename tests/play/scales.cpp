/*
 * Changes a level's enemy values in the tables, steers a search for the factor at which fights
 * come out even, and records how long each fight lasts and what it costs. The search knows nothing
 * of levels: its caller plays with Factor(), hands the result to Take() and at last asks for
 * Even(). The clock reads the running battle and the board itself, so it has to be stepped while
 * they are there.
 */
#include "tests/play/scales.h"

#include <fmt/format.h>

#include <algorithm>
#include <cmath>
#include <utility>

#include "engine/base/number.h"
#include "engine/base/text.h"
#include "engine/time/clock.h"
#include "game/combat/battle_scene.h"
#include "game/combat/unit/status.h"
#include "game/data/tables/all_config_controller.h"
#include "game/level/cards/board.h"
#include "game/level/level_parts.h"
#include "game/level/runs/mode_rules.h"
#include "tests/play/level_player.h"

namespace ember {
namespace {

constexpr double kFirstStep = 0.3, kLeastStep = 0.1;

// Of each entry between "|", the fields from `first` on.
void ScaleFields(std::string& text, char separator, size_t first, double factor) {
  // With '+', first 1 and factor 1.5, "101+2|102+4" becomes "101+3.0000|102+6.0000"; an entry with
  // too few fields keeps its values.
  std::vector<std::string> entries = Split(text, '|');
  for (std::string& entry : entries) {
    std::vector<std::string> fields = Split(entry, separator);
    for (size_t i = first; i < fields.size(); ++i) fields[i] = fmt::format("{:.4f}", ParseDouble(fields[i]) * factor);
    entry = Join(fields, std::string(1, separator));
  }
  text = Join(entries, "|");
}

// Of the heroes and soldiers on the board.
double PercentFallen() {
  int all = 0, fallen = 0;
  for (const Ref<MyGrid>& cell : Board().GetActiveGrids()) {
    if (!cell->HoldsUnits()) continue;
    all += std::ssize(cell->Units);
    // An empty reference counts as fallen, just as it counts in the total.
    fallen += std::ranges::count_if(cell->Units, [](const Ref<StatusC>& unit) { return !unit || unit->isDead; });
  }
  return all > 0 ? 100.0 * fallen / all : 0;
}

}  // namespace

void ScaleEnemies(int levelId, double factor) {
  Migong& level = *Tables().GetMigongDataById(levelId);
  level.Difficult *= factor;
  ScaleFields(level.BossLib, '+', 1, factor);
  ScaleFields(level.BossMonster, '+', RulesOfMode(level.LevelType).isRealTime ? 1 : 3, factor);
  if (level.LevelType == WanFaType::HuanJin || level.LevelType == WanFaType::WuJing)
    ScaleFields(level.TroopLib, '#', 2, factor);
}

void EvenSearch::Take(bool won) {
  // Before the first result wonLast_ is empty and equals neither value, so that result is no turn.
  turns_ += std::exchange(wonLast_, won) == !won;
  // 0.3 before any turn, 0.15 after one, and 0.1 from the second on.
  const double step = std::max(kFirstStep / (turns_ + 1), kLeastStep);
  factor_ *= std::exp(won ? step : -step);
  if (turns_ > 0) sinceTurn_.push_back(factor_);
}

// A geometric mean, since the steps multiply: 0.5 and 2 give 1. Before any turn it is the current
// factor.
double EvenSearch::Even() const {
  double even = sinceTurn_.empty() ? factor_ : 1;
  for (const double factor : sinceTurn_) even *= std::pow(factor, 1.0 / sinceTurn_.size());
  return even;
}

void FightClock::Step() {
  const bool isFighting = PhaseName() == "battle" && Battle().isGameStart;
  if (isFighting && !wasFighting_) {
    seconds_.push_back(0);
    percentsFallen_.push_back(0);
  }
  if (isFighting) {
    seconds_.back() += Clock::Delta();
    // Overwritten each frame, so the fight's last frame decides.
    percentsFallen_.back() = PercentFallen();
  }
  wasFighting_ = isFighting;
}

std::string FightClock::Text() const {
  return fmt::format("{:.0f} s, with {:.0f} % fallen", fmt::join(seconds_, " "), fmt::join(percentsFallen_, " "));
}

}  // namespace ember
