// What is sounding. The list of sounds is the truth: it runs on real frame time and on the lengths in the clip list,
// the same with and without a device. A device, once opened, follows it. The game plays through `SoundSource`.
//
// One piece of music sounds at a time. Effects are held in check, so that a crowd neither clips nor drones: the same
// clip starts at most every 70 ms and sounds at most three times at once, each a little softer by chance and never
// in the same variation twice running; in a crowd each begins softer, and with sixteen sounding, the oldest gives way.
#pragma once

#include <cstdint>
#include <filesystem>
#include <optional>
#include <span>
#include <string_view>

#include "engine/sound/clip_list.h"

namespace ember {

constexpr int kMostEffects = 16;
constexpr double kRepeatSeconds = 0.07;

using SoundId = uint64_t;  // 0 is none.

struct Sound {
  SoundId id = 0;
  const SoundClip* clip = nullptr;
  int variation = 0;
  float volume = 1;     // Of its source.
  float scale = 1;      // Of this play alone.
  float softening = 1;  // By chance and in a crowd; it does not count in `HeardVolume`.
  float pitch = 1;
  bool loop = false;
  double age = 0;  // Seconds.

  double SecondsLeft() const;  // Endless for a loop.
};

// None when there is no such clip, which is logged once. The empty name is no clip and no fault.
const SoundClip* FindClip(std::string_view name);
// Seconds; 0 for a missing clip.
float ClipLength(std::string_view name);

// Clamped into 0 to 1; not-a-number is 0.
inline float ValidVolume(float volume) { return volume > 1 ? 1 : volume > 0 ? volume : 0; }

// 0 to 1, over everything.
float ListenerVolume();
void SetListenerVolume(float volume);

// Oldest first.
std::span<const Sound> Sounds();
// The volume at which the clip plays now, source times listener, the loudest if several do; none when it does not.
std::optional<float> HeardVolume(std::string_view clip);

// For the application loop. Opening can take a tenth of a second, so it belongs after the first picture; music that
// began earlier is taken up. Without a device it logs one line and gives false.
bool OpenSoundDevice();
void CloseSoundDevice();
// While the window is minimised: all sounds hold their place.
void PauseSound(bool paused);

// Stops everything, closes the device, and takes the clips from this folder in place of the made content.
void UseSoundFolder(const std::filesystem::path& folder);

// For sources. Starting takes `clip`, `volume`, `scale`, `pitch` and `loop`, and gives 0 when a limit forbids it.
SoundId StartSound(Sound sound);
void StopSound(SoundId id);
void SetSoundVolume(SoundId id, float volume);
const Sound* FindSound(SoundId id);

}  // namespace ember
