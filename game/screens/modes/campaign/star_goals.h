// A level's `ThreeStar` holds the goals for its second and third star, "3#1*30": each a kind, and for some a target.
#pragma once

#include <string>
#include <string_view>
#include <vector>

namespace ember {

// What the player reads for one goal; empty when it is missing or of no known kind.
std::string GetThreeStarConditionDescription(const std::vector<std::string>& goals, size_t index);
// Those of the two goals that are not empty, joined by "#".
std::string GetThreeStarConditionText(std::string_view threeStar);

}  // namespace ember
