#include "game/level/runs/level_clock.h"

#include "engine/time/clock.h"
#include "game/combat/battle_scene.h"
#include "game/level/cards/game_manager.h"
#include "game/level/level_parts.h"
#include "game/level/level_view.h"
#include "game/level/runs/migong_manager.h"
#include "game/level/runs/mode_rules.h"

namespace ember {
namespace {

constexpr int kArenaSeconds = 90;
constexpr int kBossTrialSeconds = 30;

}  // namespace

// The campaign is timed on its last floor only.
void LevelClock::Start() {
  kind = Rules().clock;
  if (kind == Kind::None && Master().isEndLevel) kind = Kind::Elapsed;
  secondIndex = kind == Kind::Arena ? kArenaSeconds : kind == Kind::BossTrial ? kBossTrialSeconds : 0;
}

void LevelClock::Step() {
  if (kind == Kind::None || !Battle().IsFighting()) return;
  // A fight that was won in time is not lost while its result is awaited.
  if (kind == Kind::Arena && Game().PhaseOf<BattlePhase>().BattleOver) return;
  sinceTick_ += Clock::Delta();
  if (sinceTick_ <= 1) return;
  sinceTick_ = 0;
  secondIndex += kind == Kind::Elapsed ? 1 : -1;
  View().ShowClock();
  if (secondIndex <= 0) Master().EndLevel(kind == Kind::BossTrial);
}

}  // namespace ember
