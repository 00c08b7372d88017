// What a floor holds. Shop, events, enemies and rewards go to cells off the main path, by chance; then open cells at
// the border become trees or obstacles, wherever that cuts no content off.
#pragma once

#include <functional>

#include "game/level/runs/floor/floor.h"

namespace ember {

struct ContentPlan {
  Vec2 events{0}, enemies{0}, rewards{0};  // how many: least and most
  int mostThings = 0;                      // the shop included, which always finds a place
  bool hasShop = false;
  float treeChance = 0, obstacleChance = 0;  // above 1: in percent
  // Both give an open cell when they cannot make one.
  std::function<CellContent()> makeEvent, makeEnemy;
};

void AssignRandomGridTypes(Floor& floor, const ContentPlan& plan);

// Every fourth floor has a boss on the one cell that leads into the end cell.
constexpr bool IsBossFloor(int level) { return level % 4 == 0; }
// Floors from one shop to the next.
int GetRandomShopRefreshInterval(Vec2 range);

}  // namespace ember
