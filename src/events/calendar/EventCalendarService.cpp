/*
 * Collects runs from all calendar sources for a span of days around today and prepares them for
 * two uses. For the calendar they are sorted and packed into rows, so that runs in one row don't
 * overlap. For lists of challenges they are split into active and upcoming, with one entry for
 * each title and without what is over or won. It also decides where a tapped event leads, and a
 * condition here tells if an active one has news. Nothing is kept between calls: each asks the
 * sources and the clock again.
 */
#include "events/calendar/EventCalendarService.h"

#include "events/calendar/EventCalendarSettings.h"
#include "events/eventery/EventData.h"
#include "events/eventery/EventeryEventSetting.h"
#include "framework/Condition.h"
#include "framework/IContext.h"
#include "framework/RegisterService.h"
#include "settings/CheckedNumbers.h"
#include "ui/sceneries/ISceneryService.h"
#include "userdata/time/ITimeService.h"

#include <map>

namespace Corvane {

namespace {

const CheckedNumbers<EventCalendarGroupSetting> Signed(NumberRange::AnySign, {"Priority"});
const RegisterService<EventCalendarService> Registered;

/// Some event that runs has something for the player.
class ConditionEventNews final : public Condition {
    DESCRIBED(ConditionEventNews, Condition)
    FIELD(bool, m_WithOffers) = false; // for the calendar, which has them as well

    // Active holds locked events as well, so these have to be left out here. Upcoming ones aren't
    // asked at all.
    bool Holds(const IContext& context) const override
    {
        const std::vector<EventCalendarInfo> active
            = context.Service<EventCalendarService>().GetChallenges().Active;
        return std::ranges::any_of(active, [this](const EventCalendarInfo& event) {
            return event.IsUnlocked && (event.HasNotification || event.IsNew)
                && (m_WithOffers || !event.IsOffer);
        });
    }
};

} // namespace

eng::DateTime EventCalendarService::GetFirstDay() const
{
    // Midnight at the start of that day: at any time on 12 May, three days back give 9 May 00:00.
    return Service<ITimeService>().Now().date()
        - eng::TimeSpan::ofDays(Settings<EventCalendarCommonSettings>().DaysBackToShow);
}

std::vector<EventCalendarInfo> EventCalendarService::GetEvents() const
{
    const eng::DateTime from = GetFirstDay();
    // The days back are part of the count. From 9 May, 14 days reach to 23 May 00:00, which is
    // itself no longer in.
    const eng::DateTime to
        = from + eng::TimeSpan::ofDays(Settings<EventCalendarCommonSettings>().MaxDaysToShow);
    std::vector<EventCalendarInfo> events;
    for (const ICalendarSource* source : Services().GetAll<ICalendarSource>())
        eng::guard(nullptr, [&] { source->AddCalendarEvents(from, to, events); });
    return events;
}

std::vector<EventCalendarInfo> EventCalendarService::GetEventsToShow() const
{
    std::vector<EventCalendarInfo> events = GetEvents();
    SortInRows(events);
    return events;
}

void EventCalendarService::Open(const EventCalendarInfo& event) const
{
    // Asks the clock at the moment of the tap, as the event data may have been gathered a while
    // ago. An open event without a scenery gets the details too.
    const eng::DateTime now = Service<ITimeService>().Now();
    if (event.IsOpen(now) && !event.Scenery.IsEmpty())
        Service<ISceneryService>().Show(event.Scenery, event.Data);
    else
        Service<ISceneryService>().Show(Settings<EventCalendarCommonSettings>().DetailSceneryId, {event});
}

int EventCalendarService::GetPriority(const EventCalendarInfo& event) const
{
    return event.Type.IsValid() ? event.Type->Priority : 0;
}

/// Open ones first, then by kind. What has the same name stays together; each kind has rows of its own.
void EventCalendarService::SortInRows(std::vector<EventCalendarInfo>& events) const
{
    // The events aren't sorted yet, so the first one found under a name needn't be its earliest;
    // the minimum is taken over all of them.
    std::map<std::string, eng::DateTime> firstStarts;
    for (const EventCalendarInfo& event : events) {
        const auto [found, isNew] = firstStarts.try_emplace(event.Name, event.Start);
        found->second = std::min(found->second, event.Start);
    }
    // False sorts before true, so unlocked ones lead, and the minus puts the highest priority
    // first. Runs of one name and kind share their first start: with A on 1 and 10 May and B on 5
    // May the order is A, A, B. The name comes next, so that two names with the same first start
    // don't mix.
    const auto rank = [&](const EventCalendarInfo& event) {
        return std::tuple(!event.IsUnlocked, -GetPriority(event), firstStarts[event.Name],
            std::string_view(event.Name), event.Start);
    };
    std::ranges::sort(events, {}, rank);

    using Row = std::vector<std::pair<eng::DateTime, eng::DateTime>>; // runs that don't overlap
    std::map<eng::Guid, std::vector<Row>> rows; // of a kind
    std::vector<eng::Guid> order;
    for (EventCalendarInfo& event : events) {
        std::vector<Row>& ofKind = rows[event.Type.GetGuid()];
        if (ofKind.empty())
            order.push_back(event.Type.GetGuid());
        // Runs that only touch are free to share a row: 1 to 3 May and 3 to 5 May don't overlap,
        // as both comparisons are strict.
        const auto isFree = [&](const Row& row) {
            return std::ranges::none_of(
                row, [&](const auto& run) { return run.first < event.End && event.Start < run.second; });
        };
        // Takes the topmost row with room, and adds a new one below if there is none. The sorted
        // order therefore decides who gets the upper rows.
        auto row = std::ranges::find_if(ofKind, isFree);
        if (row == ofKind.end())
            row = ofKind.insert(row, Row());
        row->emplace_back(event.Start, event.End);
        // Counted within its kind for now. Where the kind begins is known only when the rows of
        // all kinds above it are complete.
        event.Row = static_cast<int>(row - ofKind.begin());
    }
    std::map<eng::Guid, int> firstRows;
    int row = 0;
    // Kinds are stacked in the order in which they first appeared: if the first has two rows and
    // the second three, they begin at 0 and 2, and a third kind at 5.
    for (const eng::Guid& type : order) {
        firstRows[type] = row;
        row += static_cast<int>(rows[type].size());
    }
    for (EventCalendarInfo& event : events)
        event.Row += firstRows[event.Type.GetGuid()];
}

EventCalendarService::Challenges EventCalendarService::GetChallenges() const
{
    std::vector<EventCalendarInfo> events = GetEvents();
    for (EventCalendarInfo& event : events) {
        // What stands for a place leads to the group's screen instead of its own, with the event
        // passed along. Events without a place, or whose group has no scenery, keep the way they
        // came with.
        if (event.Place.empty() || event.Event.IsEmpty()
            || event.Event->m_EventGroupId->GroupSceneryId.IsEmpty())
            continue;
        const EventeryGroupSettingId& group = event.Event->m_EventGroupId;
        event.Scenery = group->GroupSceneryId;
        event.Data = SceneryData(EventGroupData(group), EventData(event.Event));
    }
    return Choose(std::move(events));
}

EventCalendarService::Challenges EventCalendarService::GetChallenges(
    const EventeryGroupSettingId& group) const
{
    std::vector<EventCalendarInfo> events = GetEvents();
    std::erase_if(events, [&](const EventCalendarInfo& event) {
        return event.Event.IsEmpty() || event.Event->m_EventGroupId != group;
    });
    // With the place gone, GetTitle gives the event's name. Otherwise Choose would take events of
    // this group for the same thing and leave just one.
    for (EventCalendarInfo& event : events) { // all have the same
        event.Place.clear();
        event.Banner = {};
    }
    return Choose(std::move(events));
}

EventCalendarService::Challenges EventCalendarService::Choose(std::vector<EventCalendarInfo> events) const
{
    const eng::DateTime now = Service<ITimeService>().Now();
    std::ranges::sort(events, {}, [&](const EventCalendarInfo& event) { // as in the calendar: open ones first
        return std::pair(event.IsUpcoming(now) ? 2 : event.IsUnlocked ? 0 : 1, event.Start);
    });
    // Has to be done before titles are compared, or a run that is over could stand in the way of
    // the next one with its title.
    std::erase_if(
        events, [&](const EventCalendarInfo& event) { return event.End <= now || event.IsCompleted; });
    Challenges challenges;
    // Of several with one title: where the player can go, then what he hasn't seen, then what comes first.
    const auto rank = [](const EventCalendarInfo& event) { return std::pair(event.IsUnlocked, event.IsNew); };
    // Upcoming ones were sorted last, so Active is complete when they come, and a title found
    // there keeps its later runs out of Upcoming. Among active ones of the same title the better
    // rank takes over the entry in its place: of two open ones, a new one (true, true) replaces a
    // seen one (true, false). With equal rank the first stays.
    for (EventCalendarInfo& event : events) {
        const auto isSame
            = [&](const EventCalendarInfo& other) { return other.GetTitle() == event.GetTitle(); };
        std::vector<EventCalendarInfo>& list
            = event.IsUpcoming(now) ? challenges.Upcoming : challenges.Active;
        const auto running = std::ranges::find_if(challenges.Active, isSame);
        if (running == challenges.Active.end() && std::ranges::none_of(list, isSame))
            list.push_back(std::move(event));
        else if (running != challenges.Active.end() && !event.IsUpcoming(now) && rank(event) > rank(*running))
            *running = std::move(event);
    }
    return challenges;
}

} // namespace Corvane
