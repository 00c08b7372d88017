// Three channels that outlive every scene: music, the screens' sounds and the game's. Each sounds one clip at a time.
#pragma once

#include <set>
#include <string>
#include <vector>

#include "engine/object/object.h"
#include "engine/sound/source.h"
#include "game/core/locator.h"

namespace ember {

enum class SoundLayer { None = 0, UI = 0x1, BG = 0x10, Game = 0x100, ALL = 0x11111111 };

constexpr SoundLayer operator|(SoundLayer a, SoundLayer b) {
  return static_cast<SoundLayer>(static_cast<int>(a) | static_cast<int>(b));
}

// On the object "SoundRoot" of the start scene, with one child for each channel.
class SoundRoot : public Component {
 public:
  void OnCreated() override;

  EMBER_FIELDS(BG, UI, Game)

  Ref<Object> BG, UI, Game;
};

class SoundSystem : public IFSystem {
 public:
  // Without a "SoundRoot" there are no channels, and nothing plays.
  SoundSystem();

  // On exactly one layer. Music repeats, and is not begun again while it plays.
  void Play(const std::string& name, SoundLayer layer);
  void Stop(SoundLayer mask);
  // Each channel's clip again, from its beginning.
  void ContinePlay(SoundLayer mask);
  // Of all three channels.
  void SetVolume(float volume);

 private:
  struct Channel {
    SoundLayer layer;
    Ref<SoundSource> source;
    std::string awaited;  // the clip that is to play when it arrives

    bool IsIn(SoundLayer mask) const { return source && (static_cast<int>(mask) & static_cast<int>(layer)); }
    void Play(const std::string& name);
  };

  std::vector<Channel> channels_;
  std::set<std::string> cache;  // the clips whose load has ended, well or badly
};
using ISoundSystem = SoundSystem;

inline ISoundSystem& Audio() { return Service<ISoundSystem>(); }

}  // namespace ember
