// What the player has been shown once is noted as a mark: a number in the text of the tutorial's record, "1|81|83".
// A mark may stand there twice.
#pragma once

namespace ember {

// The hall's buildings that have been built.
enum BuildingMark { kCampMark = 81, kSmithyMark = 82, kTrainingGroundMark = 83 };

// False before login.
bool HasGuideMark(int mark);
// Both send the record. The second appends only a mark that is new, and does nothing before login.
void AddGuideMark(int mark);
void SetGuideMark(int mark);

// What completes a goal of the mission leader, also when the player does it without the tutorial.
enum GoalMark { kSkillLearnedMark = 3, kSkillChangedMark = 4, kArmyChangedMark = 6, kPieceWornMark = 7 };
// Also lets the hub show that the goal is reached.
void NoteFirstTime(GoalMark mark);

}  // namespace ember
