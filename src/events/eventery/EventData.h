#pragma once

#include "core/Locatable.h"
#include "events/EventIds.h"

namespace Corvane {

/// Tells a screen whose events it shows.
struct EventGroupData final : Locatable {
    EventGroupData() = default;
    explicit EventGroupData(EventeryGroupSettingId group)
        : Group(std::move(group))
    {
    }
    EventeryGroupSettingId Group;
};

/// Tells a screen which event it shows. All that opens one from a list hands it over.
struct EventData final : Locatable {
    EventData() = default;
    explicit EventData(EventeryEventSettingId event)
        : Event(std::move(event))
    {
    }
    EventeryEventSettingId Event;
};

} // namespace Corvane
