#pragma once

#include "core/Messages.h"

/// What features tell each other of the run.
namespace Corvane::GameMessageChannels {

inline const MessageChannel<bool> GAMEPLAY_RUNNING("GAMEPLAY_RUNNING", 7); // false while it stands or is over

} // namespace Corvane::GameMessageChannels
