/*
 * Looks up the level's widgets through their instances at each call, so no reference is kept here
 * that could outlive a level.
 */
#include "game/hud/hud_parts.h"

#include "engine/object/object.h"
#include "game/hud/battle_card_ui.h"
#include "game/hud/comon_tip.h"
#include "game/hud/migong_ui.h"
#include "game/hud/role_skill_panel_ui.h"

namespace ember {

MiGongUI& Hud() { return *MiGongUI::Instance; }
MainGamePlane& TopBar() { return *Hud().MainGamePlane_; }
BattleCardUI& Hand() { return *Hud().battleCardUI; }
ComonTip& Tips() { return *ComonTip::Instance; }

void ShowHand(bool shown) { Hand().Owner().SetActive(shown); }

void HideInfoPanel() { RoleSkillPanelUi::Instance->Hide(); }

}  // namespace ember
