/*
 * Takes a card battle through set-up, start and end, and keeps the scene that `Battle()` hands
 * out. Set-up readies the units of both lists and has their marchers ask for paths, the start lets
 * them go, and the end takes the flags back and clears the field. The stages belong in this order,
 * as the start only releases marches that the set-up has prepared.
 */
#include "game/combat/battle_scene.h"

#include <algorithm>

#include "engine/base/immortal.h"
#include "engine/object/scene.h"
#include "engine/space/agent.h"
#include "engine/time/clock.h"
#include "game/combat/ai/marcher.h"
#include "game/combat/field/field_objects.h"
#include "game/combat/shots/bullet_multiple_spawn.h"
#include "game/combat/shots/bullet_status.h"
#include "game/combat/skills/skill_window.h"

namespace ember {
namespace {

Ref<BattleScene> current;

// Runs one step for the whole list before it returns, so that one call per step keeps the order
// Marcher asks for. Buildings and units without an enabled marcher are passed over.
void ForMarchers(const UnitList& units, void (Marcher::*step)()) {
  for (const Ref<StatusC>& unit : units) {
    const Ref<Marcher> marcher = unit && !unit->isBuild ? unit->Owner().Get<Marcher>() : nullptr;
    if (marcher && marcher->IsEnabled()) (*marcher.*step)();
  }
}

template <class T>
void RemoveAll() {
  for (const Ref<T>& left : FindComponents<T>()) {
    if (left) Destroy(Ref(left->Owner()));
  }
}

}  // namespace

BattleScene& Battle() { return current ? *current : Immortal<BattleScene>(); }

void BattleScene::OnCreated() { current = this; }

void BattleScene::PauseGame() { Clock::SetScale(0); }
// Goes back to the chosen speed: with `CurGameSpeed` at 2, a pause ends at 2 and not at 1.
void BattleScene::ContinueGame() { Clock::SetScale(CurGameSpeed); }

UnitList BattleScene::ListedUnits() const {
  UnitList all = allLeftUnits;
  all.insert(all.end(), allRightUnits.begin(), allRightUnits.end());
  std::erase_if(all, [](Ref<StatusC> unit) { return !unit; });
  return all;
}

void BattleScene::SetUpFight() {
  inCardFight = true;
  const UnitList units = ListedUnits();
  // An angel that lies in its pool would save the enemies of this fight.
  std::erase_if(canFuhuoList, [&](Ref<StatusC> angel) { return std::ranges::count(units, angel) == 0; });
  for (const Ref<StatusC>& unit : units) {
    // Passives go on first, so that the values are worked out with them in place.
    if (unit->skillWindow) unit->skillWindow->ReapplyPassiveEffects();
    unit->CalculateStatus();
    unit->SetBattleFlyingNavMeshEnabled(true);
    if (unit->myAgent) unit->myAgent->avoidance = Avoidance::Medium;
  }
  ForMarchers(units, &Marcher::SetAreaBattleMode);
  ForMarchers(units, &Marcher::PrepareAreaBattleMovement);
}

void BattleScene::StartFight() {
  isGameStart = true;
  // A copy, so that companions who join the lists during the loop below do not disturb it.
  const UnitList units = ListedUnits();
  ForMarchers(units, &Marcher::StartAreaBattleMovement);
  for (const Ref<StatusC>& unit : units) {
    const bool isPlayersHero = unit->isHero && unit->myTeam == BattleTeam::BlueTeam;
    if (isPlayersHero && unit->skillWindow) unit->skillWindow->TriggerBattlePassiveSummons();
  }
}

void BattleScene::EndFight() {
  isGameStart = inCardFight = false;
  RemoveAll<BulletStatusC>();
  RemoveAll<BulletMultipleSpawnC>();
  RemoveAll<ChiXuAreaControl>();
  RemoveAll<DiLeiControl>();
  RemoveAll<DiXingStoneTime>();
}

}  // namespace ember
