// What the player is told when something is wrong with his save.
#pragma once

#include <functional>

namespace ember {

// Of a save that the start found damaged or out of reach.
void TellOfFoundSave();
// Without his save he must not be asked for a name.
bool IsSaveOutOfReach();
void TellOfFailingSave();

// The first time only. A toast alone could pass unseen behind the loading screen.
void TellOfDamagedFamily();
bool IsTellingOfDamagedFamily();
// For a save with which he cannot log in.
void OfferToBeginAnew();
// For one with which he can, though a family is unreadable.
void OfferToGoOnWithoutAFamily(std::function<void()> goOn);

// Also says when progress would be lost.
void AskWhetherToQuit();

}  // namespace ember
