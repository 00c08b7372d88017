/*
 * Counts which member skills the player's units hold for each bond, and rewards a bond once when
 * it is complete. UpdateSkillGroup drives this: it counts, shows the list and passes new bonds to
 * Complete. From there a card flies to the hand at once or waits in the deferred list.
 */
#include "game/level/cards/bonds.h"

#include <algorithm>

#include "engine/object/types.h"
#include "game/combat/skills/skill_window.h"
#include "game/data/tables/all_config_controller.h"
#include "game/data/text_forms.h"
#include "game/data/wan_fa_type.h"
#include "game/framework/sound_system.h"
#include "game/level/cards/board.h"
#include "game/level/cards/game_manager.h"
#include "game/level/level_parts.h"
#include "game/level/level_view.h"

namespace ember {
namespace {

const RegisterComponent<SkillGroupManager> kRegistered("SkillGroupManager");

bool IsArenaAttack() { return PlayMode() == WanFaType::PvpZhanGuo; }

// In an attack, what a soldier knows by birth counts for no bond.
bool IsPvpAttackerTroopCreatureSkill(const StatusC& unit, int skillId) {
  // Only soldiers are filtered, and only in an attack. A hero's skills count in every mode.
  if (!IsArenaAttack() || unit.isHero) return false;
  const std::vector<SkillEntry> innate = ParseSkillList(Tables().GetBaseCreatureDataByID(unit.characterId)->Skill);
  return std::ranges::count(innate, skillId, &SkillEntry::id) > 0;
}

}  // namespace

void SkillGroupManager::UpdateSkillGroup() {
  CountMembers();
  View().ShowBonds(_fetterShowDict);
  for (const auto& [id, members] : _fetterShowDict) {
    const Rec<SkillGroup> bond = Tables().GetSkillGroupData(id);
    // With a SkillNum of 3, three different members complete the bond. The check of
    // activedSkillGroups keeps later counts from granting it again.
    if (std::ssize(members) >= bond->SkillNum && std::ranges::count(activedSkillGroups, id) == 0) Complete(bond);
  }
}

// The units of a cell have the same skills.
void SkillGroupManager::CountMembers() {
  _fetterShowDict.clear();
  for (const Ref<MyGrid>& cell : FilledCells()) {
    if (Board().IsEnemyGrid(cell) || cell->Units.empty() || !cell->Units.front()) continue;
    const StatusC& unit = *cell->Units.front();
    for (const auto& [bond, skills] : unit.skillWindow->fetterShowDict) {
      for (const int skill : skills) {
        if (IsPvpAttackerTroopCreatureSkill(unit, skill)) continue;
        // A skill counts once for a bond, however many cells hold it.
        if (std::ranges::count(_fetterShowDict[bond], skill) == 0) _fetterShowDict[bond].push_back(skill);
      }
    }
  }
}

void SkillGroupManager::Complete(const Rec<SkillGroup>& bond) {
  // The bond is recorded before the early return, so it is active even where no card is given.
  activedSkillGroups.push_back(bond->ID);
  if (IsArenaAttack() || !grantsCards) return;
  LogMessage("羁绊：{}已凑齐！获得一张技能卡", bond->Name);
  Audio().Play("jibanVfx", SoundLayer::UI);
  const GameManager& manager = Game();
  if (manager.IsInPhase(GamePhase::CardUsage) && manager.Round() == 0) {
    deferredInitialSkillGroupRewards.push_back(bond);
  } else {
    StartRoutine(PlayJibanCardAnimation(bond->DoSkill));
  }
}

void SkillGroupManager::ExecuteDeferredInitialSkillGroupRewards() {
  // The list is emptied before the cards start, so a second call does not deal them again.
  for (const Rec<SkillGroup>& bond : std::exchange(deferredInitialSkillGroupRewards, {})) {
    StartRoutine(PlayJibanCardAnimation(bond->DoSkill));
  }
}

Routine SkillGroupManager::PlayJibanCardAnimation(int skillId) {
  // The entry stays until the card is in the hand. This keeps IsCardOnItsWay true during the whole
  // flight and lets a save include the card. One entry is erased per flight, so two cards of the
  // same skill do not cancel each other.
  flyingCards.push_back(skillId);
  co_await StartRoutine(View().FlyBondCard(skillId));
  Game().hand.Add({CardType::Skill, skillId});
  flyingCards.erase(std::ranges::find(flyingCards, skillId));
}

Rec<SkillGroup> SkillGroupManager::GetSkillGroup(int skillId) {
  for (const Rec<SkillGroup>& bond : Tables().GetSkillGroupList()) {
    if (std::ranges::count(MembersOf(*bond), skillId) > 0) return bond;
  }
  return nullptr;
}

}  // namespace ember
