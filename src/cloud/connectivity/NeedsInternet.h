#pragma once

#include "engine/tasks/Task.h"

namespace Corvane {

class IContext;

/// For what can't be done offline: true when the game is online. Else the player is told, and it's true as
/// soon as the connection is back, or false once they close the message.
eng::Task<bool> NeedsInternet(IContext& context);

} // namespace Corvane
