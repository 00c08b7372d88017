/*
 * Turns a line of text into the units of an army and plays two such armies against each other.
 * BeginFight opens the scene and seeds the random numbers, then has LineUp parse, place and make
 * the left army before the right, and starts the fight. FightToEnd advances frames until the scene
 * has a result or the time is up, and FightReport prints the scene's scores. The seed has to come
 * before the armies, because their places already draw from it.
 */
#include "tests/game/combat/army.h"

#include <algorithm>

#include "engine/base/number.h"
#include "engine/base/random.h"
#include "engine/base/text.h"
#include "tests/support/support.h"

namespace ember {
namespace {

constexpr float kSpacing = 0.5f;
constexpr float kFront = 10;
constexpr float kUntidiness = 0.03f;
constexpr int kLargestArmy = 600;

std::vector<UnitOrder> ReadArmy(std::string_view army) {
  std::vector<UnitOrder> orders;
  for (const std::string& group : Split(army, ',')) {
    const std::vector<std::string> leveled = Split(group, '@');
    const std::vector<std::string> counted = Split(leveled[0], '*');
    const auto id = TryParseInt(counted[0]);
    const auto count = counted.size() == 2 ? TryParseInt(counted[1]) : 1;
    const auto level = leveled.size() == 2 ? TryParseInt(leveled[1]) : 1;
    // An unreadable count or level is an empty optional, which compares as less than 1, so the two
    // range checks reject it as well.
    if (!id || count < 1 || level < 1 || counted.size() > 2 || leveled.size() > 2) {
      Fail("\"{}\" is not creature*count@level", group);
    }
    // Compared with the room that is left, so the cap holds across groups: after 590 units a group
    // of 10 still fits and one of 11 fails.
    if (*count > kLargestArmy - std::ssize(orders)) Fail("an army holds at most {} units", kLargestArmy);
    orders.insert(orders.end(), *count, {.creatureId = *id, .level = *level});
  }
  return orders;
}

const char* SideName(BattleTeam side) { return side == BattleTeam::BlueTeam ? "left" : "right"; }

}  // namespace

void LineUp(FightScene& scene, BattleTeam side, std::string_view army, int rowLength) {
  std::vector<UnitOrder> orders = ReadArmy(army);
  const int count = std::ssize(orders);
  for (int i = 0; i < count; ++i) {
    const int row = i / rowLength;
    const int inRow = std::min(count - row * rowLength, rowLength);
    orders[i].side = side;
    // Each row is centred on z 0 by its own length. Of 20 units in rows of 15, the first row spans
    // z -3.5 to 3.5, and the 5 left over stand half a unit behind it, from -1 to 1.
    orders[i].place = {-MarchDirection(side) * (kFront + row * kSpacing), 0,
                       (i % rowLength - (inRow - 1) * 0.5f) * kSpacing};
    // The march draws nothing, so without this every seed would repeat the same luck of the first clash.
    orders[i].place.x += RandomFloat(-kUntidiness, kUntidiness);
    orders[i].place.z += RandomFloat(-kUntidiness, kUntidiness);
    scene.Make(orders[i]);
  }
}

FightScene& BeginFight(std::string_view left, std::string_view right, int seed, bool showsPictures, int rowLength) {
  FightScene& scene = FightScene::Open();
  SeedRandom(seed);
  scene.showsPictures = showsPictures;
  LineUp(scene, BattleTeam::BlueTeam, left, rowLength);
  LineUp(scene, BattleTeam::RedTeam, right, rowLength);
  scene.Begin();
  return scene;
}

float FightToEnd(FightScene& scene, float limit) {
  int steps = 0;
  // Counts whole steps instead of adding up seconds, so no rounding error builds up. A fight that
  // is already decided takes 0 steps.
  for (; scene.Result() == FightScene::Winner::Open && steps < Round(limit / kFrameSeconds); ++steps) RunFrames();
  return steps * kFrameSeconds;
}

std::string FightReport(const FightScene& scene, float seconds) {
  // In the order of FightScene::Winner, whose value is the index; Open reads as "limit".
  static constexpr std::array kWinners = {"limit", "left", "right", "none"};
  std::array<int, 2> losses{};
  std::string table =
      fmt::format("{:<6}{:>9}{:>7}{:>6}{:>10}{:>10}\n", "side", "creature", "count", "lost", "dealt", "taken");
  for (const auto& [key, score] : scene.Scores()) {
    const auto [side, creature] = key;
    losses[static_cast<int>(side)] += score.lost;
    table += fmt::format("{:<6}{:>9}{:>7}{:>6}{:>10}{:>10}\n", SideName(side), creature, score.count, score.lost,
                         score.dealt, score.taken);
  }
  return fmt::format("winner {}\ntime {:.2f}\nlosses left {}, right {}\n{}", kWinners[static_cast<int>(scene.Result())],
                     seconds, losses[0], losses[1], table);
}

}  // namespace ember
