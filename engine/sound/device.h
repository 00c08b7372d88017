// The loudspeaker: channels for effects and one stream for music. It only follows what `sound.h` has decided, and
// none of its calls waits for a fade.
#pragma once

#include <filesystem>
#include <memory>

#include "engine/sound/sound.h"

namespace ember {

class SoundDevice {
 public:
  // None when the machine has no device that works.
  static std::unique_ptr<SoundDevice> Open(const std::filesystem::path& folder);
  virtual ~SoundDevice() = default;

  virtual void StartEffect(const Sound& sound, float gain) = 0;
  virtual void SetEffectGain(SoundId id, float gain) = 0;
  virtual void StopEffect(SoundId id) = 0;
  // Each frame: fades out whatever else the stream plays, then starts `music`, which may be none.
  virtual void FollowMusic(const Sound* music, float gain, double seconds) = 0;
  virtual void Pause(bool paused) = 0;
};

}  // namespace ember
