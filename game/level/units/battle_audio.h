// The sounds of a fight. Hundreds of units ask at once, so only a few are heard at a time, and no clip twice in a
// moment.
#pragma once

#include <deque>
#include <map>
#include <span>
#include <string>
#include <string_view>

#include "engine/base/random.h"
#include "engine/time/routine.h"
#include "game/core/singletons.h"

namespace ember {

class SoundSource;

class Non3DBattleAudioManager : public SingletonOne<Non3DBattleAudioManager> {
 public:
  static constexpr float kUsualPitchRange = 0.05f;

  void RequestAttackSound(std::string_view clip, float volumeScale, float pitchRange);
  void RequestVfxSound(std::string_view clip, float volumeScale, float pitchRange) {
    RequestAttackSound(clip, volumeScale, pitchRange);
  }
  void RequestBulkAttackSounds(std::span<const std::string> clips, float baseVolume);
  int PlayingCount() const { return currentlyPlayingCount_; }

  EMBER_FIELDS(maxConcurrentSounds, minIntervalPerClip, poolSize)

  int maxConcurrentSounds = 4;
  float minIntervalPerClip = 0.08f;
  int poolSize = 8;

 private:
  void OnAwake() override;
  Routine PlayAndReturn(Ref<SoundSource> voice, std::string clip, float volume);

  std::deque<Ref<SoundSource>> availableSources_;
  std::map<std::string, double, std::less<>> lastPlayTimes_;
  int currentlyPlayingCount_ = 0;
  Dice pitches_{1};
};

}  // namespace ember
