// What the player has been shown once is noted as a mark: a number in the text of the tutorial's record, "1|81|83".
// A mark may stand there twice.
#pragma once

namespace ember {

// The hall's buildings that have been built.
enum BuildingMark { kCampMark = 81, kSmithyMark = 82, kTrainingGroundMark = 83 };

// False before login.
bool HasGuideMark(int mark);
// Sends the record.
void AddGuideMark(int mark);

}  // namespace ember
