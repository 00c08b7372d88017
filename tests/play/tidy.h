// Looks over the canvases as a careful player would: nothing is cut off or outside the canvas, nothing covers a text
// or a button, and texts keep to the small forms (writing.h). What lies behind a mask or an opaque screen is not looked
// at, nor what is scrolled out of sight.
#pragma once

#include <string>
#include <vector>

namespace ember {

// One line for each flaw of the frame as it was last laid out.
std::vector<std::string> UntidyThings();
// The same in the widest and in the narrowest canvas, which it leaves set. Frames pass.
std::vector<std::string> UntidyInBothWidths();

}  // namespace ember
