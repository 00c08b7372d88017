// A family as the text that is stored, on one line:
//
//   { "_t" : "PlayerSkillsInfo", "C" : [], "PlayerId" : NumberLong(0),
//     "SkillList" : [{ "SkillId" : 124, "Level" : 1 }] }
#pragma once

#include <string>
#include <string_view>

#include "engine/store/json.h"

namespace ember {

inline JsonForm StoredForm(std::string_view familyName) {
  return {.spaced = true,
          .wrapLongs = true,
          .raiseInnerNames = true,
          .tagName = "_t",
          .tag = familyName,
          .extras = {{"_id", ""}, {"C", "[]"}}};
}

template <class Family>
std::string WriteFamily(const Family& family) {
  return WriteJson(family, StoredForm(Family::kName));
}

// The empty text is a new family. Throws JsonError, and nothing else, whatever the text.
template <class Family>
Family ReadFamily(std::string_view text) {
  Family family;
  if (!text.empty()) ReadStrictJson(text, family, StoredForm(Family::kName));
  return family;
}

}  // namespace ember
