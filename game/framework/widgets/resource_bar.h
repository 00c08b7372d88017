// The part ResourceBar shows the player's gold, gems and skill points. It fills itself when it is shown and at
// UPDATE_MAIN_RES, so a screen only places it. Before login nothing is written.
#pragma once

#include "engine/object/object.h"

namespace ember {

// Once, before the screens subscribe: what a screen writes into its bar at that event then stays.
void LetResourceBarsFollowThePlayer();

namespace UIToolsHelper {

// Sends UPDATE_MAIN_RES.
void NotifyPlayerResourceChanged();
// The bars of one screen, for a change that comes without the event.
void SyncPlayerResourceBar(Object& screen);
void SyncAllActivePanelResourceBars();

}  // namespace UIToolsHelper
}  // namespace ember
