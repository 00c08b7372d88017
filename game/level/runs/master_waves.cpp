// Enemies who come by themselves, in real time.
#include "game/data/tables/level_rows.h"
#include "game/level/level_parts.h"
#include "game/level/level_view.h"
#include "game/level/runs/map_spawner.h"
#include "game/level/runs/migong_manager.h"
#include "game/level/runs/waves.h"

namespace ember {
namespace {

constexpr int kGroupsPerWave = 3;
constexpr size_t kCrowd = 50;  // no wave joins so many
constexpr float kCrowdedSeconds = 10;
constexpr int kLongestWaveSeconds = 21;
constexpr float kSecondsBetweenGroups = 10;

}  // namespace

// A wave follows as soon as the field is clear. Those that come at a time are copies of the first of them.
Routine MiGongManager::SpawnEndLess(std::vector<EndlessWave> waves) {
  const auto hasEnded = [&] { return wujinLevel >= std::ssize(waves) || Battle().isGameOver; };
  for (wujinLevel = 0; !hasEnded();) {
    if (GetNewestEnemys(true).size() >= kCrowd) {
      co_await Seconds(kCrowdedSeconds);
      continue;
    }
    const EndlessWave& wave = waves[wujinLevel];
    for (int copy = 0; copy < RefreshGuaiwu && !hasEnded(); ++copy) {
      if (!wave.boss.empty())
        mapSpawner->SpawnSingleBoss(*GetRandTrans(false), wave.boss, wave.bossSkills, true, false);
      mapSpawner->SpawnBossMonster(GetAllSpawnTrans(), kGroupsPerWave, wave.monsters, true);
      ++wujinLevel;
      if (Battle().isGameStart) View().ShowNowBoshu();
    }
    mapSpawner->isLastSpawnMonster = wujinLevel >= std::ssize(waves);
    for (int seconds = 0; seconds < kLongestWaveSeconds && !GetNewestEnemys(true).empty(); ++seconds) {
      co_await Seconds(1);
    }
  }
}

// The boss comes with the last.
Routine MiGongManager::SpawnByTimes(int times) {
  const auto spawnGroups = [this] {
    mapSpawner->SpawnBossMonster(GetAllSpawnTrans(), ThisLevel()->BossMonsterNum, ThisLevel()->BossMonster, true);
    GetNewestEnemys(true);
  };
  for (int i = 0; i < times; ++i) {
    co_await Seconds(kSecondsBetweenGroups);
    spawnGroups();
  }
  mapSpawner->SpawnSingleBoss(*GetRandTrans(true), ThisLevel()->BossLib, ThisLevel()->BossSkill, true, true);
  spawnGroups();
  mapSpawner->isLastSpawnMonster = true;
}

}  // namespace ember
