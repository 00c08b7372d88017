// The words and places of scenarios that need a level (docs/scenarios.md).
#pragma once

#include <optional>

#include "engine/object/object.h"
#include "tests/play/words.h"

namespace ember {

// card 2, offer 1, cell 2,1, enemy 2,1, sell, floor enemy
bool IsLevelPlace(WordArguments words);
// Both throw when it is not there.
Vec2 PointOfLevelPlace(WordArguments place);
// A cell may be followed by what stands there, and how many or at which level; a card by its id.
void SeeLevelPlace(WordArguments words);
bool CanSeeLevelPlace(WordArguments words);

// until phase reward, until floor 3. False for any other wait.
bool WaitInLevel(WordArguments words);
// Hand, hearts, gold, year, cells and every unit's values, and in the tower the floor.
std::string BoardText();
// Won or lost, to the hall.
void PressThroughResult();

void StartLevelWord(Playthrough&, WordArguments words);
void Deal(Playthrough&, WordArguments cards);
void PlayOn(Playthrough&, WordArguments words);
void PlaceEvent(Playthrough&, WordArguments kind);
void EndLevel(Playthrough&, WordArguments outcome);
void GoHome(Playthrough&, WordArguments);
void SameBoard(Playthrough& play, WordArguments words);

}  // namespace ember
