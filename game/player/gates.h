// What opens with the campaign, for whoever leads there. Each tells the player why it is still closed.
#pragma once

namespace ember {

bool HasReachedChapter(int chapter);
// Asks for the player's arena record, with which the arena's screen opens.
void OpenArena();

}  // namespace ember
