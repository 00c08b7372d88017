/*
 * Answers for the channel's kit without calling one: starting only logs a warning that depends on
 * the stored consent, the exit dialog is a build setting, and exiting quits the application.
 */
#include "game/core/channel_sdk.h"

#include "engine/app/application.h"
#include "engine/base/log.h"
#include "engine/store/preferences.h"
#include "game/core/build_settings.h"
#include "game/core/preference_keys.h"

namespace ember {

void ChannelSdk::Start() {
  const bool hasConsent = Preferences::GetInt(PreferenceKey::kPrivacyConsent) == 1;
  LogWarning("there is no channel SDK {}", hasConsent ? "to start" : "to ask for consent");
}

bool ChannelSdk::HasExitDialog() { return TheBuildSettings().channelHasExitDialog; }

void ChannelSdk::Exit() { Application::Quit(); }

}  // namespace ember
