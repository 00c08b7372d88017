/*
 * Brings the game up and serves what concerns the whole application: frame rate, stored volumes,
 * clicks and pauses. OnAwake sets up modules and tables and starts GameStart, which waits for
 * tables and atlases before it sends the first open events. The handlers added in OnAwake are kept
 * by number, so that Release can take them off again.
 */
#include "game/framework/start.h"

#include <array>
#include <optional>

#include "engine/app/application.h"
#include "engine/base/build.h"
#include "engine/draw/canvas_size.h"
#include "engine/input/input.h"
#include "engine/object/types.h"
#include "engine/store/preferences.h"
#include "game/core/build_settings.h"
#include "game/core/preference_keys.h"
#include "game/data/tables/all_config_controller.h"
#include "game/framework/atlas_controller.h"
#include "game/framework/screen_controller.h"
#include "game/framework/sound_system.h"
#include "game/framework/widgets/sign_click_sound.h"
#include "game/player/player_data_controller.h"

namespace ember {
namespace {

const RegisterComponent<Main> kRegistered("Main");

// Two to four dotted numbers; those that are missing count as 0.
std::optional<std::array<int, 4>> ParseVersion(std::string_view text) {
  const auto pieces = Split(text, '.');
  std::array<int, 4> version{};
  if (pieces.size() < 2 || pieces.size() > version.size()) return {};
  for (size_t i = 0; i < pieces.size(); ++i) {
    // A piece that is no number becomes -1 and is refused with the negative ones: "1.x" gives
    // none, while "1.2" gives 1, 2, 0, 0.
    version[i] = TryParseInt(pieces[i]).value_or(-1);
    if (version[i] < 0) return {};
  }
  return version;
}

// The highest version that has ever run on this device.
void RecordVersion() {
  const std::string text = Preferences::GetText(PreferenceKey::kVersion, "1.0");
  const auto stored = ParseVersion(text);
  // Arrays compare number by number, so 1.10 is above 1.9, which it would not be as text. If the
  // running version cannot be parsed, its empty optional is below the stored one and nothing is
  // written; stored text that is neither empty nor readable is kept as well.
  if (text.empty() || (stored && ParseVersion(VersionText()) > stored))
    Preferences::SetText(PreferenceKey::kVersion, VersionText());
}

// Stored as a whole percentage: 80 gives 0.8, and a missing entry counts as 100.
float StoredVolume(std::string_view key) { return static_cast<float>(Preferences::GetInt(key, 100)) / 100; }

}  // namespace

void Main::OnAwake() {
  Application::SetTargetFrameRate(Preferences::GetInt(PreferenceKey::kFrameRate) != 0 ? 120 : 60);
  // Has to come before the open events of GameStart, since Init is what subscribes the modules to
  // them.
  Screens().Init();
  Tables().Init();
  StartRoutine(GameStart());
  musicSet();
  clickHandler_ = Control::AnyClicked().Add(&SignClickSound::PlayFor);
  pauseHandler_ = Application::PauseNotice().Add([this](bool paused) { OnPause(paused); });
}

void Main::Release() {
  Application::PauseNotice().Remove(pauseHandler_);
  Control::AnyClicked().Remove(clickHandler_);
}

Routine Main::GameStart() {
  LogMessage("GameStart");
  co_await Seconds(1);
  co_await Until([] { return Tables().HasLoaded() && Atlases().HasLoaded(); });
  SendEvent(UINotifEnum::OPEN_LOGIN_PANEL);
  SendEvent(UINotifEnum::OPEN_EFFECT_PANEL);
  if (TheBuildSettings().isNewGuide) SendEvent(UINotifEnum::OPEN_PLAYERGUIDE_PANEL);
  RecordVersion();
}

void Main::musicSet() {
  Audio().SetVolume(StoredVolume(PreferenceKey::kMusicVolume));
  SetListenerVolume(StoredVolume(PreferenceKey::kEffectsVolume));
}

void Main::Step() {
  if (!Input::PointerWentDown()) return;
  // Moves the origin to the middle of the canvas: with a canvas of 1920 by 1080, a press at (960,
  // 540) is sent as (0, 0).
  SendEvent(UINotifEnum::UPDATE_CLICK_EFFECT, Input::PointerPosition() - CanvasSize() / 2.f);
}

void Main::OnPause(bool paused) {
  if (paused) {
    LogMessage("切换到后台时执行");
    leavetime = Player().NowServerTime();
    return;
  }
  LogMessage("切换到前台时执行");
  LogMessage("切换到后台时间: {}", Player().NowServerTime() - leavetime);
}

}  // namespace ember
