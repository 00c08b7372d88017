#include "game/level/cards/bonds.h"

#include <algorithm>

#include "engine/object/types.h"
#include "engine/ui/rect.h"
#include "game/combat/skills/skill_window.h"
#include "game/data/tables/all_config_controller.h"
#include "game/data/text_forms.h"
#include "game/framework/sound_system.h"
#include "game/framework/widgets/bond_widgets.h"
#include "game/hud/battle_card_ui.h"
#include "game/hud/card_item.h"
#include "game/hud/main_game_plane.h"
#include "game/hud/skill_group_ui.h"
#include "game/level/cards/board.h"
#include "game/level/cards/card_move.h"
#include "game/level/cards/game_manager.h"
#include "game/level/cards/level_parts.h"
#include "game/level/runs/wan_fa_type.h"

namespace ember {
namespace {

const RegisterComponent<SkillGroupManager> kRegistered("SkillGroupManager");

constexpr Vec3 kLightPlace{0, 50, 0};
constexpr float kLightScale = 1.05f, kCardScale = 0.75f;
constexpr float kOpeningSeconds = 1.4f, kShowingSeconds = 0.5f, kFlightSeconds = 0.65f;

bool IsArenaAttack() { return PlayMode() == WanFaType::PvpZhanGuo; }

// In an attack, what a soldier knows by birth counts for no bond.
bool IsPvpAttackerTroopCreatureSkill(const StatusC& unit, int skillId) {
  if (!IsArenaAttack() || unit.isHero) return false;
  const std::vector<SkillEntry> innate = ParseSkillList(Tables().GetBaseCreatureDataByID(unit.characterId)->Skill);
  return std::ranges::count(innate, skillId, &SkillEntry::id) > 0;
}

void OpenLight() {
  const Ref<Object> light = Instantiate("jibanVfx", {Hud().vfxRoot});
  if (!light) return;
  light->SetLocalPosition(kLightPlace);
  light->SetLocalScale(Vec3(kLightScale));
}

Ref<Object> ShowCardInLight(int skillId) {
  const Ref<Object> card = Copy(*Hand().cardItem, {Hud().vfxRoot});
  card->Get<CardMove>()->SetEnabled(false);
  card->Get<CardItem>()->SetSkillGInfo(skillId);
  card->Get<Rect>()->SetPivot(Vec2(0.5f));
  card->SetActive(true);
  card->SetLocalPosition(kLightPlace);
  card->SetLocalScale(Vec3(kCardScale));
  return card;
}

}  // namespace

void SkillGroupManager::UpdateSkillGroup() {
  CountMembers();
  TopBar().skillGroupUi->UpdateUI(_fetterShowDict);
  for (const auto& [id, members] : _fetterShowDict) {
    const Rec<SkillGroup> bond = Tables().GetSkillGroupData(id);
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
        if (std::ranges::count(_fetterShowDict[bond], skill) == 0) _fetterShowDict[bond].push_back(skill);
      }
    }
  }
}

void SkillGroupManager::Complete(const Rec<SkillGroup>& bond) {
  activedSkillGroups.push_back(bond->ID);
  if (IsArenaAttack() || !grantsCards) return;
  LogMessage("羁绊：{}已凑齐！获得一张技能卡", bond->Name);
  Audio().Play("jibanVfx", SoundLayer::UI);
  const GameManager& manager = *GameManager::Instance;
  if (manager.IsInPhase(GamePhase::CardUsage) && manager.Round == 0) {
    deferredInitialSkillGroupRewards.push_back(bond);
  } else {
    StartRoutine(PlayJibanCardAnimation(bond->DoSkill));
  }
}

void SkillGroupManager::ExecuteDeferredInitialSkillGroupRewards() {
  for (const Rec<SkillGroup>& bond : std::exchange(deferredInitialSkillGroupRewards, {})) {
    StartRoutine(PlayJibanCardAnimation(bond->DoSkill));
  }
}

Routine SkillGroupManager::PlayJibanCardAnimation(int skillId) {
  flyingCards.push_back(skillId);
  OpenLight();
  co_await Seconds(kOpeningSeconds);
  const Ref<Object> card = ShowCardInLight(skillId);
  co_await Seconds(kShowingSeconds);
  const Vec3 hand = Hand().cardParentTrans->Position();
  const Ref<Tween> flight = MoveTo(card, hand, kFlightSeconds)->SetEase(Ease::InOutQuad)->OnRealTime();
  co_await Until([flight] { return !flight; });
  Destroy(card);
  Hand().AddCard(skillId, CardType::Skill);
  flyingCards.erase(std::ranges::find(flyingCards, skillId));
}

Rec<SkillGroup> SkillGroupManager::GetSkillGroup(int skillId) {
  for (const Rec<SkillGroup>& bond : Tables().GetSkillGroupList()) {
    if (std::ranges::count(MembersOf(*bond), skillId) > 0) return bond;
  }
  return nullptr;
}

}  // namespace ember
