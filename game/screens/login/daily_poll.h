// Asks the service again and again whether a new day has begun, and then repeats its refresh in the player model.
#pragma once

namespace ember {

// Each polls now, and then every 60 and every 30 seconds.
namespace LoginHelper {
void AddResPro();
}
namespace RegisterHelper {
void AddResPro();
}

// The vault's shop may be refreshed for its first price again.
void ResetVaultRefreshes();

}  // namespace ember
