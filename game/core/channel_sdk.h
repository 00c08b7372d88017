// Where the kit of a mobile channel would be called. This build carries none.
#pragma once

namespace ember::ChannelSdk {

// Starts the kit, or lets it ask for the player's consent.
void Start();
// Whether the kit asks before it ends the game; then the game does not.
bool HasExitDialog();
void Exit();

}  // namespace ember::ChannelSdk
