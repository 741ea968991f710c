#pragma once

#include "core/Locatable.h"
#include "events/EventIds.h"

namespace Corvane {

/// What a battle has changed at a place of the empire, for the screen after it.
struct EmpireGameFinishData final : Locatable {
    EmpireGameFinishData() = default;
    EmpireGameFinishData(EventeryEventSettingId event, int wins)
        : Event(std::move(event))
        , Wins(wins)
    {
    }
    EventeryEventSettingId Event;
    int Wins = 0; // so far, this one counted
};

} // namespace Corvane
