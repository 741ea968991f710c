/*
 * Checks that an event has a way to come up, and finds the next run of its time condition. An
 * event comes either by its own TimeCondition from the list of a group, or by an entry of a
 * scheduler. IsInGroup and IsScheduled search the settings for these two ways, and the check
 * reports an event that has neither.
 */
#include "events/eventery/EventeryEventSetting.h"

#include "events/eventery/EventSchedulerSettings.h"
#include "settings/CheckedClass.h"
#include "settings/SettingsManager.h"

namespace Corvane {

namespace {

bool IsInGroup(const EventeryEventSetting& event)
{
    // Where there is no such collection, the event counts as not being in a group.
    const auto* groups = SettingsManager::Get<EventeryGroupSettingCollection>();
    return groups
        && std::ranges::any_of(groups->GetAllSettingIds(), [&](const EventeryGroupSettingId& group) {
               return std::ranges::find(group->Events, event.GetGuid(), &SettingsIDBase::GetGuid)
                   != group->Events.end();
           });
}

bool IsScheduled(const EventeryEventSetting& event)
{
    const auto* groups = SettingsManager::Get<EventSchedulerGroupSettingCollection>();
    return groups
        && std::ranges::any_of(groups->GetAllSettingIds(), [&](const EventSchedulerGroupSettingId& group) {
               const std::vector<EventSchedule> entries = group->GetAllSchedules();
               return std::ranges::any_of(entries,
                   [&](const EventSchedule& entry) { return entry.eventId.GetGuid() == event.GetGuid(); });
           });
}

const OwnMembers<EventeryEventSetting> Own{"m_EventName", "m_InventorySource"};
const CheckedClass<EventeryEventSetting> Checked([](const EventeryEventSetting& event) {
    Mistakes mistakes;
    // A TimeCondition alone isn't enough: EventeryService starts events by their own times from
    // the lists of groups, so one outside them would not be looked at.
    if (!IsScheduled(event) && !(event.TimeCondition && IsInGroup(event)))
        mistakes.emplace_back(
            "never comes: it needs a TimeCondition and a place in one of Eventery/EventGroups, "
            "or days in one of Eventery/Schedulers");
    if (!event.m_EventCalendarGroupSettingId.IsEmpty() && event.m_EventName.GetTerm().empty())
        mistakes.emplace_back("stands in the calendar, but has no m_EventName");
    return mistakes;
});

const CheckedClass<EventeryEventsGroup> CheckedGroup([](const EventeryEventsGroup& group) {
    return group.Events.empty() ? Mistakes{"has no Events"} : Mistakes();
});

} // namespace

ITimeCondition::Window EventeryEventSetting::GetNextWindow(eng::DateTime now, const IContext& context) const
{
    // The cast gives null both for a missing condition and for one that isn't an ITimeCondition,
    // so a single test covers the two.
    const auto* time = dynamic_cast<const ITimeCondition*>(TimeCondition.get());
    return time ? time->GetWindow(now, context) : ITimeCondition::Window();
}

} // namespace Corvane
