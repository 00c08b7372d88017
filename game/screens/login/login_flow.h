// The two ways into the game. Each fills the player model, opens the hall and starts a poll that runs to the end of
// the process and notices a new day.
#pragma once

#include <vector>

#include "engine/time/task.h"
#include "game/data/player_records.h"

namespace ember {

namespace LoginHelper {
// Without a stored role it only opens the name entry and the opening story. After an error the login screen is shown
// again, with a toast.
Task<> OnLoginAsync();
}  // namespace LoginHelper

namespace RegisterHelper {
// An error is shown as a toast, and the name step stays open.
Task<> OnCreateRoleAsync(Rec<PlayerBaseDataServer> basedata,
                         std::vector<Rec<PlayerOneEventDataServer>> newOneEventDataList);
}  // namespace RegisterHelper

}  // namespace ember
