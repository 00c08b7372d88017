#pragma once

#include <string>

namespace ember {

// The compiler's name of a function or type as the source spells it.
std::string ReadableSymbol(const char* symbol);

}  // namespace ember
