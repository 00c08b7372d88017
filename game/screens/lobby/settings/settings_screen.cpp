// The device's settings, gift codes, and the way out of the game. Volumes are heard while a slider moves and stored
// when the player leaves the screen or the game; the switches are stored at once.

#include "engine/app/application.h"
#include "engine/base/number.h"
#include "engine/base/text.h"
#include "engine/input/text_input.h"
#include "engine/sound/sound.h"
#include "engine/store/preferences.h"
#include "game/core/build_settings.h"
#include "game/core/channel_sdk.h"
#include "game/core/event_bodies.h"
#include "game/core/preference_keys.h"
#include "game/data/tables/all_config_controller.h"
#include "game/framework/screen.h"
#include "game/framework/sound_system.h"
#include "game/framework/ui_tools.h"
#include "game/player/player_data_controller.h"
#include "game/records/save_notices.h"

namespace ember {
namespace {

using namespace UIToolsHelper;

constexpr int kFullVolume = 100;
constexpr int kHighFrameRate = 60;  // as it is stored; the start only asks whether it is 0
constexpr size_t kGiftCodeLength = 8;

struct SetPanelView {
  Ref<Button> CloseBtn, exchangeBtn, tuichuBtn, yinsiBtn, yinsipart_close_Button, QQBtn, QQBtn2;
  Ref<Toggle> zhenlvOn, zhenlvOff, yinyingOn, yinyingOff;
  Ref<Slider> Music_Slider_Slider, EffectMusic_Slider_Slider;
  Ref<Label> musicText, effectText;
  Ref<InputField> exchange_InputField;
  Ref<Object> yinsipart;

  EMBER_FIELDS(CloseBtn, exchangeBtn, tuichuBtn, yinsiBtn, yinsipart_close_Button, QQBtn, QQBtn2, zhenlvOn, zhenlvOff,
               yinyingOn, yinyingOff, Music_Slider_Slider, EffectMusic_Slider_Slider, musicText, effectText,
               exchange_InputField, yinsipart)
};

float ShareOf(int percent) { return static_cast<float>(percent) / kFullVolume; }

std::string InCapitals(std::string_view typed) {
  std::string text(typed);
  for (char& letter : text) {
    if (letter >= 'a' && letter <= 'z') letter -= 'a' - 'A';
  }
  return text;
}

void BindCopyButton(Ref<Button> button, const std::string& groupNumber) {
  SetGoActive(button, !groupNumber.empty());
  SetListener(button, [groupNumber] {
    SetClipboardText(groupNumber);
    ShowTips("已复制：" + groupNumber + "，打开QQ粘贴");
  });
}

class SetView : public BaseUIView<SetPanelView> {
 public:
  void OnInit() override {
    SetListener(view.Music_Slider_Slider, [this](float share) { Audio().SetVolume(TakeVolume(music, share)); });
    SetListener(view.EffectMusic_Slider_Slider,
                [this](float share) { SetListenerVolume(TakeVolume(musiceffect, share)); });
    // Each pair is exclusive, so its first toggle hears of every switch.
    SetListener(view.zhenlvOn, &SwitchFrameRate);
    SetListener(view.yinyingOn, [](bool on) { Preferences::SetInt(PreferenceKey::kShadows, on ? 1 : 0); });
    SetListener(view.exchangeBtn, [this] { RedeemGiftCode(); });
    view.exchange_InputField->submitted.Add([this] { view.exchangeBtn->Click(); });
    SetListener(view.yinsiBtn, [this] { view.yinsipart->SetActive(true); });
    SetListener(view.yinsipart_close_Button, [this] { view.yinsipart->SetActive(false); });
    SetListener(view.tuichuBtn, [] { ChannelSdk::HasExitDialog() ? ChannelSdk::Exit() : AskWhetherToQuit(); });
    SetListener(view.CloseBtn, [this] {
      StoreVolumes();
      Hide();
    });
    Application::QuitNotice().Add([this] {
      if (IsActive()) StoreVolumes();
    });
    ToShow();
  }

  // Silently: a slider's handler truncates, and would lower some volumes by one at every show.
  void OnShow() override {
    music = Preferences::GetInt(PreferenceKey::kMusicVolume, kFullVolume);
    musiceffect = Preferences::GetInt(PreferenceKey::kEffectsVolume, kFullVolume);
    view.Music_Slider_Slider->SetSilently(ShareOf(music));
    view.EffectMusic_Slider_Slider->SetSilently(ShareOf(musiceffect));
    ShowVolumes();
    (Preferences::GetInt(PreferenceKey::kFrameRate) != 0 ? view.zhenlvOn : view.zhenlvOff)->SetSilently(true);
    (Preferences::GetInt(PreferenceKey::kShadows, 1) != 0 ? view.yinyingOn : view.yinyingOff)->SetSilently(true);
    SetGoActive(view.yinsiBtn, !TheBuildSettings().isStoreBuild);
    view.yinsipart->SetActive(false);
    BindCopyButton(view.QQBtn, TheBuildSettings().groupNumber);
    BindCopyButton(view.QQBtn2, TheBuildSettings().secondGroupNumber);
  }

 private:
  // Gives the volume that is to be heard.
  float TakeVolume(int& percent, float share) {
    percent = Truncate(share * kFullVolume);
    ShowVolumes();
    return ShareOf(percent);
  }

  void ShowVolumes() const {
    view.musicText->SetText(std::to_string(music));
    view.effectText->SetText(std::to_string(musiceffect));
  }

  void StoreVolumes() const {
    Preferences::SetInt(PreferenceKey::kMusicVolume, music);
    Preferences::SetInt(PreferenceKey::kEffectsVolume, musiceffect);
  }

  // Only the next start applies it.
  static void SwitchFrameRate(bool high) {
    Preferences::SetInt(PreferenceKey::kFrameRate, high ? kHighFrameRate : 0);
    const auto quit = &Application::Quit;
    ShowNotice(
        {.centent = high ? "高帧率模式打开后，请重启游戏" : "高帧率模式关闭后，请重启游戏", .yes = quit, .no = quit});
  }

  void RedeemGiftCode() const {
    const std::string typed = view.exchange_InputField->Text(), code = InCapitals(Trim(typed));
    if (Decode(code).size() != kGiftCodeLength) return Tell("ExcCodeError");
    if (Player().CheckExchanged(code)) return ShowTips(Format(Tables().GetLanguageByKey("ExcCodeExchanged"), code));
    view.exchange_InputField->Set("");
    Player().CheckExchangeCode(code);
  }

  int music = kFullVolume;        // of the three channels, in percent
  int musiceffect = kFullVolume;  // of everything that is heard
};

using SetViewModule = BaseUIModule<SetView>;
const RegisterScreen<SetViewModule> kRegistered("SetPanel");

}  // namespace
}  // namespace ember
