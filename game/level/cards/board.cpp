/*
 * Keeps the cells of both sides and what stands on them, and finds cells by index, by neighbour,
 * by unit or by a point of the screen. The cells are gathered from the scene once, on creation,
 * and the searches by index go through these two lists. Filling a cell gives it a number from one
 * counter shared by both sides. FilledCells sorts by that number, so whoever walks its result
 * meets the cells in the order of their filling, whichever side they are on.
 */
#include "game/level/cards/board.h"

#include <algorithm>
#include <array>

#include "engine/draw/camera.h"
#include "engine/draw/world_sprite.h"
#include "engine/object/types.h"
#include "engine/space/queries.h"
#include "engine/time/tween.h"
#include "game/combat/look/vfx.h"
#include "game/combat/unit/status.h"
#include "game/data/tables/all_config_controller.h"
#include "game/level/cards/board_look.h"
#include "game/level/cards/buildings.h"
#include "game/level/cards/draws.h"
#include "game/level/cards/game_manager.h"
#include "game/level/level_parts.h"
#include "game/level/level_view.h"
#include "game/level/units/unit_manager.h"
#include "game/level/units/vfx_creater.h"

namespace ember {
namespace {

const RegisterComponent<MyGrid> kCell("MyGrid");
const RegisterComponent<GridSystem> kBoard("GridSystem");

constexpr int kMostSoldiers = 100;
constexpr LayerMask GridLayerMask = MaskOf(13);
constexpr float kRayLength = 120;
constexpr float kCameraReturnSeconds = 0.8f;  // a cell is won while the camera comes back from the field

// By GridDir.
constexpr std::array<Vec2, 8> kSteps{{{0, 1}, {0, -1}, {-1, 0}, {1, 0}, {-1, 1}, {1, 1}, {-1, -1}, {1, -1}}};
// The first four steps of the table are the straight ones and the rest are diagonal, so a search
// through the first four leaves the diagonals out. The table and GridDir must keep the same order.
constexpr int kStraightSteps = 4;

// Locked cells are inactive objects, and a search without the hidden ones would miss them.
Cells CellsBelow(Ref<Object> parent) { return parent ? parent->GetAllBelow<MyGrid>(Hidden::Include) : Cells(); }

Cells Those(Cells cells, bool unlocked) {
  std::erase_if(cells, [&](const Ref<MyGrid>& cell) { return cell->IsUnlocked() != unlocked; });
  return cells;
}

Ref<MyGrid> Find(const Cells& cells, Vec2 index) {
  const auto found = std::ranges::find_if(cells, [&](const Ref<MyGrid>& cell) { return cell->index == index; });
  return found == cells.end() ? Ref<MyGrid>() : *found;
}

int NextFilling() {
  // Never set back, since only the order of the numbers counts and not their size.
  static int fillings = 0;
  return ++fillings;
}

Cells Neighbours(const GridSystem& board, Ref<MyGrid> cell, int directions) {
  Cells neighbours;
  for (int dir = 0; dir < directions; ++dir) {
    if (const Ref<MyGrid> next = board.GetGroundCell(cell, static_cast<GridDir>(dir))) neighbours.push_back(next);
  }
  return neighbours;
}

}  // namespace

int MyGrid::Level() const {
  if (building) return building->CurLevel;
  // When the first unit is gone, the troop falls through to level 1.
  if (HoldsTroop() && Units.front()) return Units.front()->myLevel;
  return HoldsUnits() ? 1 : 0;
}

// The size is made signed before the subtraction. A merge may leave 107 units on a cell, and the
// room is then 0 and not a huge number.
int MyGrid::Room() const { return std::max(kMostSoldiers - static_cast<int>(Units.size()), 0); }

void MyGrid::SetUnit(const std::vector<Ref<StatusC>>& units, ember::CardType cardType) {
  // Must stand before the insertion. Only an empty cell gets a new number, so units that join
  // others do not change the cell's turn.
  if (Units.empty()) filling = NextFilling();
  CardType = cardType;
  Units.insert(Units.end(), units.begin(), units.end());
}

void MyGrid::SetBuilding(Ref<Building> built) {
  building = built;
  CardType = ember::CardType::Building;
  filling = NextFilling();
}

void MyGrid::RemoveUnit() {
  Units.clear();
  CardType = ember::CardType::NUll;
  CurPeople = 0;
}

void MyGrid::ExchangeUnits(MyGrid& other) {
  std::swap(Units, other.Units);
  std::swap(CardType, other.CardType);
  std::swap(CurPeople, other.CurPeople);
  // Both cells count as filled anew, this one before the other. Buildings are not exchanged.
  for (MyGrid* cell : {this, &other}) cell->filling = NextFilling();
}

void MyGrid::AddPeople(int people, bool useYearBuildingFloatTextOffset) {
  if (people == 0) return;
  // The cell must hold a unit: at() throws on an empty one.
  const Rec<Creature> creature = Tables().GetBaseCreatureDataByID(Units.at(0)->characterId);
  const int room = Room();
  CurPeople += people;
  // With 10 people to a unit, 7 waiting and 15 new make 22, which gives 2 units and leaves 2
  // people waiting. An UpLeader of 0 would divide by zero, so nobody grows then and the people
  // just add up.
  const int grown = creature->UpLeader > 0 ? Truncate(CurPeople / creature->UpLeader) : 0;
  CurPeople = Truncate(CurPeople - creature->UpLeader * grown);
  // The people of all grown units are already taken off above, so those who find no room are not
  // kept: with 2 grown and room for 1, one unit comes and the other is lost.
  const int newUnits = std::min(grown, room);

  // Names new units first. A full cell says so even if the people would not have made a unit, and
  // otherwise the people gained are shown.
  const std::string text = newUnits > 0 ? fmt::format("单位+{}", newUnits)
                           : room == 0  ? "人口已满"
                                        : fmt::format("人口+{}", people);
  useYearBuildingFloatTextOffset ? View().ShowYearText(Owner(), kOverCell, text)
                                 : ShowBoardText(Owner(), kOverCell, text);
  if (newUnits > 0) Armies().FarmSpawnTroop(creature, *this, newUnits);
  ShowBoardEffect(VfxCreater::FarmAddVfx, Owner());
}

void MyGrid::Win() {
  // The effect takes its place and picture from the thicket, so it is made before the cell is
  // switched on and OnEnabled hides that thicket.
  const Ref<Object> leaves =
      thicket ? ShowEffect(FindTemplate("Prefabs/Board/ThicketGoes"), {.position = thicket->Position()}, 3) : nullptr;
  if (leaves) {
    const Ref<Object> bush = leaves->Child("Bush");
    bush->Get<WorldSprite>()->sprite = thicket->Get<WorldSprite>()->sprite;
    // The bush waits 0.8 seconds for the camera and shrinks for 0.6, so it is gone after 1.4.
    ScaleTo(bush, Vec3(0), 0.6f)->SetEase(Ease::InBack)->SetDelay(kCameraReturnSeconds);
  }
  Owner().SetActive(true);
}

void MyGrid::OnEnabled() {
  // Runs however the cell is switched on, so a cell opened without Win loses its thicket too, only
  // without the leaves.
  if (thicket) thicket->SetActive(false);
}

void GridSystem::OnCreated() {
  AllGrids = CellsBelow(MyGrids);
  AllGrids_Enemy = CellsBelow(EnemyGrids);
}

void GridSystem::InitMapTex(std::string_view mapName) {
  for (const Ref<WorldSprite>& picture : Owner().GetAllBelow<WorldSprite>(Hidden::Include)) {
    // The name is built from the picture now shown, so it must still be the plain one: "cell0"
    // finds its skin, but one that already bears a land's name would get a second prefix. Without
    // a skin the picture stays.
    const Sprite skin = FindSprite("Land", fmt::format("{}_{}", mapName, picture->sprite->name));
    if (skin) picture->sprite = skin;
  }
}

bool GridSystem::IsEnemyGrid(Ref<MyGrid> cell) const {
  return std::ranges::find(AllGrids_Enemy, cell) != AllGrids_Enemy.end();
}

Cells GridSystem::GetActiveGrids() const { return Those(AllGrids, true); }
Cells GridSystem::GetActiveEnemyGrids() const { return Those(AllGrids_Enemy, true); }
Ref<MyGrid> GridSystem::FindGridByIndex(Vec2 index) const { return Find(AllGrids, index); }
Ref<MyGrid> GridSystem::FindEnemyGridByIndex(Vec2 index) const { return Find(AllGrids_Enemy, index); }

Vec2 GridSystem::GetDir(GridDir dir) { return kSteps.at(static_cast<size_t>(dir)); }

Ref<MyGrid> GridSystem::GetGroundCell(Ref<MyGrid> cell, GridDir dir) const {
  // From cell 1,2 the step UpRight leads to 2,3. The search stays in the list of the cell's own
  // side, so no cell across the field is ever a neighbour.
  const Ref<MyGrid> next = Find(IsEnemyGrid(cell) ? AllGrids_Enemy : AllGrids, cell->index + GetDir(dir));
  return next && next->IsUnlocked() ? next : Ref<MyGrid>();
}

Cells GridSystem::GetGroundCells4(Ref<MyGrid> cell) const { return Neighbours(*this, cell, kStraightSteps); }
Cells GridSystem::GetGroundCells8(Ref<MyGrid> cell) const { return Neighbours(*this, cell, kSteps.size()); }

Cells GridSystem::GetAdjacentUnlockedGrids(int count) const {
  Cells touching = Those(AllGrids, false);
  // Keeps the locked cells with an unlocked one straight beside them; touching at a corner is not
  // enough.
  std::erase_if(touching, [&](const Ref<MyGrid>& cell) { return GetGroundCells4(cell).empty(); });
  return SomeOf(touching, count);
}

Cells GridSystem::GetRandomUnUseGrids(int count) const { return SomeOf(Those(AllGrids, false), count); }

Ref<MyGrid> GridSystem::GetRandomUnUseGrid() const {
  const Cells one = GetRandomUnUseGrids(1);
  return one.empty() ? Ref<MyGrid>() : one.front();
}

std::vector<Vec3> GridSystem::GetTroopPosition(int troopCount) const {
  if (troopCount < 1 || troopCount > TroopPositions->ChildCount()) return {};
  std::vector<Vec3> places;
  // Children count from 0, so a troop of 3 takes its places from child 2.
  for (const Object* marker : TroopPositions->Child(troopCount - 1)->PeekChildren()) {
    places.push_back(marker->LocalPosition());
  }
  return places;
}

Cells FilledCells() {
  const Ref<GridSystem> board = GameManager::Instance ? Game().gridSystem : nullptr;
  if (!board) return {};
  Cells cells = board->AllGrids;
  cells.insert(cells.end(), board->AllGrids_Enemy.begin(), board->AllGrids_Enemy.end());
  // Goes by what stands on the cell, since a cell keeps its old number after it is emptied.
  std::erase_if(cells, [](const Ref<MyGrid>& cell) { return !cell || (cell->Units.empty() && !cell->building); });
  std::ranges::sort(cells, {}, [](const Ref<MyGrid>& cell) { return cell->filling; });
  return cells;
}

Ref<MyGrid> CellOf(Ref<StatusC> unit) {
  const auto holdsHim = [&](const Ref<MyGrid>& cell) { return std::ranges::count(cell->Units, unit) > 0; };
  const Cells cells = FilledCells();
  const auto home = std::ranges::find_if(cells, holdsHim);
  return home == cells.end() ? Ref<MyGrid>() : *home;
}

Ref<MyGrid> CellAt(Vec2 screenPoint) {
  const Ref<Camera> camera = Camera::Main();
  // The mask lets the ray hit only the cells' layer, so a figure standing in front does not catch
  // it.
  const auto hit = camera ? NearestHit(camera->RayAt(screenPoint), kRayLength, {GridLayerMask}) : std::nullopt;
  // The collider may belong to an object below the cell, so the cell is looked for upwards from
  // it.
  return hit ? hit->collider->Owner().GetAbove<MyGrid>() : Ref<MyGrid>();
}

}  // namespace ember
