#pragma once

#include "events/calendar/ICalendarSource.h"
#include "framework/UsesContext.h"

namespace Corvane {

/// What is on, and what comes: gathered from all who have something.
class EventCalendarService final : public UsesContext {
public:
    eng::DateTime GetFirstDay() const; // of the calendar
    /// All of the calendar's days, in its rows.
    std::vector<EventCalendarInfo> GetEventsToShow() const;

    /// Live events for the player to choose from: what runs, and the next run of all else.
    struct Challenges {
        std::vector<EventCalendarInfo> Active, Upcoming; // as they come, but open ones first among Active
    };
    Challenges GetChallenges() const;
    Challenges GetChallenges(const EventeryGroupSettingId& group) const; // its own, each by its name
    /// Its own screen while it runs; else what there is to know.
    void Open(const EventCalendarInfo& event) const;

private:
    std::vector<EventCalendarInfo> GetEvents() const;
    Challenges Choose(std::vector<EventCalendarInfo> events) const;
    int GetPriority(const EventCalendarInfo& event) const;
    void SortInRows(std::vector<EventCalendarInfo>& events) const;
};

} // namespace Corvane
