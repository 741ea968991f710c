#pragma once

#include "engine/tasks/Cancel.h"
#include "engine/tasks/Task.h"

namespace Corvane {

class IContext;

/// For what can't be done offline: true when the game is online. Else the player is told, and it's true as
/// soon as the connection is back, or false once they close the message. Ends with the caller, whose context
/// it is.
eng::Task<bool> NeedsInternet(IContext& context, eng::CancelToken life);

} // namespace Corvane
