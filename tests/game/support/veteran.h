// A player for whom everything is open, made through the record service: level 60, the campaign won, the last level of
// every other mode open, and rich. Heroes 101 to 104 have level 50 and two stars, the others are for sale. The three
// starting troops have level 7; 1002, 2002 and 5004 have level 2; each has 200 cards. Ten more skill books are free,
// and the bag holds twenty pieces, two of them equal.
#pragma once

namespace ember {

// Of a started game (started_game.h). Ends in the hall.
void LogInVeteran();

}  // namespace ember
