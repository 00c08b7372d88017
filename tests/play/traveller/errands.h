// What the traveller does between two levels. He reads the player's model to know what is worth a visit, and changes
// it only by pressing. Each errand begins and ends in the hall.
#pragma once

namespace ember::traveller {

// Mail, sign-in, the track, the training ground, the leader's steps and missions.
void ClaimWhatIsDue();
// Draws, buys heroes, fills the formation, and raises whoever stands in it.
void StrengthenTheArmy();

}  // namespace ember::traveller
