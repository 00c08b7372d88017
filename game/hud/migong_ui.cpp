/*
 * Sets up the HUD for the mode of the level and serves the parts that other code calls on: level
 * line, stones, controls, run panels and floating texts. OnAwake binds the buttons, and OnStart
 * picks the groups of widgets and arms the start of the statistics. Step then idles until the
 * battle is fighting; from there it shows the clock, and the first such step in real time also
 * starts the meter.
 */
#include "game/hud/migong_ui.h"

#include <cmath>

#include "engine/draw/camera.h"
#include "engine/object/types.h"
#include "engine/time/delayed.h"
#include "engine/ui/canvas.h"
#include "game/combat/battle_scene.h"
#include "game/combat/unit/status.h"
#include "game/data/tables/level_rows.h"
#include "game/framework/ui_show_help.h"
#include "game/hud/auto_skill.h"
#include "game/hud/battle_card_ui.h"
#include "game/hud/damage_statistic_panel.h"
#include "game/hud/enemy_preview.h"
#include "game/hud/event_panel.h"
#include "game/hud/floor_map.h"
#include "game/hud/main_game_plane.h"
#include "game/hud/named_buttons.h"
#include "game/hud/quick_event_panel.h"
#include "game/hud/setting_panel_ui.h"
#include "game/hud/shop_ui.h"
#include "game/hud/shrine_panels.h"
#include "game/hud/stratagem_choose_panel.h"
#include "game/hud/tip_ui_prefabs.h"
#include "game/hud/turn_card_ui.h"
#include "game/level/cards/game_manager.h"
#include "game/level/level_parts.h"
#include "game/level/runs/temp_data_save.h"

namespace ember {
namespace {

const RegisterComponent<MiGongUI> kRegistered("MiGongUI");

constexpr float kSecondsUntilControls = 0.5f;

}  // namespace

void MiGongUI::OnAwake() {
  for (const auto name : {"ClosePortalUI", "PortalCorner"})
    OnPress(ButtonBelow(*portalUI, name), *this, &MiGongUI::ClosePortalUI);
  OnPress(ButtonBelow(*portalUI, "PortalOkBtn"), *this, &MiGongUI::PortalOkBtn);
  // These two are bound to the game manager itself, so it has to exist when the hub awakes.
  OnPress(EndEvent_Huanjin, Game(), &GameManager::CompleteHuanJinEventRound);
  OnPress(StartBattle_Huanjin, Game(), &GameManager::StartHuanJinEnemyBattle);
}

void MiGongUI::OnStart() {
  const bool isRealTime = MiGongManager::IsRealTime();
  // Real time shows only its own group. A card level shows cardWidgets and, except in PvpZhanGuo,
  // runWidgets too.
  const bool hasYears = !isRealTime && PlayMode() != WanFaType::PvpZhanGuo;
  for (const Ref<Object>& widgets : runWidgets) widgets->SetActive(hasYears);
  for (const Ref<Object>& widgets : cardWidgets) widgets->SetActive(!isRealTime);
  for (const Ref<Object>& widgets : realTimeWidgets) widgets->SetActive(isRealTime);
  awaitsRealTimeFight_ = isRealTime;
  SettingPanelUI::EnsureInitialized();
  ShowNowStone();
  PlaceClock();
}

void MiGongUI::Step() {
  if (!Battle().IsFighting()) return;
  // The exchange clears the flag as it reads it, so the statistics begin once and later steps do
  // not start them again. On a card level the flag was never set.
  if (std::exchange(awaitsRealTimeFight_, false)) DamageMeter()->BeginBattleStatistics();
  ShowClock();
}

// A card level has neither minimap nor hero panel nor level line.
void MiGongUI::ShowControls(bool shown) {
  mobileControlCanvas->SetEnabled(shown);
  for (const Ref<Object>& part : {radarUIObj, HealthBarPanel, topInfoPanel}) {
    part->SetActive(shown && MiGongManager::IsRealTime());
  }
}

void MiGongUI::ShowPlayerUI() {
  radarUIObj->SetActive(MiGongManager::IsRealTime());
  // The minimap is there at once, while the controls follow half a second later.
  CallAfter(Owner(), kSecondsUntilControls, [this] { mobileControlCanvas->SetEnabled(true); });
}

void MiGongUI::ShowNowStone() { levelStoneText->SetText(std::to_string(ThisRun().migongStone)); }

void MiGongUI::ShowNowBoshu() {
  WriteLevelLine(ThisRun().wujinNandu, Master().wujinLevel, "波");
  ShowBossPanel(false);
}

// The line is written behind a boss too, since his fall uncovers it.
void MiGongUI::ShowLevelName() {
  // Floors count from 0 in the run but from 1 on the screen: migongFloor 2 is written as 3.
  WriteLevelLine(ThisRun().huanjinNandu, ThisRun().migongFloor + 1, "层");
  ShowBossPanel(Battle().nowbossid != 0);
}

void MiGongUI::WriteLevelLine(int difficulty, int number, std::string_view unit) {
  // Difficulty 0 or less leaves out the brackets, and the name is followed directly by the number.
  const std::string step = difficulty > 0 ? fmt::format("（{}）", UIShowHelp::getnandutext(difficulty)) : "";
  levelNameText->SetText(fmt::format("{}{}  第 {} {}", ThisLevel()->Name, step, number, unit));
}

void MiGongUI::OpenPowerUpShopUI() {
  // The panel is filled only if it was really opened; the two below work alike.
  if (OpenRunPanel(*warStatueUI)) warStatueUI->SetWarStatueShow();
}

void MiGongUI::OpenJinHuaUI() {
  if (OpenRunPanel(*jinHuaUI)) jinHuaUI->SetJinHuaShow();
}

void MiGongUI::OpenMoreTroopUI() {
  if (OpenRunPanel(*moreTroopUI)) moreTroopUI->SetMoreTroopShow();
}

// False means that nothing was touched, either because the hero is dead or because there is no
// hero status yet. On success the battle UI closes behind the panel.
bool MiGongUI::OpenRunPanel(Component& panel) {
  if (!Battle().playerStatus || Battle().playerStatus->isDead) return false;
  panel.Owner().SetActive(true);
  Master().CloseBattleUI();
  return true;
}

Vec3 MiGongUI::GetYearBuildingFloatTextPosition(Ref<Entity> target, Vec3 worldPosition) {
  // Takes the count before raising it: the first text over a target gets 0, the third gets 2 and
  // so stands 0.7 higher at a spacing of 0.35. The counts grow until
  // ResetYearBuildingFloatTextStack clears them. Texts without a target are not counted and do not
  // stack.
  const int below = target ? yearBuildingFloatTextStack_[target.Id()]++ : 0;
  const Vec2 offset = yearBuildingFloatTextOffset + Vec2(0, yearBuildingFloatTextVerticalSpacing * below);
  const Ref<Camera> camera = Camera::Main();
  // Moving along the camera's axes keeps the stack upright on the screen however the camera is
  // tilted. Without a camera the offset is taken as world x and y.
  return worldPosition + (camera ? camera->Right() * offset.x + camera->Up() * offset.y : Vec3(offset, 0));
}

Vec3 MiGongUI::GetYearBuildingFloatTextVelocity() const {
  const Vec3 up = Camera::Main() ? Camera::Main()->Up() : kUp;
  // Scaled so that y becomes 1: an up of (0, 0.8, 0.6) gives (0, 1, 0.75). The text thus climbs at
  // the same rate under any tilt. For a camera looking straight down y is near 0 and the division
  // would blow up, hence the fallback.
  return std::abs(up.y) < 0.0001f ? kUp : up / up.y;
}

}  // namespace ember
