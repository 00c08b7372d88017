#pragma once

#include <array>

namespace ember {

enum class Ease { Linear, InQuad, OutQuad, InOutQuad, OutCubic, OutQuint, InOutSine, OutBack, InBack, OutBounce };

constexpr auto EnumNames(Ease) {
  return std::array{"Linear",   "InQuad",    "OutQuad", "InOutQuad", "OutCubic",
                    "OutQuint", "InOutSine", "OutBack", "InBack",    "OutBounce"};
}

// How much of the way is done at this share of the time: exactly 0 at 0 and 1 at 1.
float Eased(Ease ease, float share);

}  // namespace ember
