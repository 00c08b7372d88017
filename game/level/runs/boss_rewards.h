// A boss's reward text: entries "type:weight:value", joined by "|". The value of type 1 is "id+count"; that of the
// types 2 and 3 is "quality+weight%quality+weight".
#pragma once

#include <string>
#include <string_view>

namespace ember {

// One entry by its weight, as a reward: "1:id:count", or "kind:quality:1". Empty when nothing can be drawn.
std::string getBossRewardLst(std::string_view szReward);

}  // namespace ember
