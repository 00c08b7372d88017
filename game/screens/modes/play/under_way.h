#pragma once

#include <optional>

#include "engine/time/task.h"

namespace ember {

// Whether a request that a screen has kept still waits for its reply.
inline bool IsUnderWay(const std::optional<Task<>>& request) { return request && !request->IsDone(); }

}  // namespace ember
