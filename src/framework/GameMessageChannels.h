#pragma once

#include "core/Messages.h"

/// What features tell each other of the run.
namespace Corvane::GameMessageChannels {

inline const MessageChannel<bool> GAMEPLAY_RUNNING("GAMEPLAY_RUNNING", 7); // false while it stands or is over
inline const MessageChannel<> GAMEPLAY_START("GAMEPLAY_START", 8); // the first enemies are on their way
inline const MessageChannel<> GAMEPLAY_END("GAMEPLAY_END", 9); // the player leaves

} // namespace Corvane::GameMessageChannels
