// The small forms of what a player reads, which are the same everywhere: full-width signs in Chinese, "×" before a
// count, no brace left over from a pattern, and no decimal that says nothing.
#pragma once

#include <string>
#include <string_view>

namespace ember {

// What is wrong with a text without colour tags, or nothing.
std::string WrongForm(std::string_view text);

}  // namespace ember
