/*
 * Plays the attack sounds of a fight on a fixed set of voices made at the start. A request that
 * passes the limits takes the voice at the front of the queue and starts a routine, which plays
 * the clip, waits for its end and puts the voice back. Taking a voice and raising the count belong
 * together, and the routine undoes both.
 */
#include "game/level/units/battle_audio.h"

#include "engine/object/types.h"
#include "engine/sound/source.h"

namespace ember {
namespace {

const RegisterComponent<Non3DBattleAudioManager> kRegistered("Non3DBattleAudioManager");

}  // namespace

void Non3DBattleAudioManager::OnAwake() {
  for (int i = 0; i < poolSize; ++i) {
    availableSources_.push_back(Object::Make(fmt::format("2DAudioAgent_{}", i), Owner())->Add<SoundSource>());
  }
}

void Non3DBattleAudioManager::RequestAttackSound(std::string_view clip, float volumeScale, float pitchRange) {
  if (clip.empty() || currentlyPlayingCount_ >= maxConcurrentSounds) return;
  const auto last = lastPlayTimes_.find(clip);
  // With the default of 0.08 seconds, a clip heard at 10.00 is refused at 10.05 and let through at
  // 10.09. Other clips are not held up by it.
  if (last != lastPlayTimes_.end() && Clock::Time() - last->second < minIntervalPerClip) return;
  lastPlayTimes_[std::string(clip)] = Clock::Time();
  if (availableSources_.empty()) return;

  const Ref<SoundSource> voice = availableSources_.front();
  availableSources_.pop_front();
  ++currentlyPlayingCount_;
  // Set anew for each sound, since the voice still has the pitch of its last one. A range of 0.05
  // gives 0.95 to 1.05.
  voice->pitch = 1 + (pitchRange > 0 ? pitches_.Float(-pitchRange, pitchRange) : 0);
  StartRoutine(PlayAndReturn(voice, std::string(clip), volumeScale));
}

void Non3DBattleAudioManager::RequestBulkAttackSounds(std::span<const std::string> clips, float baseVolume) {
  for (const std::string& clip : clips) RequestAttackSound(clip, baseVolume, kUsualPitchRange);
}

// On game time: at double speed a sound ends at half its length.
Routine Non3DBattleAudioManager::PlayAndReturn(Ref<SoundSource> voice, std::string clip, float volume) {
  voice->SetVolume(volume);
  voice->Play(clip);
  co_await Seconds(voice->SecondsLeft());
  voice->Stop();
  availableSources_.push_back(voice);
  --currentlyPlayingCount_;
}

}  // namespace ember
