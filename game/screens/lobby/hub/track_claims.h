// The claims of the welcome track are the text of one record, a flag for each tier: "1|0|0".
#pragma once

#include <cstddef>

namespace ember {

// A flag that the record lacks reads as not claimed.
bool IsTierClaimed(size_t tier);
// Sends the record.
void NoteTierAsClaimed(size_t tier);

}  // namespace ember
