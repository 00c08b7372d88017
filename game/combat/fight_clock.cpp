// Every fight ends. When nobody has been hurt for a while, one side is put beside the other; and since healing and
// evasion can still keep a fight going, a very long one wears everybody down, faster each second.
#include <algorithm>

#include "engine/space/agent.h"
#include "engine/time/clock.h"
#include "game/combat/ai/marcher.h"
#include "game/combat/battle_scene.h"
#include "game/combat/unit/percent.h"

namespace ember {
namespace {

constexpr double kLongestQuiet = 20;
constexpr double kWearBegins = 300;

bool Lives(Ref<StatusC> unit) { return unit && !unit->isDead; }

bool CanWalk(Ref<StatusC> unit) {
  return Lives(unit) && !unit->isBuild && !unit->isOutGameUnit && unit->myCamp != CampTeam::TowerDefense;
}

// The enemies come as a copy, so those who cannot be targeted are dropped without touching the
// battle's own list.
void PutBesideNearest(StatusC& unit, UnitList enemies) {
  std::erase_if(enemies, [](Ref<StatusC> enemy) { return !enemy || !enemy->CanBeTarget(); });
  if (enemies.empty()) return;
  const auto distance = [&](Ref<StatusC> enemy) { return PlanarDistance(unit.Position(), enemy->Position()); };
  const Ref<StatusC> nearest = std::ranges::min(enemies, {}, distance);
  Battle().SitPlace(unit.isfly, unit.Owner(), nearest->Position());
  // Measured again after SitPlace: with AtkRange 2, a unit now 1.5 away stays, and one still 3
  // away is put on the enemy's very spot.
  const Vec3 place = distance(nearest) > unit.totalHData.AtkRange ? nearest->Position() : unit.Position();
  if (unit.myAgent) unit.myAgent->Warp(place);
  unit.Owner().SetPosition(place);
}

}  // namespace

void BattleScene::Step() {
  if (!inCardFight || !IsFighting()) {
    fightTime_ = quietTime_ = wornSeconds_ = 0;
    return;
  }
  for (UnitList* units : {&allLeftUnits, &allRightUnits}) std::erase_if(*units, [](auto unit) { return !unit; });
  // With one side dead the clocks stand still; only the end of the fight sets them to zero.
  if (std::ranges::none_of(allLeftUnits, Lives) || std::ranges::none_of(allRightUnits, Lives)) return;
  fightTime_ += Clock::Delta();
  quietTime_ += Clock::Delta();
  if (quietTime_ >= kLongestQuiet) BreakStandoff();
  // The first blow falls at 301 seconds with 1 percent, the next at 302 with 2. After 14 of them
  // 105 percent of Hp has been asked for. A long frame still deals one blow, and the following
  // frames catch up.
  if (fightTime_ >= kWearBegins + wornSeconds_ + 1) WearDown(++wornSeconds_);
}

void BattleScene::BreakStandoff() {
  quietTime_ = 0;
  // The left side moves if anyone there can walk, otherwise the right; if nobody can, no unit is
  // shifted.
  const BattleTeam moving = std::ranges::any_of(allLeftUnits, CanWalk) ? BattleTeam::BlueTeam : BattleTeam::RedTeam;
  for (const Ref<StatusC>& unit : UnitsOf(moving)) {
    if (CanWalk(unit)) PutBesideNearest(*unit, UnitsOf(Opposite(moving)));
  }
  for (const Ref<StatusC>& unit : ListedUnits()) {
    if (const auto marcher = unit->Owner().Get<Marcher>()) marcher->ExitAreaBattleModeAfterEnemyFound();
  }
}

void BattleScene::WearDown(int percent) {
  for (const Ref<StatusC>& unit : ListedUnits()) {
    if (Lives(unit)) unit->ReduceHp(std::max(PercentOf(unit->totalHData.Hp, percent), 1));
  }
}

}  // namespace ember
