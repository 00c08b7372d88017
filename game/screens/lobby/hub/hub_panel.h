// What the hub's panels share: each is a window over the dimmed hall, and the gate's light rests while it is open.
// Their templates are the parts of content/parts/hub_panels.xml.
#pragma once

#include <functional>

#include "engine/ui/button.h"
#include "game/framework/panel_keys.h"

namespace ember {

struct HubPanel {
  // Shows it and gives its widgets. Its "CloseBtn" closes it, and then does what is given.
  template <class Widgets>
  Widgets Open(std::function<void()> afterClose = {}) const {
    Show(std::move(afterClose));
    return BindKeys<Widgets>(*root);
  }
  void Close() const;

  Ref<Object> root, gateLight;

 private:
  void Show(std::function<void()> afterClose) const;
};

enum class ClaimState { Locked, Claimable, Claimed };

// A day of a sign-in, or a tier of the reward track.
struct ClaimCell {
  Ref<Object> rewardgrid, rewardItem, yilingqu, unlock, glow;
  Ref<Button> lingqu_Button;

  // After its rewards have been filled in.
  void ShowState(ClaimState state) const;

  EMBER_FIELDS(rewardgrid, rewardItem, yilingqu, unlock, glow, lingqu_Button)
};

}  // namespace ember
