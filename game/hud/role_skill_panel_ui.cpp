#include "game/hud/role_skill_panel_ui.h"

#include <algorithm>

#include "engine/base/number.h"
#include "engine/object/types.h"
#include "engine/ui/scroll_view.h"
#include "game/combat/battle_scene.h"
#include "game/combat/unit/status.h"
#include "game/data/tables/all_config_controller.h"
#include "game/data/text_forms.h"
#include "game/framework/atlas_controller.h"
#include "game/hud/creature_icon.h"
#include "game/hud/named_buttons.h"
#include "game/hud/unit_sheet.h"
#include "game/level/cards/board.h"
#include "game/level/cards/buildings.h"
#include "game/level/cards/game_manager.h"
#include "game/level/level_parts.h"
#include "game/level/runs/temp_data_save.h"
#include "game/level/units/enemy_formation.h"
#include "game/level/units/spawn_player.h"
#include "game/level/units/unit_manager.h"

namespace ember {
namespace {

const RegisterComponent<RoleSkillPanelUi> kRegistered("RoleSkillPanelUi");

constexpr float kScrollStep = 120;

// A troop tells how many people have gathered for its next soldier.
std::string NameOf(const StatusC& unit, Ref<MyGrid> cell) {
  const std::string name = unit.characterName.empty() ? "单位" : unit.characterName;
  const Rec<Creature> creature = Tables().GetBaseCreatureDataByID(unit.characterId);
  if (!cell || cell->CardType != CardType::Troop || !creature || creature->UpLeader <= 1) return name;
  return fmt::format("{}（人口{}/{}）", name, cell->CurPeople, ShortestText(creature->UpLeader));
}

int CountOn(Ref<MyGrid> cell) { return cell ? std::max<int>(cell->Units.size(), 1) : 1; }

SkillRowList SkillsOf(std::string_view entries) {
  SkillRowList skills;
  for (const auto& [id, level] : ParseSkillSlots(entries)) {
    if (const Rec<Skills> row = level > 0 ? Tables().GetSkillsLvid(id, level) : nullptr) skills.push_back(row);
  }
  return skills;
}

}  // namespace

void RoleSkillPanelUi::OnAwake() {
  OnPress(skillBtn, *this, &RoleSkillPanelUi::OnSkillBtnClick);
  OnPress(upBtn, *this, &RoleSkillPanelUi::OnUpBtnClick);
  OnPress(downBtn, *this, &RoleSkillPanelUi::OnDownBtnClick);
}

bool RoleSkillPanelUi::CanOpenUnitPanel() const {
  const Ref<GameManager> game = GameManager::Instance;
  return cardUsagePhaseActive_ && game && game->IsInPhase(GamePhase::CardUsage) && !game->IsHuanJinMapVisible() &&
         !Battle().isGameStart;
}

void RoleSkillPanelUi::SetCardUsagePhaseActive(bool active) {
  cardUsagePhaseActive_ = active;
  if (!active) Hide();
}

void RoleSkillPanelUi::ShowForUnit(Ref<StatusC> unit, Ref<MyGrid> cell) {
  if (!unit || !CanOpenUnitPanel()) return;
  OpenAt(cell ? cell : FindGridForUnit(unit));
  BindUnit({.name = NameOf(*unit, currentGrid_),
            .portrait = CreatureIcon(unit->characterId, unit->iconStr, unit->isHero),
            .count = CountOn(currentGrid_),
            .level = unit->myLevel,
            .values = unit->totalHData,
            .skills = CollectSkills(*unit)});
}

void RoleSkillPanelUi::ShowForBuilding(Ref<Building> building, Ref<MyGrid> cell) {
  if (!building || !CanOpenUnitPanel()) return;
  OpenAt(cell ? cell : building->BelongGrid);
  BindBuilding(*building);
}

void RoleSkillPanelUi::ShowForGrid(Ref<MyGrid> cell) {
  if (!HasShowableContent(cell)) return;
  if (cell->building) return ShowForBuilding(cell->building, cell);
  ShowForUnit(*std::ranges::find_if(cell->Units, &Ref<StatusC>::Get), cell);
}

void RoleSkillPanelUi::ShowForEnemy(const EnemyFormationGroup& group) {
  const Rec<Creature> creature = Tables().GetBaseCreatureDataByID(group.UnitId);
  if (!creature || !CanOpenUnitPanel()) return;
  const float strength = group.Dif != 0 ? group.Dif : Armies().GetCurrentEnemyDifficulty();
  SuppressWorldClickThisFrame();
  OpenAt({});
  BindUnit({.name = creature->Name,
            .portrait = CreatureIcon(creature->ID, creature->Icon, false),
            .count = group.UnitCount,
            .level = creature->BuDuiLv + 1,
            .values = MonsterValues(*creature, strength, group.IsBoss),
            .skills = SkillsOf(MonsterSkills(*creature, group.BossSkill))});
}

bool RoleSkillPanelUi::IsShowingGrid(Ref<MyGrid> cell) const { return Owner().IsActive() && currentGrid_ == cell; }

void RoleSkillPanelUi::OpenAt(Ref<MyGrid> cell) {
  currentGrid_ = cell;
  ForceShowPanel();
}

void RoleSkillPanelUi::ForceShowPanel() {
  Owner().SetActive(true);
  skillPanel->SetActive(false);
}

void RoleSkillPanelUi::Hide() {
  currentGrid_ = {};
  skillPanel->SetActive(false);
  Owner().SetActive(false);
}

void RoleSkillPanelUi::ShowUnitWidgets(bool shown) {
  for (const Ref<Object>& widget : {dotGroup, Ref(skillBtn->Owner()), roleNumText->Owner().Parent()}) {
    widget->SetActive(shown);
  }
  roleImg->SetSprite(Atlases().GetSprite(AtlasType::Common, shown ? "icon_ren" : "icon_jianzhu"));
}

void RoleSkillPanelUi::BindUnit(const UnitSheet& sheet) {
  ShowUnitWidgets(true);
  nameText->SetText(sheet.name);
  roleNumText->SetText(std::to_string(sheet.count));
  roleIcon->SetSprite(sheet.portrait);
  for (int i = 0; i < dotGroup->ChildCount(); ++i) dotGroup->Child(i)->Child("liang")->SetActive(i < sheet.level);
  shuxingText->SetText(AttributeText(sheet.values, sheet.skills));
  desText->SetText(SkillNamesText(sheet.skills));
  skillDescText->SetText(SkillDetailsText(sheet.skills));
}

void RoleSkillPanelUi::BindBuilding(Building& building) {
  ShowUnitWidgets(false);
  const Rec<Stratagem> card = Tables().GetStratagem(building.buildId);
  nameText->SetText(card ? card->CardName : "建筑");
  roleIcon->SetSprite(card ? Atlases().GetSprite(AtlasType::Jianzhu, card->CardIcon) : nullptr);
  const std::string effect = ThisRun().GetStratagemDetail(card, building.GetDetailEffectValue());
  shuxingText->SetText(effect.empty() ? "暂无效果说明" : effect);
}

void RoleSkillPanelUi::OnSkillBtnClick() {
  skillPanel->SetActive(!skillPanel->IsActive());
  skillScroll->StopMoving();
  skillScroll->SetRelativeY(1);
}

void RoleSkillPanelUi::ScrollSkillText(float delta) {
  const float way = skillScroll->content->Height() - skillScroll->viewport->Height();
  if (way <= 0) return;
  const float step = (delta > 0 ? kScrollStep : -kScrollStep) / way;
  skillScroll->StopMoving();
  skillScroll->SetRelativeY(std::clamp(skillScroll->RelativePosition().y + step, 0.f, 1.f));
}

}  // namespace ember
