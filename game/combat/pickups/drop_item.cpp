/*
 * Rolls for drops in two stages, once for the whole and once for each setting, and throws a pickup
 * for each success. With the defaults of 20 and 20 a drop comes in about 4 of 100 cases.
 */
#include "game/combat/pickups/drop_item.h"

#include <ranges>

#include "engine/object/types.h"
#include "engine/time/delayed.h"
#include "game/combat/pickups/add_item.h"
#include "game/combat/unit/chance.h"
#include "game/data/text_forms.h"

namespace ember {
namespace {

const RegisterComponent<DropItemC> kRegistered("DropItemC");

constexpr int kChanceOfAnyDrop = 20;
constexpr float kFlySpeed = 30;
constexpr float kLifetime = 2;

}  // namespace

void ParseValue(std::string_view text, DropItemC::ItemDrop& drop) {
  const std::vector<std::string> parts = Split(text, ':');
  ParseValue(parts[0], drop.itemPrefab);
  // Without a second part the chance keeps its value, 20 by default.
  if (parts.size() > 1) ParseValue(parts[1], drop.dropChance);
}

void DropItemC::StartReward(const std::string& text, int count, bool mustGive) {
  // Comes first, so the object also goes when nothing drops.
  DestroyAfter(Owner(), kLifetime);
  if (IsEmptyList(text) || (!mustGive && !Chance(kChanceOfAnyDrop))) return;
  for (const ItemDrop& drop : itemDropSetting | std::views::take(count)) {
    if (PercentRoll() > drop.dropChance) continue;
    const Vec3 aside{RandomFloat(0, randomPosition), dropUpward, RandomFloat(0, randomPosition)};
    const Ref<Object> pickup = Instantiate(drop.itemPrefab, {.position = Owner().Position() + aside});
    // The dereference needs a text with an entry, so the test above must turn away "" and "0".
    pickup->GetBelow<AddItemC>()->SetRewardStart(mustGive ? ParsePickupEntry(text) : *CalResultReward(text), kFlySpeed);
  }
}

}  // namespace ember
