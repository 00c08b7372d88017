/*
 * Covers the channel calls without any SDK: Start only logs a warning, worded by whether the
 * stored privacy consent equals 1, and Exit quits the application directly.
 */
#include "game/framework/channel_sdk.h"

#include "engine/app/application.h"
#include "engine/base/log.h"
#include "engine/store/preferences.h"
#include "game/framework/build_settings.h"
#include "game/framework/preference_keys.h"

namespace ember {

void ChannelSdk::Start() {
  const bool hasConsent = Preferences::GetInt(PreferenceKey::kPrivacyConsent) == 1;
  LogWarning("there is no channel SDK {}", hasConsent ? "to start" : "to ask for consent");
}

bool ChannelSdk::HasExitDialog() { return TheBuildSettings().channelHasExitDialog; }

void ChannelSdk::Exit() { Application::Quit(); }

}  // namespace ember
