// What a request costs with 50 pieces, 60 troops and 200 skills stored: the whole frame that answers it, with the
// commit of what it changed. The budget is 0.2 ms.
#include <benchmark/benchmark.h>

#include "game/records/player_messages.h"
#include "game/records/service/record_store.h"
#include "game/records/session.h"
#include "tests/bench/bench.h"
#include "tests/game/support/new_player.h"
#include "tests/support/support.h"

namespace ember {
namespace {

// One number for the stored mail's createtime and for the awardId of the request, so that the two
// agree.
constexpr int kMailWithEveryKindOfReward = 1;

// The numbers 0 to 49 give pieces that begin with 100 to 149. Every call makes a new record, so a
// caller may change what it gets without touching the stored piece.
Rec<PlayerItemData> Piece(int number) {
  return New(PlayerItemData{100 + number, 3, 20, "20+20+7+12+9|1632", "301+1", number % 2});
}

// The troops run from 1001 to 1060 and the skills from 101 to 300. SaveTroop and SaveSkill
// therefore name the last entry of their list, as LockPiece does with Piece(49).
void StoreVeteran() {
  PlayerItemInfo bag;
  PlayerBuduiInfo troops;
  PlayerSkillsInfo skills;
  for (int i = 0; i < 50; ++i) bag.ItemList.push_back(Piece(i));
  for (int i = 0; i < 60; ++i) troops.BuduiList.push_back(New(PlayerBuduiData{1001 + i, 5, 30}));
  for (int i = 0; i < 200; ++i) skills.SkillList.push_back(New(PlayerSkillData{101 + i, 1}));
  DataCacheComponent::Set(bag);
  DataCacheComponent::Set(troops);
  DataCacheComponent::Set(skills);
  DataCacheComponent::Set(PlayerMailInfo{.MailList = {New(PlayerMailData{.award = "1:12:1|2:101:1|3:300:1|4:1060:1",
                                                                         .createtime = kMailWithEveryKindOfReward})}});
}

// Each request differs from the one before, so that each is written.
template <class MakeRequest>
void Measure(const char* name, MakeRequest make) {
  // Registering only notes the work down, and the lambda outlives this call, so `make` is captured
  // by value. The library may call the lambda several times while it looks for a number of
  // iterations; storing the veteran at its start, outside the timed loop, gives each such call the
  // same data.
  benchmark::RegisterBenchmark(name, [make](benchmark::State& state) {
    StoreVeteran();
    int round = 0;
    for (auto _ : state) {
      Session().Call(New(make(++round)));
      FinishRequests();
    }
  })->Unit(benchmark::kMicrosecond);
}

// The base line for the requests: a frame in which none was sent.
void FrameWithoutRequests(benchmark::State& state) {
  for (auto _ : state) RunFrames();
}
BENCHMARK(FrameWithoutRequests);

void StepOfAnIdleSession(benchmark::State& state) {
  // Fetched before the loop, so that the time is that of Step alone.
  SessionComponent& session = Session();
  for (auto _ : state) session.Step();
}
BENCHMARK(StepOfAnIdleSession);

void MeasureRequests() {
  Measure("LoadSkills", [](int) { return C2G_GetSkillList{}; });
  Measure("LoadBag", [](int) { return C2G_GetItemList{}; });
  Measure("SaveSkill", [](int round) { return C2G_UpdateSkillList{.skillList = {New(PlayerSkillData{300, round})}}; });
  Measure("SaveTroop",
          [](int round) { return C2G_UpdateBuduiList{.buduiList = {New(PlayerBuduiData{1060, 5, round})}}; });
  // `lock` goes 1, 0, 1, 0 with the rounds, so no two requests in a row carry the same piece.
  Measure("LockPiece", [](int round) {
    const auto piece = Piece(49);
    piece->lock = round % 2;
    return C2G_UpdateItemOne{.itemInfo = piece};
  });
  Measure("GrantEveryKindOfReward", [](int) {
    return C2G_GetAwardByConfig{.type = ConfigGetAward::Mail, .awardId = kMailWithEveryKindOfReward};
  });
}

}  // namespace

// The requests must be registered before the run starts. The two benchmarks under BENCHMARK have
// registered themselves before main.
void RunBench(BenchArguments) {
  LogInNewPlayer();
  MeasureRequests();
  benchmark::RunSpecifiedBenchmarks();
}

}  // namespace ember
