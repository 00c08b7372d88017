/*
 * Opens and closes the hub's windows, keeping the gate's light in the opposite state to the
 * window, and sets a reward cell's marks from its one state.
 */
#include "game/screens/lobby/hub/hub_panel.h"

#include "game/framework/ui_tools.h"

namespace ember {

using namespace UIToolsHelper;

void HubPanel::Show(std::function<void()> afterClose) const {
  root->SetActive(true);
  gateLight->SetActive(false);
  // The listener holds its own copy of the panel, as callers often build the HubPanel as a
  // temporary.
  SetListener(ObjectOfKey(*root, "CloseBtn")->Get<Button>(), [panel = *this, afterClose] {
    panel.Close();
    // Runs after the window is hidden; an empty function is skipped.
    if (afterClose) afterClose();
  });
}

void HubPanel::Close() const {
  root->SetActive(false);
  gateLight->SetActive(true);
}

void ClaimCell::ShowState(ClaimState state) const {
  unlock->SetActive(state == ClaimState::Locked);
  glow->SetActive(state == ClaimState::Claimable);
  SetGoActive(lingqu_Button, state == ClaimState::Claimable);
  yilingqu->SetActive(state == ClaimState::Claimed);
  for (const Ref<Object>& reward : rewardgrid->Children())
    SetGoActive(ObjectOfKey(*reward, "yijingqu"), state == ClaimState::Claimed);
}

}  // namespace ember
