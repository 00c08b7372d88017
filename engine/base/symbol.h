// The compiler's names of functions and types, made readable for the log.
#pragma once

#include <string>

namespace ember {

// As the source spells it.
std::string ReadableSymbol(const char* symbol);
// The function whose code lies at this address: "Lantern::Step", without namespace, arguments and result. A lambda
// counts as the function around it. Empty for code that is not the project's.
std::string FunctionAt(const void* address);

}  // namespace ember
