/*
 * Keeps the list of sounds and steps it with the frame. StartSound applies the limits and appends
 * an entry; StepSounds ages the entries, drops those that have run out, and passes gains and the
 * current music to the device, if one is open. All state is in one Mixer. Its sounds point into
 * its clips, so the two are replaced together.
 */
#include "engine/sound/sound.h"

#include <algorithm>
#include <cmath>
#include <limits>
#include <map>
#include <sstream>
#include <vector>

#include "engine/base/build.h"
#include "engine/base/files.h"
#include "engine/base/immortal.h"
#include "engine/base/log.h"
#include "engine/base/random.h"
#include "engine/sound/device.h"
#include "engine/time/clock.h"
#include "engine/time/frame.h"

namespace ember {
namespace {

constexpr int kMostOfOneClip = 3;
constexpr float kSoftestByChance = 0.71f;  // -3 dB
// As many effects, the starting one included, keep their full volume. The sixteenth begins at the
// root of 6/16, about 0.61.
constexpr float kFewEffects = 6;
constexpr float kDuckedMusic = 0.5f;
constexpr float kDuckSeconds = 0.15f;
constexpr float kRecoverSeconds = 0.6f;

using Clips = std::map<std::string, SoundClip, std::less<>>;

// A missing file gives an empty list. Reading ends at the first entry that ReadClip refuses, and
// of two clips with one name the first stays.
Clips ReadClips(const std::filesystem::path& folder) {
  Clips clips;
  std::istringstream list(ReadFile(folder / kClipListFile).value_or(""));
  for (SoundClip clip; ReadClip(list, clip);) clips.emplace(clip.name, clip);
  return clips;
}

struct Mixer {
  std::filesystem::path folder = MadeFolder() / "sounds";
  std::optional<Clips> clips;  // Read when the first one is asked for.
  std::map<const SoundClip*, int> lastVariation;
  std::vector<Sound> sounds;
  std::unique_ptr<SoundDevice> device;
  SoundId lastId = 0;
  Dice dice{1};
  float listenerVolume = 1;
  float musicShare = 1;  // Less under a fanfare.
  bool paused = false;
};

Mixer& TheMixer() { return Immortal<Mixer>(); }

bool IsMusic(const Sound& sound) { return sound.clip->IsMusic(); }
float HeardVolumeOf(const Sound& sound) { return sound.volume * sound.scale * ListenerVolume(); }
float GainOf(const Sound& sound) { return HeardVolumeOf(sound) * sound.softening; }

// The pointer holds only until the list next changes, since the sounds lie in a vector.
Sound* Find(SoundId id) {
  const auto found = std::ranges::find(TheMixer().sounds, id, &Sound::id);
  return found == TheMixer().sounds.end() ? nullptr : &*found;
}

const Sound* CurrentMusic() {
  const auto found = std::ranges::find_if(Sounds(), IsMusic);
  return found == Sounds().end() ? nullptr : &*found;
}

// With copies aged 0.3 s and 0.08 s a third may start; with one aged 0.05 s it may not.
bool MayRepeat(const SoundClip* clip) {
  const auto fresh = [clip](const Sound& sound) { return sound.clip == clip && sound.age < kRepeatSeconds; };
  return std::ranges::count(Sounds(), clip, &Sound::clip) < kMostOfOneClip && std::ranges::none_of(Sounds(), fresh);
}

int EffectCount() { return static_cast<int>(std::ranges::count(Sounds(), false, IsMusic)); }

// Powers add up, so at this share any number of effects is as loud as a few.
float ShareInCrowd() { return std::min(1.f, std::sqrt(kFewEffects / static_cast<float>(EffectCount() + 1))); }

void MakeRoomForEffect() {
  if (EffectCount() < kMostEffects) return;
  // New sounds are appended, so the first effect found is the oldest.
  StopSound(std::ranges::find_if_not(Sounds(), IsMusic)->id);
}

int NextVariation(const SoundClip& clip) {
  int& variation = TheMixer().lastVariation[&clip];
  // Steps on from the last variation and wraps around: from 2, a step of 3 among 4 leads to 1. A
  // clip not played before counts from 0.
  return variation = (variation + TheMixer().dice.Int(1, clip.variations)) % clip.variations;
}

void Duck(float seconds) {
  const auto isFanfare = [](const Sound& sound) { return sound.clip->kind == ClipKind::Fanfare; };
  const float pace = std::ranges::any_of(Sounds(), isFanfare) ? -1 / kDuckSeconds : 1 / kRecoverSeconds;
  float& share = TheMixer().musicShare;
  // Half the volume is crossed in 0.15 s downwards and 0.6 s upwards, so a frame of 0.03 s under a
  // fanfare lowers the share by 0.1.
  share = std::clamp(share + (1 - kDuckedMusic) * pace * seconds, kDuckedMusic, 1.f);
}

// An effect that has run out is not stopped on the device, which lags a little and ends it by itself.
void StepSounds() {
  Mixer& mixer = TheMixer();
  // Ages stand still during a pause, or the list would run ahead of the halted device.
  if (mixer.paused) return;
  const float seconds = Clock::RealDelta();
  for (Sound& sound : mixer.sounds) sound.age += seconds;
  // Comes before the device is told anything, so a piece of music that has run out is no longer
  // followed.
  std::erase_if(mixer.sounds, [](const Sound& sound) { return sound.SecondsLeft() <= 0; });
  Duck(seconds);
  if (!mixer.device) return;
  for (const Sound& sound : mixer.sounds) mixer.device->SetEffectGain(sound.id, GainOf(sound));
  const Sound* music = CurrentMusic();
  // Called without music too, since that is how the device learns to fade out what it still plays.
  mixer.device->FollowMusic(music, music ? GainOf(*music) * mixer.musicShare : 0, seconds);
}

const FrameWork kStepSounds(Phase::Sound, &StepSounds);

}  // namespace

double Sound::SecondsLeft() const {
  // A higher pitch shortens the clip: 3 s at pitch 1.5 last 2 s.
  return loop ? std::numeric_limits<double>::infinity() : clip->seconds / pitch - age;
}

const SoundClip* FindClip(std::string_view name) {
  if (name.empty()) return nullptr;
  std::optional<Clips>& clips = TheMixer().clips;
  // Even an empty result fills the optional, so the file is read once per folder. The pointers
  // given out stay valid until UseSoundFolder replaces the map.
  if (!clips) clips = ReadClips(TheMixer().folder);
  if (const auto found = clips->find(name); found != clips->end()) return &found->second;
  LogOnce(fmt::format("没有声音“{}”", name));
  return nullptr;
}

float ClipLength(std::string_view name) {
  const SoundClip* clip = FindClip(name);
  return clip ? static_cast<float>(clip->seconds) : 0;
}

float ListenerVolume() { return TheMixer().listenerVolume; }
void SetListenerVolume(float volume) { TheMixer().listenerVolume = ValidVolume(volume); }

std::span<const Sound> Sounds() { return TheMixer().sounds; }

std::optional<float> HeardVolume(std::string_view clip) {
  std::optional<float> loudest;
  for (const Sound& sound : Sounds()) {
    // A clip playing at volume 0 gives 0, which differs from none.
    if (sound.clip->name == clip) loudest = std::max(loudest.value_or(0), HeardVolumeOf(sound));
  }
  return loudest;
}

bool OpenSoundDevice() {
  Mixer& mixer = TheMixer();
  // An open device is kept; after a failure each further call tries again.
  if (!mixer.device) mixer.device = SoundDevice::Open(mixer.folder);
  if (!mixer.device) LogOnce("没有找到可用的声音设备，游戏将无声运行。");
  return mixer.device != nullptr;
}

// The list runs on. A device opened later takes up the music in StepSounds, but effects are sent
// only when they start.
void CloseSoundDevice() { TheMixer().device.reset(); }

void PauseSound(bool paused) {
  TheMixer().paused = paused;
  if (TheMixer().device) TheMixer().device->Pause(paused);
}

void UseSoundFolder(const std::filesystem::path& folder) {
  // Everything but the folder and the id counter returns to its default. The counter goes on, so
  // that an id still held by a source cannot match a new sound.
  TheMixer() = {.folder = folder, .lastId = TheMixer().lastId};
}

SoundId StartSound(Sound sound) {
  Mixer& mixer = TheMixer();
  sound.id = ++mixer.lastId;
  sound.volume = ValidVolume(sound.volume);
  sound.scale = ValidVolume(sound.scale);
  sound.loop = sound.loop && sound.clip->kind != ClipKind::MusicOnce;
  if (IsMusic(sound)) {
    sound.pitch = 1;
    // The device is not told here: at the next step FollowMusic sees another id and fades the old
    // piece.
    std::erase_if(mixer.sounds, IsMusic);
    return mixer.sounds.emplace_back(sound).id;
  }
  // Tested before room is made, so that a refused effect does not cost another its place.
  if (!MayRepeat(sound.clip)) return 0;
  MakeRoomForEffect();
  // std::fmax passes over not-a-number, so such a pitch becomes 0.5.
  sound.pitch = std::fmin(std::fmax(sound.pitch, 0.5f), 2.f);
  sound.variation = NextVariation(*sound.clip);
  sound.softening = mixer.dice.Float(kSoftestByChance, 1) * ShareInCrowd();
  if (mixer.device && !mixer.paused) mixer.device->StartEffect(sound, GainOf(sound));
  return mixer.sounds.emplace_back(sound).id;
}

void StopSound(SoundId id) {
  Mixer& mixer = TheMixer();
  const bool stopped = std::erase_if(mixer.sounds, [id](const Sound& sound) { return sound.id == id; }) > 0;
  // For music the device finds no channel and does nothing; its stream fades at the next step. An
  // id of 0 or of an ended sound is not in the list.
  if (stopped && mixer.device) mixer.device->StopEffect(id);
}

void SetSoundVolume(SoundId id, float volume) {
  if (Sound* sound = Find(id)) sound->volume = ValidVolume(volume);
}

const Sound* FindSound(SoundId id) { return Find(id); }

}  // namespace ember
