// A year's battle from the unit keeper's side: its start, its result, and clearing it away.
#include "engine/base/log.h"
#include "engine/draw/particles/particles.h"
#include "game/combat/unit/status.h"
#include "game/level/cards/board_camera.h"
#include "game/level/cards/card_effects.h"
#include "game/level/cards/game_manager.h"
#include "game/level/level_parts.h"
#include "game/level/level_view.h"
#include "game/level/units/level_links.h"
#include "game/level/units/spawn_player.h"
#include "game/level/units/unit_manager.h"

namespace ember {
namespace {

constexpr float kCameraSeconds = 1;
// How long the effect gives off particles. Those already in the air then live out their time, so
// the whole effect lasts longer than this.
constexpr float kArenaEffectSeconds = 2;

}  // namespace

void UnitManager::BattleSpawn() {
  const bool hasDefenders = Game().HasPvpDefenderFormation;
  // Stored defenders stand in for the year's enemies, so the year is prepared only without them.
  // The configuration is needed either way and is checked first.
  const bool canStart = EnsureBattleConfigLoaded() && (hasDefenders || PrepareYear());
  // When nothing can start, all three flags turn true at once, so that whoever waits for them
  // isn't held up by a battle that never comes. Otherwise they start false and are raised as the
  // stages are reached.
  LeftFormationComplete = RightFormationComplete = BattleReadyComplete = !canStart;
  if (!canStart) return LogError("[UnitManager] 第 {} 年没有敌方阵容，战斗无法开始。", YearIndex() + 1);
  StartRoutine(BattleReady(hasDefenders));
}

Routine UnitManager::BattleReady(bool hasDefenders) {
  Game().skillEffectManager->RefreshBattleUnitAttributeSkillCache();
  SpawnFormation(false);
  RefreshPlayerGridBattleUnitAttributeBonus();
  if (hasDefenders) {
    SpawnFormation(true);
  } else {
    if (preparedIsBoss_ && !IsTower()) View().HideYear();
    SpawnRightFormation(preparedEnemyFormation);
  }
  co_await Until([this] {
    // A unit that vanished on its way can no longer arrive. Left in the list, it would keep the
    // list from ever emptying, and the fight would not start.
    std::erase_if(marchingToRows_, [](Ref<StatusC> unit) { return !unit; });
    // The assignment is meant: each check stores the flag and also answers the wait.
    return LeftFormationComplete = marchingToRows_.empty();
  });

  Battle().SetUpFight();
  // The agents find their paths in their turn of the frame.
  if (hasDefenders) co_await NextFrame();
  Battle().StartFight();
  Game().cameraManager->MoveToBattlePosition(kCameraSeconds, [] { View().ShowHealthBars(); });
  TriggerAltarBattleStartEffect();
  BattleReadyComplete = true;
}

// The return value tells whether the battle is over, the result who won: 1 for the player, 2 for
// the enemy, 0 for neither. With three units left and none right it gives 1 and true. A result of
// 0 comes with true when both sides fell together and with false while both still stand, so it
// means nothing without the return value.
bool UnitManager::BattleOver(int& result) {
  const auto isOut = [](Ref<StatusC> unit) { return !unit || unit->isDead; };
  UnitList& left = Battle().allLeftUnits;
  UnitList& right = Battle().allRightUnits;
  std::erase_if(left, isOut);
  std::erase_if(right, isOut);
  for (UnitList& units : areaUnits_) std::erase_if(units, isOut);
  // Dead summons stay listed as long as their objects exist, because ClearBattleSummons still has
  // to destroy them.
  std::erase_if(battleSummons, [](Ref<StatusC> unit) { return !unit; });

  // Whoever is about to rise again still holds the field for his side.
  const auto isBeaten = [&](BattleTeam side) {
    return Battle().UnitsOf(side).empty() && std::ranges::none_of(reviveAreaUnitLists_, [&](const auto& fallen) {
             return fallen.first && fallen.first->isPendingRevive && fallen.first->myTeam == side;
           });
  };
  const bool lost = isBeaten(BattleTeam::BlueTeam), won = isBeaten(BattleTeam::RedTeam);
  result = lost == won ? 0 : won ? 1 : 2;
  return lost || won;
}

void UnitManager::ClearBattleInfo() {
  Battle().EndFight();
  for (const Ref<StatusC>& unit : BoardUnits()) unit->SetBattleFlyingNavMeshEnabled(false);
  ClearBattleSummons();

  // Both lists are emptied before the walk, so nothing that happens while units go back to the
  // pool can disturb the loop.
  UnitList enemies = std::exchange(Battle().allRightUnits, {});
  // BattleOver strikes the dead from the side lists, so a fallen enemy may be found only here. The
  // fallen of both sides are in this list, hence the team test below.
  for (const auto& [fallen, area] : std::exchange(reviveAreaUnitLists_, {})) enemies.push_back(fallen);
  for (const Ref<StatusC>& unit : enemies) {
    if (unit && unit->myTeam == BattleTeam::RedTeam) spawnPlayerC->ReturnToPool(*unit);
  }
  Battle().allLeftUnits.clear();
  Battle().enemyChongShengNum = 0;
  ClearSide(BattleTeam::BlueTeam);
  ClearSide(BattleTeam::RedTeam);
}

void UnitManager::ClearBattleSummons() {
  // Taken out of the member first, so the list is already empty while its summons are destroyed.
  for (const Ref<StatusC>& summon : std::exchange(battleSummons, {})) {
    if (!summon) continue;
    summon->RemoveProBar();
    Destroy(Ref(summon->Owner()));
  }
}

Routine UnitManager::PlayPvpBattleStartVfx() {
  const Ref<Object> root = View().PictureRoot();
  const Ref<Object> effect = root ? Instantiate("PvpStartFight", {root}) : nullptr;
  if (!effect) co_return;
  PlayParticles(*effect);
  co_await Seconds(kArenaEffectSeconds);
  // The effect may have been destroyed during the wait, so it is tested again after it, and on
  // each check of the wait below.
  if (effect) StopEmitting(*effect);
  co_await Until([effect] { return !effect || !AnyParticlesAlive(*effect); });
  Destroy(effect);
}

}  // namespace ember
