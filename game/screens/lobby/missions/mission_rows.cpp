/*
 * Builds one row of a mission list: it copies the template into the list, binds the copy's fields,
 * fills them and lets the state of the mission decide what the button does. Nothing is remembered
 * between calls, so a change of progress shows only when the caller clears the list and adds the
 * rows again.
 */
#include "game/screens/lobby/missions/mission_rows.h"

#include <fmt/core.h>

#include "game/framework/panel_keys.h"
#include "game/framework/ui_tools.h"
#include "game/framework/widgets/copies.h"

namespace ember {
namespace {

using namespace UIToolsHelper;

struct MissionRow {
  Ref<Label> TaskTips_Text, progressBarNum_Text, HydGo;
  Ref<Image> jinduimg;
  Ref<Object> gotoGo, lingquGo, yilingqu, rewardObj, TaskRewardBookListParent;
  Ref<Button> GoToButton_Button;

  EMBER_FIELDS(TaskTips_Text, progressBarNum_Text, HydGo, jinduimg, gotoGo, lingquGo, yilingqu, rewardObj,
               TaskRewardBookListParent, GoToButton_Button)
};

}  // namespace

void MissionRows::Add(const MissionRowContent& content) const {
  const auto row = BindKeys<MissionRow>(AddCopy(*TaskItem, TaskBookListParent));
  const auto& [id, done, target, state] = content.progress;
  row.TaskTips_Text->SetText(content.name);
  row.progressBarNum_Text->SetText(GetLargeNumberOf(done) + "/" + GetLargeNumberOf(target));
  // 3 of 5 fills 0.6. Progress at or beyond the target fills the bar exactly, and a target of 0 is
  // never divided by.
  row.jinduimg->SetFill(done < target ? static_cast<float>(done) / static_cast<float>(target) : 1);
  // Missions that bring no points pass 0 and hide the label.
  SetGoActive(row.HydGo, content.liveness > 0);
  row.HydGo->SetText(fmt::format("活跃+{}", content.liveness));
  ShowRewardList(row.TaskRewardBookListParent, row.rewardObj, content.rewards);

  row.gotoGo->SetActive(state == kMissionOpen);
  row.lingquGo->SetActive(state == kMissionComplete);
  row.yilingqu->SetActive(state == kMissionClaimed);
  // One button has both jobs: it leads to the task while the mission is open and claims once it is
  // complete. A claimed mission gets no listener and cannot be pressed.
  row.GoToButton_Button->interactable = state != kMissionClaimed;
  if (state != kMissionClaimed)
    SetListener(row.GoToButton_Button, state == kMissionOpen ? content.goTo : content.claim);
}

}  // namespace ember
