/*
 * Runs the top bar: it binds the buttons, writes year or floor and gold, and switches pause and
 * speed. No flag for the pause is kept here; IsPaused reads it from the button that is active, so
 * ShowPaused has to go with each pause and resume. The pause window is made at the first pause and
 * reused, and it leads either back through StartGame or out of the level.
 */
#include "game/hud/main_game_plane.h"

#include <algorithm>

#include "engine/object/key_list.h"
#include "engine/object/types.h"
#include "game/combat/battle_scene.h"
#include "game/data/wan_fa_type.h"
#include "game/hud/damage_statistic_panel.h"
#include "game/hud/hp_stars_show.h"
#include "game/hud/hud_parts.h"
#include "game/hud/named_buttons.h"
#include "game/hud/setting_panel_ui.h"
#include "game/hud/skill_group_ui.h"
#include "game/hud/three_star_conditions.h"
#include "game/hud/year_show_ui.h"
#include "game/level/cards/game_manager.h"
#include "game/level/level_parts.h"
#include "game/level/runs/floor/huanjin_map.h"

namespace ember {
namespace {

const RegisterComponent<MainGamePlane> kRegistered("MainGamePlane");

constexpr Vec2 kBesideMinimap{-264, -32};  // where the meter moves in real time

}  // namespace

void MainGamePlane::OnCreated() {
  OnPress(ParuseGame_Btn, *this, &MainGamePlane::ParuseGame);
  OnPress(StartGame_Btn, *this, &MainGamePlane::StartGame);
  OnPress(Speed1, *this, &MainGamePlane::SwitchSpeed1);
  OnPress(Speed2, *this, &MainGamePlane::SwitchSpeed2);
  OnPress(DamageStatistics_Btn, *this, &MainGamePlane::ToggleDamageStatisticPanel);
  OnPress("OpenSettingPanel", *this, &MainGamePlane::OpenSettingPanel);
}

void MainGamePlane::OnStart() {
  if (MiGongManager::IsRealTime()) {
    Rect& meter = *damageStatisticPanel->Owner().Get<Rect>();
    // The offset is added to the place the meter already has, so this may run only once for each
    // meter.
    meter.SetAnchoredPosition(meter.AnchoredPosition() + kBesideMinimap);
  }
  ShowSpeed();
  // The round can still be 0 here, and then the text starts with year 1.
  UpdateDayShow(std::max(Game().RealRound(), 1));
}

void MainGamePlane::UpdateDayShow(int day) {
  // In the tower the day is ignored and the floor is read from the map.
  if (IsTower()) return UpdateHuanJinLevelShow(TowerMap().CurLevel());
  DayShow->SetText(fmt::format("第{}年", day));
  yearShowUi->UpdateUi(day);
}

// No reward phase brings the text back after a boss.
void MainGamePlane::UpdateHuanJinLevelShow(int level) {
  // A level below 1 is written as floor 1.
  DayShow->SetText(fmt::format("第{}层", std::max(level, 1)));
  ShowYearText(true);
}

void MainGamePlane::UpdateGoldShow(int gold) { GoldShow->SetText(std::to_string(gold)); }

void MainGamePlane::SetYearProgressVisible(bool visible) {
  ShowYearText(visible);
  // The strip also needs its own consent: true does not bring it up while IsShown says no, but
  // false hides it in any case.
  yearShowUi->Owner().SetActive(visible && yearShowUi->IsShown());
}

void MainGamePlane::ShowYearText(bool shown) {
  DayShow->Owner().SetActive(shown);
  DayShow->Owner().Parent()->SetActive(shown);
}

void MainGamePlane::ParuseGame() {
  // While EndCheers holds, the press does nothing: the game runs on, and neither buttons nor
  // window change.
  if (Game().PhaseOf<BattlePhase>().EndCheers()) return;
  Game().PauseGame();
  ShowPaused(true);
  OpenGiveupPanel();
}

// Undoes the three steps of ParuseGame. The two closing buttons of the window call it as well, so
// closing the window also resumes the game.
void MainGamePlane::StartGame() {
  CloseGiveupPanel();
  ShowPaused(false);
  Game().ContinueGame();
}

bool MainGamePlane::IsPaused() const { return StartGame_Btn->Owner().IsActive(); }

void MainGamePlane::ShowPaused(bool paused) {
  ParuseGame_Btn->Owner().SetActive(!paused);
  StartGame_Btn->Owner().SetActive(paused);
}

void MainGamePlane::SwitchSpeed(int speed) {
  Game().SetGameSpeed(speed);
  ShowSpeed();
}

void MainGamePlane::ShowSpeed() {
  // The speed is read from the battle and not from the button pressed, so this also suits OnStart.
  // At speed 2 the button Speed1 is shown, the one that leads back.
  const bool isFast = Battle().CurGameSpeed >= 2;
  Speed1->Owner().SetActive(isFast);
  Speed2->Owner().SetActive(!isFast);
}

void MainGamePlane::ToggleDamageStatisticPanel() { damageStatisticPanel->Toggle(); }

void MainGamePlane::OpenSettingPanel() { SettingPanelUI::OpenPanelStatic(); }

void MainGamePlane::OpenGiveupPanel() {
  // Binding belongs to the making of the window, so the texts and visible buttons chosen there
  // stay the same for each later pause.
  if (!giveupPanelInstance_) {
    giveupPanelInstance_ = Instantiate("GiveupPanel", {.parent = giveupPanelRoot});
    BindGiveupPanelButtons();
  }
  giveupPanelInstance_->SetActive(true);
}

void MainGamePlane::CloseGiveupPanel() { UIToolsHelper::SetGoActive(giveupPanelInstance_, false); }

void MainGamePlane::BindGiveupPanelButtons() {
  const KeyList& keys = *giveupPanelInstance_->Get<KeyList>();
  OnPress(keys.Find<Button>("closeBtn"), *this, &MainGamePlane::StartGame);
  OnPress(keys.Find<Button>("giveupPanel_close_Button"), *this, &MainGamePlane::StartGame);
  const auto bindWayOut = [&](std::string_view key, void (*leave)()) {
    // The listener outlives this function, so it copies the pointer. A plain function pointer
    // takes only lambdas without captures, which is why the ways out below reach their targets
    // through global calls.
    UIToolsHelper::SetListener(keys.Find<Button>(key), [this, leave] {
      CloseGiveupPanel();
      // A way out does not pass through ContinueGame, so the time scale is set back to 1 here,
      // before the level is left.
      Clock::SetScale(1);
      leave();
    });
  };
  bindWayOut("Chonglai_Button", [] { Hud().AgainClicked(); });
  bindWayOut("fangqi_Button", [] { Master().GiveUpLevel(); });
  bindWayOut("exit_Button", [] { Master().ExitLevel(); });
  MiGongUI::NameAgainButton(*keys.Find<Button>("Chonglai_Button"));
  MiGongUI::NoteWhatLeavingPays(*keys.Find<Label>("leavingNote"), false);
  // There is no second try in PvpZhanGuo, and the exit is offered only in the tower.
  keys.Find("Chonglai_Button")->SetActive(PlayMode() != WanFaType::PvpZhanGuo);
  keys.Find("exit_Button")->SetActive(IsTower());
}

}  // namespace ember
