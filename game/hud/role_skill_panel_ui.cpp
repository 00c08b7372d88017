/*
 * Fills and opens the panel for one cell of the board. Each way in passes CanOpenUnitPanel,
 * settles the cell in OpenAt, and then binds either a unit or a building to the same set of
 * widgets. currentGrid_ remembers the cell from OpenAt until Hide, and IsShowingGrid compares
 * against it. The skill texts sit in a second panel that starts closed at every opening and
 * scrolls in fixed steps.
 */
#include "game/hud/role_skill_panel_ui.h"

#include <algorithm>

#include "engine/base/number.h"
#include "engine/object/types.h"
#include "engine/ui/scroll_view.h"
#include "game/combat/battle_scene.h"
#include "game/combat/unit/status.h"
#include "game/data/tables/all_config_controller.h"
#include "game/framework/atlas_controller.h"
#include "game/hud/creature_icon.h"
#include "game/hud/named_buttons.h"
#include "game/hud/unit_sheet.h"
#include "game/level/cards/board.h"
#include "game/level/cards/buildings.h"
#include "game/level/cards/game_manager.h"
#include "game/level/level_parts.h"
#include "game/level/runs/temp_data_save.h"

namespace ember {
namespace {

const RegisterComponent<RoleSkillPanelUi> kRegistered("RoleSkillPanelUi");

constexpr float kScrollStep = 120;

// A troop tells how many people have gathered for its next soldier.
std::string NameOf(const StatusC& unit, Ref<MyGrid> cell) {
  // A unit without a name of its own still gets a general word, so the title is not blank.
  const std::string name = unit.characterName.empty() ? "单位" : unit.characterName;
  const Rec<Creature> creature = Tables().GetBaseCreatureDataByID(unit.characterId);
  // The count is added only for a troop whose next soldier takes more than one person. With 3
  // gathered of 5 needed, the title ends in （人口3/5）.
  if (!cell || cell->CardType != CardType::Troop || !creature || creature->UpLeader <= 1) return name;
  return fmt::format("{}（人口{}/{}）", name, cell->CurPeople, ShortestText(creature->UpLeader));
}

// At least 1, so a unit without a cell, or on a cell with an empty list, still counts as one.
int CountOn(Ref<MyGrid> cell) { return cell ? std::max<int>(cell->Units.size(), 1) : 1; }

}  // namespace

void RoleSkillPanelUi::OnAwake() {
  OnPress(skillBtn, *this, &RoleSkillPanelUi::OnSkillBtnClick);
  OnPress(upBtn, *this, &RoleSkillPanelUi::OnUpBtnClick);
  OnPress(downBtn, *this, &RoleSkillPanelUi::OnDownBtnClick);
}

// Both the flag set from outside and the game's own phase must agree. Without a game manager the
// answer is no.
bool RoleSkillPanelUi::CanOpenUnitPanel() const {
  const Ref<GameManager> game = GameManager::Instance;
  return cardUsagePhaseActive_ && game && game->IsInPhase(GamePhase::CardUsage) && !game->IsHuanJinMapVisible() &&
         !Battle().isGameStart;
}

// Ending the phase also closes a panel that is open, since CanOpenUnitPanel is asked only at
// opening.
void RoleSkillPanelUi::SetCardUsagePhaseActive(bool active) {
  cardUsagePhaseActive_ = active;
  if (!active) Hide();
}

void RoleSkillPanelUi::ShowForUnit(Ref<StatusC> unit, Ref<MyGrid> cell) {
  if (!unit || !CanOpenUnitPanel()) return;
  // A missing cell is looked up from the unit. OpenAt stores the result, and the binding below
  // reads it back from currentGrid_.
  OpenAt(cell ? cell : FindGridForUnit(unit));
  BindUnit(*unit, currentGrid_);
}

void RoleSkillPanelUi::ShowForBuilding(Ref<Building> building, Ref<MyGrid> cell) {
  if (!building || !CanOpenUnitPanel()) return;
  OpenAt(cell ? cell : building->BelongGrid);
  BindBuilding(*building);
}

void RoleSkillPanelUi::ShowForGrid(Ref<MyGrid> cell) {
  if (!HasShowableContent(cell)) return;
  if (cell->building) return ShowForBuilding(cell->building, cell);
  // The search cannot come up empty: the cell has showable content and no building, so at least
  // one unit reference is not null.
  ShowForUnit(*std::ranges::find_if(cell->Units, &Ref<StatusC>::Get), cell);
}

// Hide clears currentGrid_, so without the check for activity a null cell would match a closed
// panel.
bool RoleSkillPanelUi::IsShowingGrid(Ref<MyGrid> cell) const { return Owner().IsActive() && currentGrid_ == cell; }

void RoleSkillPanelUi::OpenAt(Ref<MyGrid> cell) {
  currentGrid_ = cell;
  ForceShowPanel();
}

// The skill texts are folded away and the sheet goes back to its top, where a relative position of
// 1 lies.
void RoleSkillPanelUi::ForceShowPanel() {
  Owner().SetActive(true);
  skillPanel->SetActive(false);
  sheetScroll->SetRelativeY(1);
}

void RoleSkillPanelUi::Hide() {
  currentGrid_ = {};
  skillPanel->SetActive(false);
  Owner().SetActive(false);
}

void RoleSkillPanelUi::ShowUnitWidgets(bool shown) {
  // For the number the parent of the label is switched, so what surrounds the label goes with it.
  for (const Ref<Object>& widget : {dotGroup, Ref(skillBtn->Owner()), roleNumText->Owner().Parent()}) {
    widget->SetActive(shown);
  }
  roleImg->SetSprite(Atlases().GetSprite(AtlasType::Common, shown ? "icon_ren" : "icon_jianzhu"));
}

void RoleSkillPanelUi::BindUnit(const StatusC& unit, Ref<MyGrid> cell) {
  ShowUnitWidgets(true);
  nameText->SetText(NameOf(unit, cell));
  roleNumText->SetText(std::to_string(CountOn(cell)));
  roleIcon->SetSprite(CreatureIcon(unit.characterId, unit.iconStr, unit.isHero));
  // A hero lights one dot whatever his level is.
  const int level = unit.isHero ? 1 : unit.myLevel;  // as the tag of his cell shows it
  // Level 3 lights children 0, 1 and 2; a level above the number of dots lights them all.
  for (int i = 0; i < dotGroup->ChildCount(); ++i) dotGroup->Child(i)->Child("liang")->SetActive(i < level);
  // Collected once, because the attributes, the names and the details are all written from the
  // same list.
  const SkillRowList skills = CollectSkills(unit);
  shuxingText->SetText(AttributeText(unit.totalHData, skills));
  desText->SetText(SkillNamesText(skills));
  skillDescText->SetText(SkillDetailsText(skills));
}

void RoleSkillPanelUi::BindBuilding(Building& building) {
  // This also hides the skill button, so the skill texts cannot be unrolled for a building.
  ShowUnitWidgets(false);
  const Rec<Stratagem> card = Tables().GetStratagem(building.buildId);
  nameText->SetText(card ? card->CardName : "建筑");
  roleIcon->SetSprite(card ? Atlases().GetSprite(AtlasType::Jianzhu, card->CardIcon) : nullptr);
  const std::string effect = ThisRun().GetStratagemDetail(card, building.GetDetailEffectValue());
  shuxingText->SetText(effect.empty() ? "暂无效果说明" : effect);
}

void RoleSkillPanelUi::OnSkillBtnClick() {
  skillPanel->SetActive(!skillPanel->IsActive());
  // Motion left from an earlier drag would carry the text away from the top set below.
  skillScroll->StopMoving();
  skillScroll->SetRelativeY(1);
}

void RoleSkillPanelUi::ScrollSkillText(float delta) {
  // The way is what the content overhangs the viewport. Positions run from 0 to 1 over it, so a
  // fixed distance must be divided by it: content of 600 in a viewport of 360 leaves 240, and a
  // step of 120 moves the position by 0.5. Text that fits leaves no way and must not reach the
  // division.
  const float way = skillScroll->content->Height() - skillScroll->viewport->Height();
  if (way <= 0) return;
  const float step = (delta > 0 ? kScrollStep : -kScrollStep) / way;
  skillScroll->StopMoving();
  skillScroll->SetRelativeY(std::clamp(skillScroll->RelativePosition().y + step, 0.f, 1.f));
}

}  // namespace ember
