// What makes the scene "Fight" worth watching. Tests and the plain runner go without it.
#pragma once

namespace ember {

// Lays the first land under it, shows floating texts, and lets the camera follow the fight. Nothing of it changes how
// the fight goes.
void DressField();

}  // namespace ember
