/*
 * Turns gained experience into levels: the sums are clamped, the level is raised from the tables,
 * and the hero recovers once for each level won.
 */
#include "game/combat/hero/hero_exp.h"

#include "engine/base/number.h"
#include "engine/object/types.h"
#include "game/combat/battle_scene.h"
#include "game/combat/unit/status.h"
#include "game/data/experience.h"
#include "game/data/tables/all_config_controller.h"

namespace ember {
namespace {

const RegisterComponent<HeroExp> kRegistered("HeroExp");

}  // namespace

void HeroExp::gainEXP(int gain) {
  exp = ClampedSum(exp, gain);
  zongExp = ClampedSum(zongExp, gain);
  const int before = level;
  RaiseLevel(level, exp, Tables().GetEXPList(), Battle().GetHeroMaxLv());
  // Without a row for the level the former limit stays.
  if (const Rec<EXP> row = Tables().GetExpLv(level)) maxExp = row->Exp;
  exp = std::min(exp, maxExp);
  for (int risen = before; risen < level; ++risen) Owner().Get<StatusC>()->LevelUpRecover();
}

}  // namespace ember
