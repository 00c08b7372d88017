// Asks an address which server a new player should join, and notes the answer unless he has a server.
#pragma once

#include <string>

#include "engine/time/routine.h"

namespace ember {

Routine DownLoadFile(std::string url);

}  // namespace ember
