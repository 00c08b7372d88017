// What the traveller does between two levels. He reads the player's model to know what is worth a visit, and changes
// it only by pressing. Each errand begins and ends in the hall.
#pragma once

namespace ember::traveller {

// The welcome track, the funds and the smithy's boxes.
void ClaimWhatNoDotShows();
// Mail, sign-in, the training ground, the leader's steps and missions.
void ClaimWhatIsDue();
// Draws, buys heroes, fills the formation, raises whoever stands in it, and chooses follower and pool.
void StrengthenTheArmy();

}  // namespace ember::traveller
