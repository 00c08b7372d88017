// A story of a few pages before or after a level. Its template bears its name, "1_6_end" or "1_1_start", and has the
// pages as the children of its "grid". A closing story ends in the won result, after the entrance of the follower whom
// the next level brings.
#pragma once

#include <string>

#include "engine/ui/button.h"

namespace ember {

// The overlay's widgets for it.
struct StoryLayer {
  Ref<Object> QuqingPart, QuqingGO;
  Ref<Button> juqingClese_Button, juqing_Skip_Button;

  // Replaces the story that is being told.
  void ShowJuqing(const std::string& name) const;

  EMBER_FIELDS(QuqingPart, QuqingGO, juqingClese_Button, juqing_Skip_Button)
};

// For a story that cannot be shown. A won level waits for the end of its closing story; an opening one is dropped.
void PassOverStory(const std::string& name);
// The start banner of the level that is being played, if there is one.
void ShowLevelsStart();

}  // namespace ember
