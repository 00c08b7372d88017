// Every benchmark has the same `main` (main.cpp). Like a test it gets an empty data folder and a clock that moves only
// with the frames.
#pragma once

#include <span>

namespace ember {

// Of the command line, without the program's name and the options "--benchmark_...".
using BenchArguments = std::span<char* const>;

// Each NAME_bench.cpp has its own: it sets its stage, and measures.
void RunBench(BenchArguments arguments);

}  // namespace ember
