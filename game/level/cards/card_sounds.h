// What a card sounds like when it is picked and set down: over whatever else sounds, and through a change of scene.
#pragma once

namespace ember {

void PreloadCardSounds();
void PlayCardSelectionSound();
void PlayCardPlaceSound();

}  // namespace ember
