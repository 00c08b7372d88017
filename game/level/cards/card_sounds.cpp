/*
 * Plays the two card sounds through one shared source that is made at first use and outlives the
 * scene.
 */
#include "game/level/cards/card_sounds.h"

#include "engine/object/scene.h"
#include "engine/sound/source.h"
#include "engine/store/assets.h"

namespace ember {
namespace {

constexpr const char* CardSelectionAddress = "CardSelection";
constexpr const char* CardPlaceAddress = "CardPlace";

SoundSource& CardSounds() {
  static Ref<SoundSource> source;
  if (!source) {
    source = Object::Make("CardUiAudio")->Add<SoundSource>();
    // Without this the source would go with the scene in which the first card sounded.
    KeepAcrossScenes(source->Owner());
  }
  return *source;
}

}  // namespace

void PreloadCardSounds() {
  // The clip itself is not needed yet, so the callback does nothing.
  for (const char* clip : {CardSelectionAddress, CardPlaceAddress}) LoadClip(clip, [](const SoundClip*) {});
}

void PlayCardSelectionSound() { CardSounds().PlayOver(CardSelectionAddress); }
void PlayCardPlaceSound() { CardSounds().PlayOver(CardPlaceAddress); }

}  // namespace ember
