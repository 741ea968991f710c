#pragma once

#include "engine/objects/Callback.h"

// The last frames of the program, which nobody sees.
namespace eng {

/// Whoever has something on its way out when `App::quit` is called may hold the end, for 3 seconds at most.
Subscription holdEnd();
bool hasEnded();

} // namespace eng
