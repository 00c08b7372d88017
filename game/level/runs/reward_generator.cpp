/*
 * Turns what a fallen enemy leaves into pickups: each entry, fixed or drawn, ends in one throw
 * that creates the item, gives it its reward and tosses it up and aside.
 */
#include "game/level/runs/reward_generator.h"

#include "engine/object/types.h"
#include "engine/time/delayed.h"
#include "game/combat/pickups/add_item.h"
#include "game/combat/unit/chance.h"
#include "game/data/text_forms.h"

namespace ember {
namespace {

const RegisterComponent<RewardGenerator> kRegistered("RewardGenerator");

constexpr int kDropChance = 20, kDropChanceOfElite = 30;
constexpr float kThrowSpeed = 3;

}  // namespace

void RewardGenerator::GenerStone(int stone) const { Throw(ParsePickupEntry(fmt::format("0:0:{}", stone))); }

void RewardGenerator::GeneratorRewardThing(std::string_view boxAndMonsterReward, int rewardNum, bool isJingYing) const {
  // Comes before the draw, so that the object goes even when nothing drops. GenerStone alone
  // doesn't remove it.
  DestroyAfter(Owner(), kLifetime);
  if (IsEmptyList(boxAndMonsterReward) || !Chance(isJingYing ? kDropChanceOfElite : kDropChance)) return;
  for (int i = 0; i < rewardNum; ++i) {
    // An elite's text is parsed whole, so its throws are alike; for others each throw draws anew.
    Throw(isJingYing ? ParsePickupEntry(boxAndMonsterReward) : CalResultReward(boxAndMonsterReward).value());
  }
}

// Braces keep the draws in their order.
void RewardGenerator::Throw(const PickupEntry& entry) const {
  const Vec3 beside{RandomFloat(0, 1), 1, RandomFloat(0, 1)};
  const Vec3 way{RandomInt(-1, 1), RandomFloat(1, 1.2f), RandomInt(-1, 1)};
  AddItemC& pickup = *Instantiate(itemPrefab, {.position = Owner().Position() + beside})->Get<AddItemC>();
  pickup.SetRewardStart(entry, AddItemC::kUsualFlySpeed);
  pickup.Toss(way * kThrowSpeed);
}

}  // namespace ember
