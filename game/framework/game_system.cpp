/*
 * Passes a key to the members in their order, and each runs the action it has under that key, so
 * one key can start several. A key that nobody has does nothing.
 */
#include "game/framework/game_system.h"

#include <limits>

#include "engine/base/log.h"

namespace ember {

void IGameSystem::Dispatch(int key) const {
  if (const auto entry = keyValues.find(key); entry != keyValues.end()) entry->second();
}

GameSystem::GameSystem(std::vector<std::unique_ptr<IGameSystem>> members) : gameSystems(std::move(members)) {
  // Registered here, so the actions are in place before the first Dispatch.
  for (const auto& member : gameSystems) member->Register();
}

void GameSystem::Dispatch(int key) const {
  for (const auto& member : gameSystems) member->Dispatch(key);
}

int GameSystemKey::GenerateID() {
  static int last = 0;
  // At the largest int it logs and returns that number again, instead of overflowing.
  if (last < std::numeric_limits<int>::max()) return ++last;
  LogError("GameSystemKey ID 已达最大值 请检查游戏逻辑,现退出游戏");
  return last;
}

}  // namespace ember
