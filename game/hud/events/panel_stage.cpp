/*
 * Keeps one pointer to the open panel and moves it together with the battle UI, which closes when
 * a panel opens and returns when it closes. Toggle closes the panel if it is the open one and
 * otherwise opens it from a free stage; Open bypasses that test. Clear drops the pointer without
 * resuming the run.
 */
#include "game/hud/events/panel_stage.h"

#include "engine/time/clock.h"
#include "game/combat/battle_scene.h"
#include "game/core/events.h"
#include "game/framework/sound_system.h"
#include "game/framework/ui_tools.h"
#include "game/level/level_parts.h"
#include "game/level/runs/migong_event.h"
#include "game/level/runs/migong_manager.h"
#include "game/level/runs/temp_data_save.h"

namespace ember {

void RunPanel::OnCloseButton() { Stage().Close(); }

void VisitPanel::OnCloseButton() {
  Stage().Close();
  Stage().ForgetMusic(music);
}

void VisitPanel::ShowGold() const { fushinum_Text->SetText(std::to_string(ThisRun().migongStone)); }

void VisitPanel::PlayMusic() const { Audio().Play(DisplayOf(kind)->Music, SoundLayer::UI); }

bool VisitPanel::IsAffordable(int price) {
  const bool isAffordable = ThisRun().CanPay(price);
  if (!isAffordable) ShowTips(kNotEnoughGold);
  return isAffordable;
}

bool PanelStage::IsFree() const {
  return !open_ && MiGongManager::Instance && !Battle().isGameOver && Clock::Scale() > 0;
}

void PanelStage::Toggle(RunPanel& panel) {
  if (IsOpen(panel)) return Close();
  if (IsFree()) Open(panel);
}

void PanelStage::Toggle(VisitPanel& panel, MiGongEventType kind, EventMusic music) {
  if (IsFree()) {
    panel.kind = kind;
    panel.music = music;
    panel.Title_Text->SetText(DisplayOf(kind)->Name);
    panel.Des_Text->SetText(DisplayOf(kind)->Explain);
    panel.ShowGold();
    // insert reports true just for a group not yet heard, and the short circuit keeps EveryTime
    // out of the set.
    if (music == EventMusic::EveryTime || heard_.insert(music).second) panel.PlayMusic();
  }
  Toggle(panel);
}

void PanelStage::Open(RunPanel& panel) {
  // The panel being replaced is hidden directly, because Close would bring the battle UI back in
  // between.
  if (open_) open_->root->SetActive(false);
  open_ = &panel;
  Master().CloseBattleUI();
  UIToolsHelper::SetListener(panel.CloseBtn, [&panel] { panel.OnCloseButton(); });
  panel.root->SetActive(true);
  panel.Fill();
}

void PanelStage::Close() {
  if (!open_) return;
  std::exchange(open_, nullptr)->root->SetActive(false);
  Master().OpenBattleUI();
}

void PanelStage::Clear() {
  if (open_) std::exchange(open_, nullptr)->root->SetActive(false);
  heard_.clear();
}

PanelStage& Stage() {
  static PanelStage stage;
  return stage;
}

}  // namespace ember
