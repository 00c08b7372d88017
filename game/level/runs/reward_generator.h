// Stands where an enemy fell, and throws out what he leaves.
#pragma once

#include <string_view>

#include "engine/store/template.h"

namespace ember {

struct PickupEntry;

class RewardGenerator : public Component {
 public:
  static constexpr float kLifetime = 2;

  // Gold of the run.
  void GenerStone(int stone) const;
  // By chance, so many draws from the level's rewards; an elite's are one entry. It then removes itself.
  void GeneratorRewardThing(std::string_view boxAndMonsterReward, int rewardNum, bool isJingYing) const;

  EMBER_FIELDS(itemPrefab)

  Template itemPrefab = nullptr;

 private:
  void Throw(const PickupEntry& entry) const;
};

}  // namespace ember
