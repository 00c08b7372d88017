// Actions under whole-number keys, for systems that call each other without knowing each other.
#pragma once

#include <functional>
#include <map>
#include <memory>
#include <vector>

#include "game/core/locator.h"

namespace ember {

class IGameSystem {
 public:
  virtual ~IGameSystem() = default;
  // Fills `keyValues`.
  virtual void Register() = 0;
  void UnRegister() { keyValues.clear(); }
  void Dispatch(int key) const;

 protected:
  std::map<int, std::function<void()>> keyValues;
};

class GameSystem : public IFSystem {
 public:
  // The game has no members yet.
  explicit GameSystem(std::vector<std::unique_ptr<IGameSystem>> members = {});
  void Dispatch(int key) const;

 private:
  std::vector<std::unique_ptr<IGameSystem>> gameSystems;
};

namespace GameSystemKey {
// From 1.
int GenerateID();
}  // namespace GameSystemKey

}  // namespace ember
