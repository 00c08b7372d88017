/*
 * Lets a scene object play sounds from the shared list. It holds ids and not pointers: sound_ for
 * its own clip, overlapping_ for those laid over it. An id whose sound has ended is simply not
 * found any more, and 0, which Start gives when nothing may sound, acts the same way.
 */
#include "engine/sound/source.h"

#include "engine/object/types.h"

namespace ember {
namespace {

const RegisterComponent<SoundSource> kRegistered("SoundSource");

}  // namespace

void SoundSource::SetClip(std::string_view name) {
  // The same name leaves the sound running; another one stops it even if Play never follows.
  if (name == clip_) return;
  StopSound(sound_);
  clip_ = name;
}

void SoundSource::SetVolume(float volume) {
  volume_ = ValidVolume(volume);
  SetSoundVolume(sound_, volume_);
  for (SoundId id : overlapping_) SetSoundVolume(id, volume_);
}

void SoundSource::Play() {
  const Sound* playing = FindSound(sound_);
  // A second call within 70 ms leaves the sound alone; a later one starts it afresh.
  if (playing && playing->age < kRepeatSeconds) return;
  // Stopped first, so that the old copy does not count against the new one in the limits of
  // StartSound.
  StopSound(sound_);
  sound_ = Start(clip_, 1, loop);
}

void SoundSource::Play(std::string_view name) {
  SetClip(name);
  Play();
}

void SoundSource::PlayOver(std::string_view name, float scale) {
  // Clears out ended sounds and refused starts, or the list would grow with each call.
  std::erase_if(overlapping_, [](SoundId id) { return !FindSound(id); });
  overlapping_.push_back(Start(name, scale, false));
}

void SoundSource::Stop() {
  StopSound(sound_);
  for (SoundId id : overlapping_) StopSound(id);
}

float SoundSource::SecondsLeft() const {
  const Sound* playing = FindSound(sound_);
  return playing ? static_cast<float>(playing->SecondsLeft()) : 0;
}

void SoundSource::OnStart() {
  hasStarted_ = true;
  // Being enabled before the start plays nothing, so it is made up for here.
  OnEnabled();
}

void SoundSource::OnEnabled() {
  if (playWhenEnabled && hasStarted_) Play();
}

// Asks the flags and not IsRunning: a source already plays in another component's created callback.
SoundId SoundSource::Start(std::string_view name, float scale, bool looping) const {
  if (!IsEnabled() || !Owner().IsActiveInScene() || Owner().IsDying()) return 0;
  const SoundClip* clip = FindClip(name);
  return clip ? StartSound({.clip = clip, .volume = volume_, .scale = scale, .pitch = pitch, .loop = looping}) : 0;
}

}  // namespace ember
