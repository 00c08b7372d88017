#include "game/combat/hero/hero_exp.h"

#include "engine/base/number.h"
#include "engine/object/types.h"
#include "game/combat/battle_scene.h"
#include "game/combat/unit/status.h"
#include "game/data/tables/all_config_controller.h"

namespace ember {
namespace {

const RegisterComponent<HeroExp> kRegistered("HeroExp");

}  // namespace

void HeroExp::gainEXP(int gain) {
  exp = ClampedSum(exp, gain);
  zongExp = ClampedSum(zongExp, gain);
  while (exp >= maxExp && level < Battle().GetHeroMaxLv()) LevelUp();
  exp = std::min(exp, maxExp);
}

void HeroExp::LevelUp() {
  ++level;
  exp -= maxExp;
  if (const Rec<EXP> row = Tables().GetExpLv(level)) maxExp = row->Exp;
  Owner().Get<StatusC>()->LevelUpRecover();
}

}  // namespace ember
