/*
 * Plays sounds through SDL_mixer. Effects come from ChunkOf, which loads or resamples each file
 * once, and take a free channel; channelSounds_ notes the sound's id there, so that later calls
 * can find the channel. Music has a stream of its own, which FollowMusic compares with the wanted
 * piece on every call and hands to ChangeMusic once the old piece has faded.
 */
#include "engine/sound/device.h"

#include <SDL.h>
#include <SDL_mixer.h>
#include <fcntl.h>
#include <unistd.h>

#include <algorithm>
#include <array>
#include <cmath>
#include <map>
#include <span>

#include "engine/base/log.h"

namespace ember {
namespace {

constexpr int kSampleRate = 44100;
constexpr int kBufferSamples = 1024;
constexpr int kChannels = 2 * kMostEffects;  // An effect that has ended may still be dying away.
constexpr int kFullMusicVolume = 81;         // -4 dB
constexpr int kFullEffectVolume = 51;        // -8 dB
constexpr int kCutMilliseconds = 40;
constexpr double kMusicFadeSeconds = 0.4;
constexpr double kPitchStep = 0.05;  // The mixer cannot shift pitch, so each step is a resampled copy.

using Chunk = std::unique_ptr<Mix_Chunk, decltype(&Mix_FreeChunk)>;
using Music = std::unique_ptr<Mix_Music, decltype(&Mix_FreeMusic)>;

// Drivers that find no hardware print a screenful about it.
class MutedErrorStream {
 public:
  MutedErrorStream() {
    const int nowhere = open("/dev/null", O_WRONLY);
    dup2(nowhere, STDERR_FILENO);
    close(nowhere);
  }
  ~MutedErrorStream() {
    dup2(saved_, STDERR_FILENO);
    close(saved_);
  }

 private:
  // Initialised before the constructor's body runs, so it holds the real error stream and not
  // /dev/null.
  int saved_ = dup(STDERR_FILENO);
};

// Reads 16-bit stereo at a different pace, blending neighbouring frames. One frame is held back
// because each place also reads the next: 1001 frames at pitch 1.25 give 800, and the last one, at
// 998.75, blends frames 998 and 999.
Chunk Resampled(const Mix_Chunk& chunk, double pitch) {
  const std::span in(reinterpret_cast<const Sint16*>(chunk.abuf), chunk.alen / sizeof(Sint16));
  const auto frames = static_cast<size_t>(std::max(0.0, (in.size() / 2 - 1.0) / pitch));
  const size_t bytes = frames * 2 * sizeof(Sint16);
  auto* out = static_cast<Sint16*>(SDL_malloc(bytes));
  for (size_t i = 0; i < 2 * frames; ++i) {
    const double place = static_cast<double>(i / 2) * pitch;
    // Left and right alternate, so i % 2 picks the side and two further on is the same side in the
    // next frame.
    const size_t before = 2 * static_cast<size_t>(place) + i % 2;
    out[i] = static_cast<Sint16>(std::lerp(in[before], in[before + 2], place - std::floor(place)));
  }
  Chunk copy(Mix_QuickLoad_RAW(reinterpret_cast<Uint8*>(out), static_cast<Uint32>(bytes)), Mix_FreeChunk);
  // Mix_QuickLoad_RAW leaves the buffer to its caller. With this mark Mix_FreeChunk frees it too,
  // which is why it has to come from SDL_malloc.
  copy->allocated = 1;
  return copy;
}

int VolumeOf(double gain, int full) { return static_cast<int>(std::lround(gain * full)); }

class MixerDevice : public SoundDevice {
 public:
  explicit MixerDevice(const std::filesystem::path& folder) : folder_(folder) { Mix_AllocateChannels(kChannels); }

  ~MixerDevice() override {
    // Music and chunks must go while the mixer is still open; left to the members' own
    // destructors, they would be freed after Mix_CloseAudio.
    music_.reset();
    chunks_.clear();
    Mix_CloseAudio();
    Mix_Quit();
    SDL_QuitSubSystem(SDL_INIT_AUDIO);
  }

  void StartEffect(const Sound& sound, float gain) override {
    // Rounds to the nearest step, which limits the copies to be kept: 1.12 gives 2 steps and
    // sounds at 1.10.
    const int pitchSteps = static_cast<int>(std::lround((sound.pitch - 1) / kPitchStep));
    Mix_Chunk* chunk = ChunkOf(sound.clip->FileName(sound.variation), pitchSteps);
    const int channel = Mix_GroupAvailable(-1);
    // With no free channel the effect stays silent here, while the list of sounds still counts it.
    if (!chunk || channel < 0) return;
    channelSounds_[channel] = sound.id;
    Mix_Volume(channel, VolumeOf(gain, kFullEffectVolume));
    Mix_PlayChannel(channel, chunk, sound.loop ? -1 : 0);
  }

  void SetEffectGain(SoundId id, float gain) override {
    // An unknown id, such as that of a piece of music, gives kChannels and is passed over. An
    // ended effect's id stays on its channel until the next start there.
    if (const int channel = ChannelOf(id); channel < kChannels) Mix_Volume(channel, VolumeOf(gain, kFullEffectVolume));
  }

  // A wave that is simply cut off clicks.
  void StopEffect(SoundId id) override {
    const int channel = ChannelOf(id);
    if (channel == kChannels) return;
    // A result of 0 means that no fade began; the channel is then halted outright, so that it
    // comes free either way.
    if (!Mix_FadeOutChannel(channel, kCutMilliseconds)) Mix_HaltChannel(channel);
  }

  // The mixer's own fade would make the next start wait for it.
  void FollowMusic(const Sound* music, float gain, double seconds) override {
    const SoundId wanted = music ? music->id : 0;
    // Runs from 1 to 0 while another piece is wanted: a frame of 0.1 s takes off 0.25.
    if (wanted != musicSound_) fade_ -= seconds / kMusicFadeSeconds;
    // With nothing playing there is nothing to fade, and the new piece starts at once.
    if (wanted != musicSound_ && (fade_ <= 0 || !Mix_PlayingMusic())) return ChangeMusic(music, gain);
    // The gain belongs to the wanted piece, so the one fading out keeps its last gain.
    if (wanted == musicSound_) musicGain_ = gain;
    Mix_VolumeMusic(VolumeOf(musicGain_ * fade_, kFullMusicVolume));
  }

  void Pause(bool paused) override {
    (paused ? Mix_Pause : Mix_Resume)(-1);
    (paused ? Mix_PauseMusic : Mix_ResumeMusic)();
  }

 private:
  int ChannelOf(SoundId id) const {
    return static_cast<int>(std::ranges::find(channelSounds_, id) - channelSounds_.begin());
  }

  void LogUnreadable(const std::string& file) const { LogError("声音文件读不了：{}", (folder_ / file).string()); }

  Mix_Chunk* ChunkOf(const std::string& file, int pitchSteps) {
    // A failed load stays in the map as null, so the file is neither tried nor logged again. The
    // reference into the map survives the nested call below, because a std::map does not move its
    // entries.
    const auto [entry, isNew] = chunks_.try_emplace({file, pitchSteps}, nullptr, Mix_FreeChunk);
    Chunk& chunk = entry->second;
    if (!isNew) return chunk.get();
    if (pitchSteps == 0) {
      chunk.reset(Mix_LoadWAV((folder_ / file).c_str()));
      if (!chunk) LogUnreadable(file);
    } else if (const Mix_Chunk* plain = ChunkOf(file, 0)) {
      chunk = Resampled(*plain, 1 + pitchSteps * kPitchStep);
    }
    return chunk.get();
  }

  void ChangeMusic(const Sound* music, float gain) {
    music_.reset();
    // Noted before loading, so that an unreadable file counts as followed and is not opened again
    // on every frame.
    musicSound_ = music ? music->id : 0;
    musicGain_ = gain;
    fade_ = 1;
    if (!music) return;
    const std::string file = music->clip->FileName(0);
    music_.reset(Mix_LoadMUS((folder_ / file).c_str()));
    if (!music_) return LogUnreadable(file);
    Mix_VolumeMusic(VolumeOf(gain, kFullMusicVolume));
    // Here 1 means once, whereas Mix_PlayChannel counts repeats and takes 0 for that.
    Mix_PlayMusic(music_.get(), music->loop ? -1 : 1);
  }

  std::filesystem::path folder_;
  std::map<std::pair<std::string, int>, Chunk> chunks_;
  std::array<SoundId, kChannels> channelSounds_{};
  Music music_{nullptr, Mix_FreeMusic};
  SoundId musicSound_ = 0;
  float musicGain_ = 0;
  double fade_ = 1;
};

}  // namespace

std::unique_ptr<SoundDevice> SoundDevice::Open(const std::filesystem::path& folder) {
  const MutedErrorStream muted;
  if (SDL_InitSubSystem(SDL_INIT_AUDIO) != 0) return nullptr;
  if (Mix_OpenAudioDevice(kSampleRate, AUDIO_S16SYS, 2, kBufferSamples, nullptr, 0) == 0) {
    return std::make_unique<MixerDevice>(folder);
  }
  // Only a MixerDevice shuts the subsystem down, so without one it has to be done here.
  SDL_QuitSubSystem(SDL_INIT_AUDIO);
  return nullptr;
}

}  // namespace ember
