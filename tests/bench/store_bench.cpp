// What the store costs: a stored list of 200 records, 1.5 MB of table rows, a commit, and an instance of a small
// prefab.
#include <benchmark/benchmark.h>

#include "engine/object/types.h"
#include "engine/store/json.h"
#include "engine/store/preferences.h"
#include "engine/store/template.h"
#include "engine/time/frame.h"
#include "tests/bench/bench.h"

namespace ember {
namespace {

// One set of fields serves the JSON list, the table rows and, through Spark, the attributes of a
// prefab. The first two go by other names outside, entryId and entryLevel; the rest keep the names
// of their members.
struct Entry {
  int id = 1001, level = 12, amount = 34567;
  std::string note = "攻击提高15点。";

  void Fields(auto& v) {
    v("entryId", id);
    v("entryLevel", level);
    EMBER_VISIT(v, amount, note);
  }
};

struct Spark : Component, Entry {};
// Makes the component known under the tag that the prefab below uses.
const RegisterComponent<Spark> kSpark("BenchSpark");

// New runs once, and its result is copied into every place of the list.
std::vector<Rec<Entry>> Entries(int count) { return std::vector(count, New<Entry>()); }

void ReadChangeAndStore200Records(benchmark::State& state) {
  // Writing and reading take the same form, as the text stored in one round is what the next one
  // reads.
  const JsonForm form{.spaced = true, .wrapLongs = true, .raiseInnerNames = true};
  Preferences::SetText("list", WriteJson(Entries(200), form));
  for (auto _ : state) {
    std::vector<Rec<Entry>> entries;
    ReadStrictJson(Preferences::GetText("list"), entries, form);
    // Makes each round store another text: the amount goes from 34567 to 34568, then to 34569, and
    // so on.
    ++entries[0]->amount;
    Preferences::SetText("list", WriteJson(entries, form));
  }
}
BENCHMARK(ReadChangeAndStore200Records)->Unit(benchmark::kMicrosecond);

void Commit20Kilobytes(benchmark::State& state) {
  int round = 0;
  for (auto _ : state) {
    // The letter changes with each round, b first and a again at the 26th, so that every commit
    // has something new to write.
    Preferences::SetText("list", std::string(20'000, 'a' + ++round % 26));
    Preferences::Commit();
  }
}
BENCHMARK(Commit20Kilobytes)->Unit(benchmark::kMicrosecond);

void ReadTables(benchmark::State& state) {
  // Written once, outside the timed loop. At 1.5 MB a row takes about 75 bytes; the counter shows
  // the true size.
  const std::string text = WriteJson(Entries(20'000));
  for (auto _ : state) benchmark::DoNotOptimize(ReadTable<Entry>(text));
  state.counters["bytes"] = text.size();
}
BENCHMARK(ReadTables)->Unit(benchmark::kMillisecond);

void MakeAndDestroyAPrefab(benchmark::State& state) {
  AddTemplates(R"(<prefab name="Bench" tag="Spark" layer="14"> <BenchSpark entryId="3" amount="20"/>
                    <object name="Body" place="0 1 0" scale="2"> <BenchSpark note="red"/> </object>
                    <object name="Tail" angles="45 0 0"> <BenchSpark entryLevel="2"/> </object>
                  </prefab>)");
  for (auto _ : state) {
    Destroy(Instantiate("Bench"));
    // No frames run here, so the two phases are run by hand. Each round thus pays for starting and
    // freeing its own objects instead of leaving them to pile up.
    RunPhase(Phase::Starts);
    RunPhase(Phase::Freeing);
  }
}
BENCHMARK(MakeAndDestroyAPrefab)->Unit(benchmark::kMicrosecond);

}  // namespace

// Needs no game and no login, since each benchmark makes its own data.
void RunBench(BenchArguments) { benchmark::RunSpecifiedBenchmarks(); }

}  // namespace ember
