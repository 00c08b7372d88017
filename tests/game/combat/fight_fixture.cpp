/*
 * Orders units with fixed values from the scene, and checks in the destructor, once the test body
 * is done, that the log holds no problems unless the test expects them.
 */
#include "tests/game/combat/fight_fixture.h"

#include "game/combat/ai/marcher.h"

namespace ember {

FightTest::~FightTest() {
  if (!expectsProblems) EXPECT_THAT(log.Problems(), testing::IsEmpty());
}

StatusC& FightTest::Swordsman(BattleTeam side, Vec3 place, std::string skills) {
  // The skills text fills the optional even when the caller leaves it out, so Make does not fall
  // back to the creature's own.
  return scene.Make({kSwordsmanId, side, place, 1, std::move(skills), kNearValues});
}

StatusC& FightTest::Archer(BattleTeam side, Vec3 place, std::string skills) {
  return scene.Make({kArcherId, side, place, 1, std::move(skills), kFarValues});
}

StatusC& FightTest::Hero(BattleTeam side, Vec3 place, std::string skills) {
  return scene.Make({kHeroId, side, place, 1, std::move(skills), kNearValues});
}

StatusC& FightTest::Dummy(BattleTeam side, Vec3 place, std::string skills) {
  return Still(Swordsman(side, place, std::move(skills)));
}

StatusC& FightTest::Still(StatusC& unit) {
  unit.Owner().Get<Marcher>()->SetEnabled(false);
  unit.AutoReleaseSkill = false;
  return unit;
}

}  // namespace ember
