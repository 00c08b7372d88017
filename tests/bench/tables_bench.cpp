// What the thirty tables cost: the time to read them all, the memory that they keep, and a look-up by id.
#include <benchmark/benchmark.h>
#include <malloc.h>

#include "engine/base/build.h"
#include "engine/base/files.h"
#include "game/data/tables/table_set.h"
#include "tests/bench/bench.h"

namespace ember {
namespace {

void ReadAll(AllConfigController& tables) {
  for (const std::string_view name : TableNames()) {
    tables.TakeTable(name, ReadFile(ContentFolder() / TableFile(name)).value());
  }
}

double BytesInUse() { return static_cast<double>(mallinfo2().uordblks + mallinfo2().hblkhd); }

// The budget: 60 ms and 40 MB.
void LoadAllTables(benchmark::State& state) {
  for (auto _ : state) {
    const double before = BytesInUse();
    AllConfigController tables;
    ReadAll(tables);
    state.counters["MB"] = (BytesInUse() - before) / 1e6;
  }
}
BENCHMARK(LoadAllTables)->Unit(benchmark::kMillisecond);

void LookUpASkillLevel(benchmark::State& state) {
  AllConfigController tables;
  ReadAll(tables);
  int round = 0;
  for (auto _ : state) benchmark::DoNotOptimize(tables.GetSkillsLvid(101 + ++round % 64, 2));
}
BENCHMARK(LookUpASkillLevel);

}  // namespace

void RunBench(BenchArguments) { benchmark::RunSpecifiedBenchmarks(); }

}  // namespace ember
