// Who is fighting, and what becomes of the fallen.
#include <algorithm>

#include "engine/base/random.h"
#include "engine/object/types.h"
#include "engine/space/agent.h"
#include "engine/space/ground.h"
#include "game/combat/skills/skill_window.h"
#include "game/level/units/spawn_player.h"
#include "game/level/units/unit_manager.h"

namespace ember {
namespace {

const RegisterComponent<UnitManager> kRegistered("UnitManager");

constexpr float kSecondsUntilPooled = 1.1f;  // the dead lie for a second
constexpr float kMeshReachOfRevived = 2;

UnitList& Side(bool left) { return left ? Battle().allLeftUnits : Battle().allRightUnits; }

bool Holds(const UnitList& units, Ref<StatusC> unit) { return std::ranges::find(units, unit) != units.end(); }

void AddOnce(UnitList& units, Ref<StatusC> unit) {
  if (unit && !Holds(units, unit)) units.push_back(unit);
}

bool IsSoldier(const StatusC& unit) { return !unit.isHero && unit.summonType <= SummonType::BuyTroops; }

}  // namespace

// The lists lie side by side, three to a side: with 1 as the side's number, Bottom is 1 * 3 + 2 =
// 5, the last of the six. A side's number must therefore be 0 or 1.
UnitList& UnitManager::AreaUnits(BattleTeam side, FormationArea area) {
  return areaUnits_[static_cast<int>(side) * kFormationAreas.size() + static_cast<int>(area)];
}

bool UnitManager::IsBattleSummon(Ref<StatusC> unit) const { return Holds(battleSummons, unit); }

void UnitManager::RegisterBattleUnit(Ref<StatusC> unit, bool left) { AddOnce(Side(left), unit); }

// A summon is noted in battleSummons in either case; asBattleUnit decides only whether it is also
// listed among the fighters. That note is what later bars it from revival and from the soldier
// count.
void UnitManager::RegisterBattleSummon(Ref<StatusC> unit, bool left, bool asBattleUnit) {
  AddOnce(battleSummons, unit);
  if (asBattleUnit) RegisterBattleUnit(unit, left);
}

void UnitManager::UnregisterBattleUnit(Ref<StatusC> unit, bool left) {
  // Read before the erase below, which would make it false. A second call for the same unit finds
  // it unlisted, so the altar, the cemetery and the return to the pool do not act twice for one
  // death.
  const bool wasOfTheArmy = unit && Holds(Side(left), unit) && !IsBattleSummon(unit);
  if (wasOfTheArmy && left) {
    TriggerAltarDeathEffect();
    TriggerCemeteryEffect(*unit);
  }
  std::erase(Side(left), unit);
  // Has to come before the removal from the areas, because it looks up there which area the unit
  // is leaving.
  CacheReviveAreaUnitList(unit);
  RemoveUnitFromAreaLists(unit);
  if (wasOfTheArmy && !left && unit->summonType == SummonType::normalTroops) StartRoutine(ReturnDeadEnemyToPool(unit));
}

// The first call for a fallen unit fixes its place and area; later ones change nothing until the
// entry is erased. The kept pointer aims into areaUnits_, an array of fixed size, so it stays
// valid while the lists themselves grow and shrink. A unit of no area is entered with null and can
// still be revived.
void UnitManager::CacheReviveAreaUnitList(Ref<StatusC> unit) {
  if (!unit || reviveAreaUnitLists_.contains(unit)) return;
  unit->revivePosition = unit->Position();
  const auto area = std::ranges::find_if(areaUnits_, [&](const UnitList& units) { return Holds(units, unit); });
  reviveAreaUnitLists_[unit] = area == areaUnits_.end() ? nullptr : &*area;
}

void UnitManager::RemoveUnitFromAreaLists(Ref<StatusC> unit) {
  for (UnitList& units : areaUnits_) std::erase(units, unit);
}

// The unit may rise, be claimed for a revival or vanish during the wait, so its state is tested
// afterwards. While a living unit of its team has the revival skill, the fallen one stays listed
// and is not pooled.
Routine UnitManager::ReturnDeadEnemyToPool(Ref<StatusC> unit) {
  co_await Seconds(kSecondsUntilPooled);
  if (!unit || !unit->isDead || unit->isPendingRevive || TeamHasResurrectionMagic(unit->myTeam)) co_return;
  // The end of the battle may have taken it back already.
  if (reviveAreaUnitLists_.erase(unit)) spawnPlayerC->ReturnToPool(*unit);
}

bool UnitManager::CanReviveBattleTroop(Ref<StatusC> unit, BattleTeam team) const {
  return unit && unit->myTeam == team && unit->isDead && !unit->isPendingRevive && IsSoldier(*unit) && !unit->isBuild &&
         !unit->isAlly && !unit->toBeMinMie && !IsBattleSummon(unit);
}

bool UnitManager::HasReviveableBattleTroop(BattleTeam team) const {
  return std::ranges::any_of(reviveAreaUnitLists_,
                             [&](const auto& fallen) { return CanReviveBattleTroop(fallen.first, team); });
}

// Draws at random without repeats and returns the number really chosen: 5 asked of 3 candidates
// gives 3, a negative amount gives 0.
int UnitManager::ReviveDeadBattleTroops(BattleTeam team, int amount) {
  UnitList candidates;
  for (const auto& [unit, area] : reviveAreaUnitLists_) {
    if (CanReviveBattleTroop(unit, team)) candidates.push_back(unit);
  }
  const int count = std::clamp<int>(amount, 0, std::ssize(candidates));
  for (int i = 0; i < count; ++i) {
    const auto chosen = candidates.begin() + RandomInt(0, std::ssize(candidates));
    StatusC& unit = **chosen;
    candidates.erase(chosen);
    unit.baseSkillAttr.chongsheng = 100;
    // Makes CanReviveBattleTroop refuse the unit from now on, so that another call before it rises
    // cannot choose it again, and keeps ReturnDeadEnemyToPool away from it.
    unit.isPendingRevive = true;
    spawnPlayerC->LateChongSheng(unit);
  }
  return count;
}

// Undoes UnregisterBattleUnit: the unit returns to its side and to the area it left, then its
// entry among the fallen goes, so that a later death is recorded afresh. Units without an agent
// and those of the TowerDefense camp are listed again but not moved.
void UnitManager::RestoreRevivedBattleUnit(Ref<StatusC> unit) {
  if (!unit) return;
  RegisterBattleUnit(unit, unit->myTeam == BattleTeam::BlueTeam);
  if (UnitList** area = reviveAreaUnitLists_.Find(unit); area && *area) AddOnce(**area, unit);
  reviveAreaUnitLists_.erase(unit);

  Agent* agent = unit->myAgent.Get();
  if (!agent || unit->myCamp == CampTeam::TowerDefense) return;
  const Vec3 place = unit->revivePosition;
  agent->SetEnabled(true);
  // Where the mesh has no point within reach, the place of death itself is used.
  agent->Warp(SceneMesh().Nearest(place, kMeshReachOfRevived, agent->areas).value_or(place));
  agent->SetStopped(false);
}

bool UnitManager::TeamHasResurrectionMagic(BattleTeam team) const {
  return std::ranges::any_of(Battle().UnitsOf(team), [](Ref<StatusC> unit) {
    return unit && !unit->isDead && unit->skillWindow && unit->skillWindow->zhudongSkillDict.contains(kReviveSkill);
  });
}

// Death is not tested here; the fallen are missing from the count because UnregisterBattleUnit has
// taken them off the list.
int UnitManager::GetAliveLeftSoldierCount() const {
  return std::ranges::count_if(Battle().allLeftUnits,
                               [&](Ref<StatusC> unit) { return unit && IsSoldier(*unit) && !IsBattleSummon(unit); });
}

}  // namespace ember
