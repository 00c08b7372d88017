// What an enemy leaves behind: by chance it throws pickups, and then it goes.
#pragma once

#include <string>
#include <vector>

#include "engine/object/object.h"
#include "engine/store/template.h"

namespace ember {

class DropItemC : public Component {
 public:
  // In a template "Prefabs/Event/Pickup:35", or without the chance.
  struct ItemDrop {
    Template itemPrefab = nullptr;
    int dropChance = 20;
    friend void ParseValue(std::string_view text, ItemDrop& drop);
  };

  // Tries the first `count` drops. With `mustGive` the text is a single entry.
  void StartReward(const std::string& text, int count, bool mustGive);

  EMBER_FIELDS(itemDropSetting, randomPosition, dropUpward)

  std::vector<ItemDrop> itemDropSetting{1};
  float randomPosition = 1;
  float dropUpward = 0;
};

}  // namespace ember
