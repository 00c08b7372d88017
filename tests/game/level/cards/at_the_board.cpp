/*
 * Drives a real level for the tests: it starts one, lays cards on cells, waits for phases, decides
 * fights by killing one side, and compares the cells with the figures in the scene. Apart from
 * SitDown and the fixture's constructor, the helpers act on the level that is running, so SitDown
 * or another start has to come first. PassYear chains BeginFight and EndFight and then plays on to
 * the next card phase. A wait that runs out of time ends in Fail, so a test stops where the level
 * got stuck.
 */
#include "tests/game/level/cards/at_the_board.h"

#include "engine/object/scene.h"
#include "game/hud/battle_card_ui.h"
#include "game/level/cards/buildings.h"
#include "game/level/cards/play_card.h"
#include "game/level/level_parts.h"
#include "game/level/runs/temp_data_save.h"
#include "game/level/units/unit_manager.h"
#include "tests/game/support/in_the_hall.h"
#include "tests/play/level_player.h"

namespace ember {
namespace {

constexpr float kLongestWait = 30;

// Health must equal the full value exactly, while the position may be off by less than one unit. A
// null reference counts as not standing there.
bool StandsOn(Ref<StatusC> unit, const MyGrid& cell) {
  return unit && !unit->isDead && unit->curHp == unit->totalHData.Hp && unit->Owner().IsActiveInScene() &&
         glm::distance(unit->Position(), cell.Owner().Position()) < 1;
}

}  // namespace

// The index has to exist on the board, since the result is dereferenced unchecked.
MyGrid& Cell(int x, int y) { return *Board().FindGridByIndex(Vec2(x, y)); }
StatusC& UnitOn(int x, int y) { return *Cell(x, y).Units.at(0); }
// Returns a reference into the run, so tests set the gold or count it up in place.
int& Gold() { return ThisRun().migongStone; }
std::string HandNow() { return Hand().GetHandCardInfoString(); }

void SitDown(const LevelWish& level) {
  StartLevel(level);
  Battle().showsPictures = false;
  PlayFromHand(*Hand().Cards().at(0), Cell(2, 2));
  RunFrames(2);
}

void Lay(std::string_view card, int x, int y) {
  if (!PlayCard(TryParseCard(card).value(), Cell(x, y))) Fail("cell {},{} refuses {}", x, y, card);
}

void AwaitPhase(GamePhase phase) {
  if (!RunUntil([&] { return Game().IsInPhase(phase); }, kLongestWait)) Fail("the phase is {}", PhaseName());
}

// An empty hand ends the card phase. The phase alone is not enough to wait for, because the units
// may still be spawning when it begins.
void BeginFight() {
  Hand().ShowBattleCard("");
  AwaitPhase(GamePhase::Battle);
  if (!RunUntil([] { return Game().PhaseOf<BattlePhase>().isFinishSpawn; }, kLongestWait)) Fail("nobody sets out");
}

void EndFight(BattleTeam loser) {
  // Kills again at each poll, so units that join the losing side later fall too.
  const auto isOver = [&] {
    for (const Ref<StatusC>& unit : UnitList(Battle().UnitsOf(loser))) unit->Death();
    return !Game().PhaseOf<BattlePhase>().Battleing;
  };
  if (!RunUntil(isOver, kLongestWait)) Fail("the fight does not end");
}

void PassYear() {
  BeginFight();
  EndFight();
  // The new hand is given before the wait, since the next card phase would end at once with an
  // empty one.
  Hand().ShowBattleCard("1+1001|1+2001|1+6001");
  if (Game().IsInPhase(GamePhase::CardUsage)) return;
  LevelPlayer(PlayStyle::Plain).PlayUntil([] { return Game().IsInPhase(GamePhase::CardUsage); }, kLongestWait);
}

std::vector<std::string> BoardFaults() {
  std::vector<std::string> faults;
  size_t units = 0, buildings = 0;
  for (const Ref<MyGrid>& cell : Board().AllGrids) {
    const auto check = [&](bool holds, std::string_view fault) {
      if (!holds) faults.push_back(fmt::format("{},{}: {}", cell->index.x, cell->index.y, fault));
    };
    check(cell->HoldsUnits() == !cell->Units.empty() && (cell->Units.empty() || !cell->building), "its type is wrong");
    check(cell->IsUnlocked() != cell->thicket->IsActive(), "its thicket is wrong");
    for (const Ref<StatusC>& unit : cell->Units) check(StandsOn(unit, *cell), "a unit does not stand there unhurt");
    units += cell->Units.size();
    buildings += !!cell->building;
  }
  // A building carries one figure like a unit does. A hero, six soldiers and two buildings need
  // exactly nine, so a figure left behind in the scene shows up here.
  if (const size_t figures = FindComponents<StatusC>().size(); figures != units + buildings) {
    faults.push_back(fmt::format("{} figures for {} units and {} buildings", figures, units, buildings));
  }
  return faults;
}

AtTheBoard::AtTheBoard() { EnterHall(); }

}  // namespace ember
