#pragma once

#include "framework/Condition.h"
#include "settings/GuidReference.h"

namespace Corvane {

/// When a command runs, as designers set it.
struct BaseCommandSetup {
    DESCRIBED(BaseCommandSetup)
    FIELD(int, CmdPriority) = 999; // of those that one event starts, the highest runs first
    FIELD(std::vector<CommandEventId>, Events); // each of them starts it; without any it never runs
    FIELD(std::unique_ptr<Corvane::Condition>, Condition); // asked at the event, and again at its turn
    FIELD(bool, Repeatable) = false; // or it runs only once
    FIELD(bool, Blocking) = false; // whatever waits behind it is forgotten when it ends
    FIELD(bool, IsNews) = false; // one of those of which players meet only one between two battles
};

} // namespace Corvane
