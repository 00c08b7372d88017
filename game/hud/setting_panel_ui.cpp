/*
 * Keeps two sound channels, music and effects, in step with their toggles, sliders and stored
 * preferences. Volumes are whole numbers from 0 to 100 in storage and shares from 0 to 1 at the
 * slider and the sound output. Bind must run before Load, because it sets the key and the output
 * function that Load uses. Changes are heard at once but written only by ClosePanel.
 */
#include "game/hud/setting_panel_ui.h"

#include "engine/base/number.h"
#include "engine/object/types.h"
#include "engine/sound/sound.h"
#include "engine/store/preferences.h"
#include "game/core/preference_keys.h"
#include "game/framework/sound_system.h"
#include "game/hud/named_buttons.h"

namespace ember {
namespace {

const RegisterComponent<SettingPanelUI> kRegistered("SettingPanelUI");

constexpr int kFullVolume = 100;

}  // namespace

void SettingPanelUI::OnAwake() {
  music_.Bind(PreferenceKey::kMusicVolume, [](float volume) { Audio().SetVolume(volume); });
  effects_.Bind(PreferenceKey::kEffectsVolume, SetListenerVolume);
  OnPress("ClosePanel", *this, &SettingPanelUI::ClosePanel);
  OnPress("continueBtn", *this, &SettingPanelUI::ClosePanel);
}

void SettingPanelUI::EnsureInitialized() {
  if (Instance) Instance->Load();
}

void SettingPanelUI::OpenPanelStatic() {
  if (Instance) Instance->OpenPanel();
}

void SettingPanelUI::OpenPanel() {
  Load();
  Owner().SetActive(true);
}

void SettingPanelUI::ClosePanel() {
  for (const Channel* channel : {&music_, &effects_}) Preferences::SetInt(channel->key, channel->volume);
  Owner().SetActive(false);
}

void SettingPanelUI::Load() {
  music_.Load();
  effects_.Load();
}

void SettingPanelUI::Channel::Bind(std::string_view preference, void (*makeHeard)(float)) {
  key = preference;
  apply = makeHeard;
  // The listeners keep a pointer to this channel, so it must not move or be copied elsewhere after
  // binding.
  UIToolsHelper::SetListener(toggle, [this](bool on) { SetEnabled(on); });
  UIToolsHelper::SetListener(slider, [this](float share) { Slide(share); });
}

void SettingPanelUI::Channel::Load() {
  const int stored = Preferences::GetInt(key, kFullVolume);
  // A stored 0 means off and tells no earlier volume, so switching on then brings full volume.
  memory = stored > 0 ? stored : kFullVolume;
  SetEnabled(stored > 0);
}

void SettingPanelUI::Channel::SetEnabled(bool on) {
  volume = on ? memory : 0;
  // Set silently, as the listeners would otherwise call back into this channel.
  toggle->SetSilently(on);
  slider->interactable = on;
  slider->SetSilently(static_cast<float>(volume) / kFullVolume);
  apply(slider->Value());
}

void SettingPanelUI::Channel::Slide(float share) {
  // While the channel is off, the remembered volume must not be overwritten.
  if (!toggle->IsOn()) return;
  volume = memory = Round(share * kFullVolume);
  apply(static_cast<float>(volume) / kFullVolume);
}

}  // namespace ember
