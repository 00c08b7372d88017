// The list of clips that the sound maker writes beside its files, and the game reads: so every clip's length is known
// without a device and without opening it. One line a clip: name, kind, seconds, variations.
#pragma once

#include <string>
#include <string_view>

namespace ember {

constexpr std::string_view kClipListFile = "clips.txt";

enum class ClipKind {
  Music,
  MusicOnce,  // Plays once, also on a looping source.
  Effect,
  Fanfare,  // An effect under which music steps back.
};

struct SoundClip {
  std::string name;
  ClipKind kind = ClipKind::Effect;
  double seconds = 0;  // Of the longest variation.
  int variations = 1;

  bool IsMusic() const { return kind == ClipKind::Music || kind == ClipKind::MusicOnce; }
  std::string FileName(int variation) const {
    return IsMusic() ? name + ".ogg" : name + "." + std::to_string(variation) + ".wav";
  }
};

// For any stream, so that the maker needs nothing of the sound engine but this header.
template <class Stream>
Stream& WriteClip(Stream& out, const SoundClip& clip) {
  out << clip.name << ' ' << static_cast<int>(clip.kind) << ' ' << clip.seconds << ' ' << clip.variations << '\n';
  return out;
}

template <class Stream>
bool ReadClip(Stream& in, SoundClip& clip) {
  int kind = 0;
  in >> clip.name >> kind >> clip.seconds >> clip.variations;
  clip.kind = static_cast<ClipKind>(kind);
  return in && clip.seconds > 0 && clip.variations > 0;
}

}  // namespace ember
