// For short fights: the open scene "Fight", and units with round numbers that no table changes. Every test also
// expects a log without problems.
#pragma once

#include <gmock/gmock.h>

#include <string>

#include "tests/game/combat/fight_scene.h"
#include "tests/support/support.h"

namespace ember {

inline constexpr BattleTeam kBlue = BattleTeam::BlueTeam;
inline constexpr BattleTeam kRed = BattleTeam::RedTeam;

// Creatures, for their figure and kind.
inline constexpr int kHeroId = 101;
inline constexpr int kSwordsmanId = 1001;
inline constexpr int kArcherId = 1002;
inline constexpr int kFlyerId = 1006;
inline constexpr int kTowerId = 9001;

inline constexpr BaseHData kNearValues{.Atk = 100, .Ap = 100, .Hp = 1000, .Move = 3, .AtkRange = 1.5f};
inline constexpr BaseHData kFarValues{.Atk = 100, .Ap = 100, .Hp = 1000, .Move = 3, .AtkRange = 8};

// A place on the ground.
inline Vec3 At(float x, float z = 0) { return {x, 0, z}; }
inline int Lost(const StatusC& unit) { return unit.totalHData.Hp - unit.curHp; }

class FightTest : public testing::Test {
 protected:
  ~FightTest() override;

  // With kNearValues, the archer with kFarValues, and only the skills given.
  StatusC& Swordsman(BattleTeam side, Vec3 place, std::string skills = "");
  StatusC& Archer(BattleTeam side, Vec3 place, std::string skills = "");
  StatusC& Hero(BattleTeam side, Vec3 place, std::string skills = "");
  // A swordsman who decides nothing and casts nothing by himself.
  StatusC& Dummy(BattleTeam side, Vec3 place, std::string skills = "");
  // Makes any unit such a one.
  static StatusC& Still(StatusC& unit);

  LogCatcher log;
  bool expectsProblems = false;
  FightScene& scene = FightScene::Open();
};

}  // namespace ember
