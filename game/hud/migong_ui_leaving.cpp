// The portal to the next floor, and the two ways out of a lost level.
#include "engine/time/clock.h"
#include "engine/ui/button.h"
#include "engine/ui/label.h"
#include "game/core/events.h"
#include "game/framework/scene_system.h"
#include "game/framework/widgets/copies.h"
#include "game/hud/migong_ui.h"
#include "game/hud/quick_event_panel.h"
#include "game/hud/result/rows.h"
#include "game/level/cards/level_parts.h"
#include "game/level/runs/temp_data_save.h"

namespace ember {

void MiGongUI::OpenPortalUI() {
  const TempDataSave& run = *TempDataSave::Instance;
  portalUI->SetActive(true);
  quickPanel->Owner().SetActive(false);
  portalText->SetText(run.CheckNextIsBoss() ? "<color=#FF0009>注意,下一层是Boss</color>" : "是否前往下一层");
  portalRewardTipText->SetText(run.wanfa == WanFaType::HuanJin ? "本层奖励" : "累计奖励");
  const std::vector<std::string> rewards = run.RewardToShowStr();
  portalUI->FindBelow("NoRewards")->SetActive(rewards.empty());
  ShowCopies(*winRewardItem, passTrans, rewards,
             [](Object& row, const std::string& entry) { row.Get<WinRewardItem>()->ShowPrsRes(entry); });
}

void MiGongUI::ClosePortalUI() {
  quickPanel->Owner().SetActive(true);
  portalUI->SetActive(false);
  MiGongManager::Instance->OpenBattleUI();
}

void MiGongUI::PortalOkBtn() {
  portalUI->SetActive(false);
  Clock::SetScale(1);
  MiGongManager::Instance->GoToNextLevel(1);
  MiGongManager::Instance->LevelPassUpdateToServer();
  ChangeScene("MiGong");
}

void MiGongUI::GiveUpClicked() {
  LogMessage("放弃游戏");
  MiGongManager::Instance->GiveUpLevel();
}

void MiGongUI::NameAgainButton(const Button& button) {
  if (IsTower()) button.Owner().Child("Text")->Get<Label>()->SetText("回到存档");
}

void MiGongUI::AgainClicked() {
  if (!IsTower()) TempDataSave::Instance->ClearCardGameState();
  SendEvent(UINotifEnum::CLOSE_GAME_SMALL, true);
  ChangeScene("MiGong");
}

}  // namespace ember
