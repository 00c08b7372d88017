/*
 * Keeps one flag and copies it to the button's look and to the heroes. Creation and every press
 * both end in ApplyAutoSkillState, which can be repeated without harm.
 */
#include "game/hud/auto_skill.h"

#include "engine/object/types.h"
#include "game/combat/unit/status.h"
#include "game/hud/named_buttons.h"
#include "game/level/cards/game_manager.h"
#include "game/level/level_parts.h"
#include "game/level/units/unit_manager.h"

namespace ember {
namespace {

const RegisterComponent<AutoSkill> kRegistered("AutoSkill");

}  // namespace

void AutoSkill::OnCreated() {
  OnPress(AutoSkill_Btn, *this, &AutoSkill::SwitchAuto0rHand);
  ApplyAutoSkillState();
}

void AutoSkill::SwitchAuto0rHand() {
  isAuto = !isAuto;
  ApplyAutoSkillState();
}

void AutoSkill::ApplyAutoSkillState() {
  Use->SetActive(isAuto);
  caption->SetText(isAuto ? "自动施法" : "手动施法");
  // The button can be drawn without a level or its units, and then only the heroes are skipped.
  if (!GameManager::Instance || !Game().unitManager) return;
  for (const Ref<StatusC>& hero : Armies().SpawnHeros) {
    // Reaches only heroes in the list at this moment; entries may be null or of another team.
    if (hero && hero->myTeam == BattleTeam::BlueTeam) hero->AutoReleaseSkill = isAuto;
  }
}

}  // namespace ember
