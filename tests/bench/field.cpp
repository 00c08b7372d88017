/*
 * Sets two mirrored armies among random trees, under one root object that the destructor destroys,
 * and runs their fight frame by frame. The constructor must seed before it builds, because
 * planting, damage and the pauses between attacks draw from one random sequence. The soldiers
 * fight by themselves; Step advances the engine and, once in 60 frames, folds their state into the
 * checksum. The fallen stay in the list, so its order and length hold for the whole fight.
 */
#include "tests/bench/field.h"

#include <algorithm>
#include <cmath>

#include "engine/base/random.h"
#include "engine/draw/world_sprite.h"
#include "engine/store/template.h"
#include "tests/bench/field_soldier.h"
#include "tests/support/support.h"

namespace ember {
namespace {

constexpr int kTrees = 60;
constexpr float kFront = 12;      // how far from the middle each army's first row stands
constexpr float kSpacing = 0.7f;  // in the ranks

constexpr const char* kTemplates = R"(
<prefab name="Field">
  <WalkArea size="48 34"/>
  <object name="Camera" place="0 30 -30" angles="45 0 0"> <Camera size="9"/> </object>
  <object name="Ground" tag="Ground" layer="8"> <Collider form="box" size="48 1 34" center="0 -0.5 0"/> </object>
  <object name="Grass" angles="90 0 0">
    <WorldSprite sprite="Land[gr_fill]" size="48 34" lying="true" tiled="true" order="-10000"/>
  </object>
</prefab>
<prefab name="FieldTree" layer="11">
  <Obstacle radius="0.3"/> <Collider form="capsule" radius="0.3" height="2" center="0 1 0"/>
  <WorldSprite density="150" pivot="0.5 0.07"/>
</prefab>
<prefab name="FieldSoldier" layer="9">
  <Agent radius="0.25" speed="3"/> <Collider form="capsule" radius="0.25" height="1" center="0 0.5 0" body="true"/>
  <Figure/> <Animator/>
</prefab>
<prefab name="FieldBlow" layer="14"> <FieldShot/> <Collider radius="0.15" trigger="true" body="true"/> </prefab>
<prefab name="FieldArrow" layer="14">
  <FieldShot/> <Collider radius="0.15" trigger="true" body="true"/>
  <object angles="90 -90 0"> <WorldSprite sprite="fx_arrow" density="160" lying="true" order="10000"/> </object>
</prefab>)";

// Takes the raw bytes, so T must have no padding, and a difference in the last bit of one float
// already counts.
template <class T>
uint64_t HashOfBytes(const T& value, uint64_t hash) {
  return Hash({reinterpret_cast<const char*>(&value), sizeof value}, hash);
}

}  // namespace

Field::Field(int figures, uint64_t seed) {
  SeedRandom(seed);
  AddTemplates(kTemplates, "field");
  root_ = Instantiate("Field");
  PlantTrees();
  Muster(0, figures / 2);
  Muster(1, figures / 2);
}

Field::~Field() {
  Destroy(root_);
  RunFrames();
}

void Field::PlantTrees() {
  for (int i = 0; i < kTrees; ++i) {
    // Braces make the two draws run from left to right; as arguments in parentheses they could
    // come in either order, and builds would plant different woods. x lies between -11 and 11, a
    // unit short of the front ranks.
    const Vec3 place{RandomFloat(1 - kFront, kFront - 1), 0, RandomFloat(-13, 13)};
    const auto picture = Instantiate("FieldTree", {root_, place})->Get<WorldSprite>();
    picture->sprite = FindSprite("Land", i % 3 ? "MapSenLin_tree1" : "MapSenLin_tree3");
    picture->order = OrderAt(place);
  }
}

// Every army has the same proportions, so that all sizes fight the same kind of fight. Its rear third are archers.
void Field::Muster(int side, int count) {
  // Makes a row about 4.5 times as long as the army is deep: 200 soldiers give sqrt(900) = 30 in a
  // row and 7 rows, the last one part full.
  const int perRow = static_cast<int>(std::sqrt(count * 4.5f));
  for (int i = 0; i < count; ++i) {
    // Whole-number division picks the row. With 30 in a row, soldier 31 is in row 1 at place 1: x
    // is 12.7 and z is (1 - 15) * 0.7 = -9.8.
    const float x = kFront + i / perRow * kSpacing, z = (i % perRow - perRow / 2) * kSpacing;
    const auto soldier = Instantiate("FieldSoldier", {root_, Vec3(side ? x : -x, 0, z)})->Add<FieldSoldier>();
    soldier->Enlist(side, 3 * i >= 2 * count);
    soldiers_.push_back(soldier);
  }
}

void Field::Step() {
  RunFrames();
  if (++frames_ % 60 != 0) return;
  for (const Ref<FieldSoldier>& soldier : soldiers_) {
    checksum_ = HashOfBytes(soldier->Owner().Position(), HashOfBytes(soldier->Health(), checksum_));
  }
}

bool Field::IsJoined() const {
  return std::ranges::any_of(soldiers_, [](const auto& soldier) { return soldier->Health() < soldier->kFullHealth; });
}

bool Field::HasQuarterFallen() const {
  const auto fallen = std::ranges::count_if(soldiers_, [](const auto& soldier) { return soldier->Health() <= 0; });
  // Both armies count together: of 50 soldiers the thirteenth death decides, since 4 * 12 is still
  // below 50.
  return 4 * fallen >= std::ssize(soldiers_);
}

std::vector<Ref<Agent>> Field::Agents() const {
  std::vector<Ref<Agent>> agents;
  for (const Ref<FieldSoldier>& soldier : soldiers_) agents.push_back(soldier->Owner().Get<Agent>());
  return agents;
}

}  // namespace ember
