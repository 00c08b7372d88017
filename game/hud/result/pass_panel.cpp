// The second page of a won level, and the ways home.
#include "engine/time/delayed.h"
#include "game/core/events.h"
#include "game/framework/scene_system.h"
#include "game/framework/ui_tools.h"
#include "game/framework/widgets/copies.h"
#include "game/framework/widgets/pop_in.h"
#include "game/hud/jie_suan_tonji.h"
#include "game/hud/result/game_over_screen.h"
#include "game/hud/result/rows.h"
#include "game/level/level_parts.h"
#include "game/level/runs/mode_rules.h"

namespace ember {
namespace {

// How long the pass page stands before its button and mask react.
constexpr float kPassButtonDelay = 0.5f;
constexpr char kHall[] = "GameHall";

}  // namespace

void UIGameOverScreen::WinBtnClicked() {
  // Outside the arena modes the first press hides the win panel, so a second one ends here. In an
  // arena mode the panel stays, and BeginLeaving stops the repeat.
  if (!winPanel->IsActive() || !couniteBtn->interactable) return;
  const ModeRules& rules = Rules();
  if (!IsArenaMode(rules.mode)) {
    winPanel->SetActive(false);
    UIToolsHelper::SetGoActive(jIeSuanTonji, false);
    passLevelPanel->SetActive(true);
    CallAfter(Owner(), kPassButtonDelay, [this] { PassBtn->interactable = passMaskBtn->interactable = true; });
    ShowPass(Master().Win());
  } else if (BeginLeaving()) {
    ChangeScene(kHall);
    // The main panel is asked for first, then the mode's own panel.
    SendEvent(UINotifEnum::OPEN_MAIN_PANEL);
    SendEvent(rules.home);
  }
}

void UIGameOverScreen::ShowPass(const LevelPass& pass) {
  passLevelText->SetText(pass.isFirstClear ? "首通奖励" : "通关奖励");
  ShowRows(pass.rewards, *passP, *winRewardItem, passTrans);
  noRewards->SetActive(pass.rewards.rows.empty());
  // The three-star block is revealed by ShowRows, so it is left alone when there is nothing to put
  // in it.
  if (!pass.threeStarRewards.rows.empty()) ShowRows(pass.threeStarRewards, *starP, *starRewardItem, starTrans);
  ShowStars(pass.stars);
  if (pass.isBagFull) UIToolsHelper::Tell("PackageFullError");
}

// All take their places at once, so that none moves when the next one pops in.
void UIGameOverScreen::ShowRows(const RewardRows& rewards, Object& block, const Object& item, Ref<Object> list) {
  // Block and rows are timed from the same moment. AddRow has already put the block's delay into
  // that of each row, so it must not be added again here.
  block.Get<PopIn>()->ShowAfter(rewards.delay);
  for (const auto& [reward, delay] : rewards.rows) {
    Object& row = AddCopy(item, list);
    row.Get<PopIn>()->ShowAfter(delay);
    row.Get<WinRewardItem>()->ShowPrsRes(reward);
  }
}

// A pass without stars hides the arc and stops. Otherwise all backgrounds pop in one after
// another, each with its front if earned: with 2 stars the third place shows its background alone.
// starFrontList needs at least as many entries as there are stars.
void UIGameOverScreen::ShowStars(int stars) {
  starArc->SetActive(stars > 0);
  if (stars == 0) return;
  for (int star = 0; star < std::ssize(starBgList); ++star) {
    const float delay = kRevealInterval * (star + 1);
    starBgList[star]->Get<PopIn>()->ShowAfter(delay);
    if (star < stars) starFrontList[star]->Get<PopIn>()->ShowAfter(delay);
  }
}

void UIGameOverScreen::ClickBossReward() {
  // Button and mask both lead here, so a press on each still leaves once.
  if (!BeginLeaving()) return;
  SendEvent(Rules().home);
  ChangeScene(kHall);
}

}  // namespace ember
