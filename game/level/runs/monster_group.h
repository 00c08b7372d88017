#pragma once

#include <string>
#include <string_view>

#include "engine/base/number.h"
#include "engine/base/text.h"

namespace ember {

// A group of monsters on a map, from the text "3001|3002+5+0.8". Throws for another form.
struct MonsterGroup {
  explicit MonsterGroup(std::string_view text) {
    const std::vector<std::string> fields = Split(text, '+');
    ids = fields.at(0);
    count = ParseInt(fields.at(1));
    strength = ParseFloat(fields.at(2));
  }

  std::string ids;  // the creatures among which it is drawn, joined by "|"
  int count = 0;
  float strength = 1;
};

}  // namespace ember
