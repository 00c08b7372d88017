#pragma once

namespace ember {

// From now on the save has a copy that is a few minutes old at most, so a damage costs no more than these.
void KeepCopiesOfSave();

}  // namespace ember
