/*
 * Opens a chest at most once. A touch and the end of the level both lead into Open and differ only
 * in the speed handed to the pickups; Open swaps the pictures, then draws a reward for each
 * pickup.
 */
#include "game/combat/pickups/chest_reward.h"

#include "engine/base/random.h"
#include "engine/base/text.h"
#include "engine/object/types.h"
#include "engine/time/delayed.h"
#include "game/combat/pickups/add_item.h"

namespace ember {
namespace {

const RegisterComponent<ChestReward> kRegistered("ChestReward");

constexpr float kHurriedFlySpeed = 45;
constexpr float kThrowHeight = 2;

}  // namespace

bool IsHeroObject(const Object& object) { return Contains(object.Name(), "Hero"); }

void ChestReward::CleanOpenChest(const Object& opener) { Open(opener, kHurriedFlySpeed); }

void ChestReward::OnContact(Collider& other) { Open(other.Owner(), AddItemC::kUsualFlySpeed); }

void ChestReward::Open(const Object& opener, float flySpeed) {
  if (isOpen || !IsHeroObject(opener)) return;
  // Set before the pickups appear, so further touches return at once.
  isOpen = true;
  for (const Ref<Object>& hidden : {shutObject, randarObject}) hidden->SetActive(false);
  for (const Ref<Object>& shown : {openObject, grayRandarObject, VfxObj}) shown->SetActive(true);
  animator->SetEnabled(true);
  // The lambda holds its own reference to the effect and needs nothing of the chest.
  CallAfter(*VfxObj, 1, [effect = VfxObj] { effect->SetActive(false); });

  for (int left = RandomInt(3, 5); left > 0; --left) {
    const std::optional<PickupEntry> entry = CalResultReward(rewardStr);
    // None depends on the text alone, so further draws would give none too: the chest opens empty.
    if (!entry) return;
    const Ref<Object> pickup = Instantiate(itemPrefab, {.position = Owner().Position() + kUp * kThrowHeight});
    pickup->GetBelow<AddItemC>()->SetRewardStart(*entry, flySpeed);
  }
}

}  // namespace ember
