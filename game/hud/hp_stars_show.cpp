/*
 * Passes the number of hearts to the helper that switches the children of HpIcons.
 */
#include "game/hud/hp_stars_show.h"

#include "engine/object/types.h"
#include "game/framework/ui_tools.h"

namespace ember {
namespace {

const RegisterComponent<HpStarsShow> kRegistered("HpStarsShow");

}  // namespace

void HpStarsShow::ChangeHp(int curHp) { UIToolsHelper::SetChildActiveByNum(HpIcons, curHp); }

}  // namespace ember
