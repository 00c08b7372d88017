// What a step of the field costs, from the first hit until a quarter has fallen, beside the crowd library alone.
//
//   bench_field [PICTURE.png]     also draws the largest field, three seconds after the first hit
#include <recastnavigation/DetourCrowd.h>

#include <algorithm>

#include "engine/draw/picture.h"
#include "engine/space/agent.h"
#include "engine/space/crowd.h"
#include "engine/space/ground.h"
#include "tests/bench/bench.h"
#include "tests/bench/field.h"
#include "tests/bench/thread_time.h"
#include "tests/support/support.h"

namespace ember {
namespace {

constexpr int kSeed = 7;
constexpr int kRuns = 5;

// The bare library, whose agents are given the places, paths and stops of the field's before each step.
class LibraryAlone {
 public:
  explicit LibraryAlone(const Field& field) : agents_(field.Agents()) {}

  // Slot i of the crowd stands for agents_[i]. No agent is added through the library: setting
  // `active` is enough for its update to take a slot in, and a slot for whose agent OnMesh gives
  // null is passed over.
  void Follow() {
    for (int slot = 0; slot < std::ssize(agents_); ++slot) {
      dtCrowdAgent& twin = *crowd_->getEditableAgent(slot);
      const Walker* walker = agents_[slot]->OnMesh();
      twin.active = walker != nullptr;
      if (walker) Imitate(walker->InLibrary(), twin);
    }
  }
  void Step() { crowd_->update(kFrameSeconds, nullptr); }

 private:
  static void Imitate(const dtCrowdAgent& from, dtCrowdAgent& to) {
    to.state = from.state;
    to.params = from.params;
    to.targetState = from.targetState;
    to.targetRef = from.targetRef;
    for (const auto vector : {&dtCrowdAgent::npos, &dtCrowdAgent::vel, &dtCrowdAgent::dvel, &dtCrowdAgent::targetPos}) {
      std::copy_n(from.*vector, 3, to.*vector);
    }
    // reset sets the position and cuts the path to one polygon; setCorridor then puts in the
    // target and the full path but leaves the position alone. So both are needed, in this order.
    to.corridor.reset(from.corridor.getFirstPoly(), from.npos);
    to.corridor.setCorridor(from.corridor.getTarget(), from.corridor.getPath(), from.corridor.getPathCount());
  }

  std::vector<Ref<Agent>> agents_;
  std::unique_ptr<dtCrowd> crowd_ = MakeLibraryCrowd(SceneMesh(), kWalkingArea);
};

struct Measures {
  StepTimes march, fight, library;
  uint64_t checksum = 0;
};

void RunOnce(int figures, Measures& measures) {
  Field field(figures, kSeed);
  // Made after the field, because it takes over the field's agents and the mesh of the scene.
  LibraryAlone library(field);
  for (size_t step = 0; !field.IsJoined(); ++step) measures.march.Note(step, MillisecondsOf([&] { field.Step(); }));
  for (size_t step = 0; !field.HasQuarterFallen(); ++step) {
    // The copying stays outside the measured time. The library steps first, from the state that
    // the field is about to step from, so both have the same situation to solve.
    library.Follow();
    measures.library.Note(step, MillisecondsOf([&] { library.Step(); }));
    measures.fight.Note(step, MillisecondsOf([&] { field.Step(); }));
  }
  measures.checksum = field.Checksum();
}

Measures Measure(int figures) {
  Measures all;
  // The seed is the same, so step n of one run is the same work as step n of the others, and is
  // noted under the same number.
  for (int run = 0; run < kRuns; ++run) RunOnce(figures, all);
  fmt::print("{:7} {:6} {:7.3f} {:7.3f} {:13.3f} {:7.3f} {:6.2f} {:12.3f}  {:016x}\n", figures, all.fight.Count(),
             all.fight.Mean(), all.fight.Worst(), all.library.Mean(), all.library.Worst(),
             all.fight.Mean() / all.library.Mean(), all.march.Worst(), all.checksum);
  return all;
}

void PrintTable() {
  fmt::print("figures  steps mean ms   worst  library mean   worst  ratio  march worst  checksum\n");
  std::map<int, Measures> sizes;
  for (const int figures : {50, 100, 200, 400}) sizes[figures] = Measure(figures);
  // These are four times the figures, so 4.00 would be growth in proportion to their number.
  fmt::print("from 100 to 400 figures the step grows {:.2f} times, the library alone {:.2f} times\n",
             sizes[400].fight.Mean() / sizes[100].fight.Mean(), sizes[400].library.Mean() / sizes[100].library.Mean());
}

void DrawField(const char* file) {
  Field field(400, kSeed);
  while (!field.IsJoined()) field.Step();
  // These frames bypass Field::Step, so the checksum stands still; the picture does not need it.
  RunSeconds(3);
  SavePicture(file);
}

}  // namespace

void RunBench(BenchArguments arguments) {
  PrintTable();
  if (!arguments.empty()) DrawField(arguments[0]);
}

}  // namespace ember
