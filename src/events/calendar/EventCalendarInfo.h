#pragma once

#include "engine/assets/AssetRef.h"
#include "engine/data/DateTime.h"
#include "events/EventIds.h"
#include "ui/UiIds.h"
#include "ui/sceneries/SceneryData.h"

#include <string>

namespace Corvane {

/// One run of something that comes and goes, as lists and the calendar show it. Times are the player's.
struct EventCalendarInfo final : Locatable {
    EventCalendarGroupSettingId Type;
    EventeryEventSettingId Event; // empty: no live event
    std::string Name, Description, Fact;
    std::string Place; // stands for it among all events, if its runs have names of their own; or empty
    eng::AssetAddress Icon, Banner; // the banner may be empty
    eng::DateTime Start, End;

    bool IsUnlocked = true;
    std::string Unlock; // "from stage 30", while it's locked
    bool HasNotification = false;
    bool IsNew = false;
    bool IsCompleted = false;
    bool IsOffer = false; // sold, not played: only the calendar has it

    ScenerySettingId Scenery; // to go there, with this data; empty: nothing opens
    SceneryData Data;

    int Row = 0; // in the calendar

    const std::string& GetTitle() const { return Place.empty() ? Name : Place; }
    bool IsExpired(eng::DateTime now) const { return End < now || IsCompleted; }
    const char* GetEndTerm() const { return IsCompleted ? "CALENDAR_WON" : "CALENDAR_OVER"; }
    bool IsUpcoming(eng::DateTime now) const { return Start > now; }
    bool IsOpen(eng::DateTime now) const { return IsUnlocked && !IsUpcoming(now) && !IsExpired(now); }
};

} // namespace Corvane
