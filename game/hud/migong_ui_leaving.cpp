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
#include "game/level/level_parts.h"
#include "game/level/runs/mode_rules.h"
#include "game/level/runs/temp_data_save.h"

namespace ember {
namespace {

// The note about what leaving costs, one text for a level still being played and one for a lost
// level. NoteWhatLeavingPays picks the pair by the mode's rules and the text by its isLost.
struct LeavingNote {
  const char *inMidst, *whenLost;
};

constexpr LeavingNote kOfTower{
    "关闭游戏等于保存并离开\n存档停在进入本层或上次离开的时候\n放弃会结束探险，按层数发奖，本层拾得的作废",
    "放弃可按层数领奖，回到存档则继续登塔。"};
constexpr LeavingNote kOfWaves{"以下操作会结束本局\n只有放弃会按波数发奖励",
                               "只有放弃会按波数发奖励，再来一次则从头打起。"};

}  // namespace

void MiGongUI::OpenPortalUI() {
  const TempDataSave& run = ThisRun();
  portalUI->SetActive(true);
  // The portal and the quick panel take turns. ClosePortalUI brings the quick panel back;
  // PortalOkBtn does not, since it changes the scene.
  quickPanel->Owner().SetActive(false);
  portalText->SetText(run.CheckNextIsBoss() ? "<color=#FF0009>注意，下一层是Boss</color>" : "是否前往下一层");
  portalRewardTipText->SetText(run.wanfa == WanFaType::HuanJin ? "本层奖励" : "累计奖励");
  const std::vector<std::string> rewards = run.RewardToShowStr();
  portalUI->FindBelow("NoRewards")->SetActive(rewards.empty());
  ShowCopies(*winRewardItem, passTrans, rewards,
             [](Object& row, const std::string& entry) { row.Get<WinRewardItem>()->ShowPrsRes(entry); });
}

void MiGongUI::ClosePortalUI() {
  quickPanel->Owner().SetActive(true);
  portalUI->SetActive(false);
  Master().OpenBattleUI();
}

void MiGongUI::PortalOkBtn() {
  portalUI->SetActive(false);
  // Back to normal time before the scene changes, whatever the scale was while the portal was
  // open.
  Clock::SetScale(1);
  Master().GoToNextLevel(1);
  Master().LevelPassUpdateToServer();
  ChangeScene("MiGong");
}

void MiGongUI::GiveUpClicked() {
  LogMessage("放弃游戏");
  Master().GiveUpLevel();
}

// Only a tower renames the button; in other modes it keeps the text it has. The button needs a
// child called "Text" with a label on it.
void MiGongUI::NameAgainButton(const Button& button) {
  if (IsTower()) button.Owner().Child("Text")->Get<Label>()->SetText("回到存档");
}

void MiGongUI::NoteWhatLeavingPays(Label& note, bool isLost) {
  // A mode that does not settle keeps the note as it stands. Otherwise SetText replaces the whole
  // note, including anything added to it before.
  if (!Rules().settle) return;
  const LeavingNote& texts = Rules().hasWaves ? kOfWaves : kOfTower;
  note.SetText(isLost ? texts.whenLost : texts.inMidst);
}

void MiGongUI::AgainClicked() {
  SendEvent(UINotifEnum::CLOSE_GAME_SMALL, true);
  Master().RestartLevel();
}

}  // namespace ember
