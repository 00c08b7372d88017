// A place that sounds come from. It plays one clip at a time, and any number over it. Nothing has a place in space.
// A source that is disabled, hidden or destroyed falls silent and starts nothing.
//
//   <SoundSource clip="shot_arrow" volume="0.6" playWhenEnabled="true"/>
#pragma once

#include <string>
#include <string_view>
#include <vector>

#include "engine/object/component.h"
#include "engine/sound/sound.h"

namespace ember {

class SoundSource : public Component {
 public:
  // Both count from the next play on. The pitch is kept within 0.5 to 2, and does not apply to music.
  bool loop = false;
  float pitch = 1;
  // The first time this is in the frame's starts, so whoever makes the object can still disable the source.
  bool playWhenEnabled = false;

  EMBER_FIELDS(clip_, volume_, loop, pitch, playWhenEnabled)

  const std::string& ClipName() const { return clip_; }
  // Another clip cuts off the old one. The empty name is no clip.
  void SetClip(std::string_view name);
  // 0 to 1; what is playing follows at once.
  void SetVolume(float volume);

  // From the beginning, also when it is playing. A missing clip is silent.
  void Play();
  void Play(std::string_view name);
  // Once, over whatever the source plays; `scale` is a share of its volume.
  void PlayOver(std::string_view name, float scale = 1);
  // The overlapping plays too.
  void Stop();
  // These two ask about the source's own clip.
  bool IsPlaying() const { return FindSound(sound_) != nullptr; }
  float SecondsLeft() const;

  void OnStart() override;
  void OnEnabled() override;
  void OnDisabled() override { Stop(); }
  void OnDestroyed() override { Stop(); }

 private:
  SoundId Start(std::string_view name, float scale, bool looping) const;

  std::string clip_;
  float volume_ = 1;
  SoundId sound_ = 0;
  std::vector<SoundId> overlapping_;
  bool hasStarted_ = false;
};

}  // namespace ember
