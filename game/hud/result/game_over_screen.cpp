/*
 * Shows the result of a finished level and offers the ways out of it. ShowResult clears the HUD
 * away, opens the win or the loss panel and adds the statistics. A win outside the arena modes
 * reads its gains from Master().Win(), and the routine AddTeamExp later unlocks the continue
 * button. The ways out share the flag behind BeginLeaving, so the first one taken shuts out the
 * rest.
 */
#include "game/hud/result/game_over_screen.h"

#include <algorithm>

#include "engine/app/application.h"
#include "engine/object/types.h"
#include "engine/ui/rect.h"
#include "game/combat/battle_scene.h"
#include "game/core/event_bodies.h"
#include "game/core/events.h"
#include "game/framework/sound_system.h"
#include "game/framework/ui_tools.h"
#include "game/framework/widgets/copies.h"
#include "game/hud/auto_skill.h"
#include "game/hud/battle_card_ui.h"
#include "game/hud/hud_parts.h"
#include "game/hud/jie_suan_tonji.h"
#include "game/hud/main_game_plane.h"
#include "game/hud/migong_ui.h"
#include "game/hud/quick_event_panel.h"
#include "game/hud/result/rows.h"
#include "game/hud/shop_ui.h"
#include "game/hud/turn_card_ui.h"
#include "game/level/cards/card_type.h"
#include "game/level/level_parts.h"
#include "game/level/runs/migong_manager.h"
#include "game/level/runs/mode_rules.h"
#include "game/level/runs/temp_data_save.h"

namespace ember {
namespace {

using UIToolsHelper::SetGoActive;
using UIToolsHelper::SetListener;

const RegisterComponent<UIGameOverScreen> kRegistered("UIGameOverScreen");

constexpr float kExpShowSeconds = 1;

void CloseHud() {
  SendEvent(UINotifEnum::CLOSE_GAME_FIGHT_PANEL);
  MiGongUI& hud = Hud();
  hud.HideBattleHealthBars();
  Battle().CloseBossHpShow();
  const Ref<Component> widgets[] = {hud.autoSkill, hud.MainGamePlane_, hud.battleCardUI,
                                    hud.shopUi,    hud.turnCardUI,     hud.quickPanel};
  for (const Ref<Component>& widget : widgets) SetGoActive(widget, false);
}

// Changes the horizontal place only; the height stays as it was laid out.
void StandInTheMiddle(Object& widget) {
  Rect& area = *widget.Get<Rect>();
  area.SetAnchoredPosition({0, area.AnchoredPosition().y});
}

}  // namespace

// The give-up and again buttons check BeginLeaving here, so pressing one makes the other do
// nothing. WinBtnClicked and ClickBossReward make their own check.
void UIGameOverScreen::OnAwake() {
  SetListener(couniteBtn, [this] { WinBtnClicked(); });
  SetListener(PassBtn, [this] { ClickBossReward(); });
  SetListener(passMaskBtn, [this] { ClickBossReward(); });
  SetListener(giveUpObj, [this] {
    if (BeginLeaving()) Hud().GiveUpClicked();
  });
  SetListener(againObj, [this] {
    if (BeginLeaving()) Hud().AgainClicked();
  });
}

void UIGameOverScreen::OnDestroyed() {
  // Takes back the calm that ShowResult switched on, so that it does not outlast this screen.
  Application::SetCalm(false);
  // The run event screen lies on a canvas that outlives the scene.
  SendEvent(UINotifEnum::CLOSE_GAME_FIGHT_PANEL);
}

void UIGameOverScreen::ShowResult() {
  CloseHud();
  Master().IsWon() ? ShowWin() : ShowLoss();
  SetGoActive(jIeSuanTonji, true);
  jIeSuanTonji->Show();
  Application::SetCalm(true);
}

void UIGameOverScreen::ShowWin() {
  const TempDataSave& run = ThisRun();
  winPanel->SetActive(true);
  Audio().Play("Win", SoundLayer::BG);
  pvpRewardObj->SetActive(run.wanfa == WanFaType::PvpZhanGuo);
  pvpPointText->SetText(fmt::format("[+{}]", run.pvpFenShu));
  teamRewardObj->SetActive(!IsArenaMode(run.wanfa));
  // In an arena mode the button works at once. Elsewhere it stays locked until AddTeamExp releases
  // it.
  couniteBtn->interactable = IsArenaMode(run.wanfa);
  // An arena win has no experience rows, so the statistics move to the middle and Master().Win()
  // is not read.
  if (IsArenaMode(run.wanfa)) return StandInTheMiddle(jIeSuanTonji->Owner());
  const LevelPass& pass = Master().Win();
  ShowHeroes(pass.heroes);
  StartRoutine(AddTeamExp(pass.playerExperience));
}

void UIGameOverScreen::ShowLoss() {
  losePanel->SetActive(true);
  Audio().Stop(SoundLayer::BG);
  SetGoActive(againObj, Rules().canPlayAgain);
  MiGongUI::NameAgainButton(*againObj);
  if (std::ranges::count(ThisRun().LevelSequences, kBossYear) > 0) {
    lossNote->SetText(lossNote->Text() + "\n首领之年最难打，前几年就要攒足兵力。");
  }
  // Must come last: in a mode that settles it replaces the whole note, and elsewhere the text
  // built above remains.
  MiGongUI::NoteWhatLeavingPays(*lossNote, true);
}

void UIGameOverScreen::ShowHeroes(const std::vector<HeroGain>& heroes) {
  for (const auto& [id, gained] : heroes) {
    // The first hero of the list is the main hero and fills the fixed row; the others get copies
    // of the template. With an empty list the loop does not run, so front() is never read.
    if (id == heroes.front().heroId) {
      zhuJueItem->SetMainHeroExpInfo(id, gained);
    } else {
      AddCopy(*winHeroItemPerfab, winHeroParent).Get<WinHeroItem>()->SetHeroExpInfo(id, gained);
    }
  }
}

// The gain is taken by value because the routine goes on after the wait, when a reference might no
// longer hold.
Routine UIGameOverScreen::AddTeamExp(ExpGain gained) {
  winTeamItem->SetHeroExpInfo(gained);
  co_await Seconds(kExpShowSeconds);
  couniteBtn->interactable = true;
  // The level-up panel opens only if the level really rose, and not before the wait is over.
  if (gained.newLv > gained.oldLv) {
    SendEvent(UINotifEnum::OPEN_LEVELUP_PANEL, LevelUpInfo{gained.oldLv, gained.newLv});
  }
}

}  // namespace ember
