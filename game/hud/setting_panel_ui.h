// The sound settings inside a level. They are the preferences of the hall's settings: heard at once, and stored when
// the panel is closed by one of its buttons.
#pragma once

#include <string_view>

#include "engine/object/object.h"
#include "game/core/singletons.h"

namespace ember {

class Slider;
class Toggle;

class SettingPanelUI : public SingletonOne<SettingPanelUI> {
 public:
  // Makes the stored volumes heard. These two do nothing in a scene without the panel.
  static void EnsureInitialized();
  static void OpenPanelStatic();
  void OpenPanel();
  void ClosePanel();
  void SetMusicEnabled(bool on) { music_.SetEnabled(on); }
  void SetEffectEnabled(bool on) { effects_.SetEnabled(on); }

  void Fields(auto& v) {
    v("musicToggle", music_.toggle);
    v("musicSlider", music_.slider);
    v("effectToggle", effects_.toggle);
    v("effectSlider", effects_.slider);
  }

 private:
  struct Channel {
    void Bind(std::string_view preference, void (*makeHeard)(float));
    void Load();
    void SetEnabled(bool on);
    void Slide(float share);

    Ref<Toggle> toggle;
    Ref<Slider> slider;
    std::string_view key;
    void (*apply)(float) = nullptr;
    int volume = 100;  // 0 while it is off
    int memory = 100;  // what switching on brings back
  };

  void OnAwake() override;
  void Load();

  Channel music_, effects_;
};

}  // namespace ember
