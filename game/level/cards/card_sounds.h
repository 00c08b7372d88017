// Over whatever else sounds; they go on through a change of scene.
#pragma once

namespace ember {

void PreloadCardSounds();
void PlayCardSelectionSound();
void PlayCardPlaceSound();

}  // namespace ember
