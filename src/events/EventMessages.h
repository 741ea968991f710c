#pragma once

#include "core/Messages.h"

namespace Corvane::EventMessages {

/// The player has done all that a live event asks.
inline const MessageChannel<> EVENT_COMPLETED("EVENT_COMPLETED", 19);

} // namespace Corvane::EventMessages
