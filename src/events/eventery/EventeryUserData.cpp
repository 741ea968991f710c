/*
 * Keeps the saved side of live events: an entry per event with its times and progress, and a list
 * of completed single events. Attach ties the live data object of a running event to its entry,
 * and beforeWriting packs that object as compressed JSON, from which a later Attach fills the next
 * object. An entry without a live object keeps its packed text as it is, so progress isn't lost
 * while nothing is attached.
 */
#include "events/eventery/EventeryUserData.h"

#include "core/RanAhead.h"
#include "core/ZipHelper.h"
#include "engine/base/Log.h"
#include "events/eventery/EventeryEventSetting.h"
#include "userdata/SavedForm.h"

#include <algorithm>

namespace Corvane {

void EventeryEventUserData::Reset(eng::DateTime endTime, eng::DateTime utc)
{
    // The packed data are left alone, so the next run's Attach can still read them.
    m_EndTime = endTime;
    m_StartTime = utc;
    m_End = {};
}

bool EventeryEventUserData::TakeRightClock(eng::DateTime utc)
{
    // The exchange clears the mark, so the times are shifted once and further calls change
    // nothing.
    if (!std::exchange(m_End.IsByLateClock, 0))
        return false;
    // Needs the old start, so it comes before the start is replaced. Both times move by the same
    // span and the run keeps its length: begun at 10:00 and put right at 12:00, it ends two hours
    // later.
    m_EndTime = m_EndTime + (utc - m_StartTime);
    m_StartTime = utc;
    return true;
}

bool EventeryEventUserData::MendTimes(eng::DateTime utc)
{
    return TakeBack(m_StartTime, m_EndTime, utc);
}

/// Data that can't be read cost the player this run's progress, not the event. A run that has just ended may
/// hand over to the next one: what it did since the last save, such as paying, is taken along.
void EventeryEventUserData::Attach(std::shared_ptr<void> data, const eng::Type& type)
{
    // Packs the old object with its own type, so it has to run before both are replaced.
    beforeWriting();
    m_Data = std::move(data);
    // Just the address is kept, so the type must live as long as the data are attached.
    m_DataType = &type;
    if (m_PackedData.empty())
        return;
    eng::guard(nullptr, [this] {
        const std::string text = ZipHelper::Decompress(m_PackedData), name = m_EventId.ToString();
        eng::fromJson(eng::Json::parse(text, name), *m_DataType, m_Data.get(), SavedForm(name));
    });
}

void EventeryEventUserData::beforeWriting()
{
    if (m_Data)
        m_PackedData = ZipHelper::Compress(eng::toJson(*m_DataType, m_Data.get(), SavedForm()).toText());
}

EventeryEventUserData* EventeryUserData::Find(const EventeryEventSettingId& event)
{
    const auto found = std::ranges::find(m_Events, event, &EventeryEventUserData::GetEventId);
    return found == m_Events.end() ? nullptr : &*found;
}

EventeryEventUserData& EventeryUserData::FindOrAdd(const EventeryEventSettingId& event)
{
    // Marked even where the entry exists, since the caller gets a reference through which it can
    // write.
    MarkAsDirty();
    EventeryEventUserData* found = Find(event);
    return found ? *found : m_Events.emplace_back(event);
}

void EventeryUserData::Remove(const EventeryEventSettingId& event)
{
    if (std::erase_if(
            m_Events, [&](const EventeryEventUserData& saved) { return saved.GetEventId() == event; }))
        MarkAsDirty();
}

bool EventeryUserData::HasUnknownRun(eng::DateTime utc) const
{
    // End times are told by the event's own clock. An end at 00:00 on a clock 8 hours behind UTC
    // is 08:00 in UTC, so a run can look over while it still goes on; the extra day covers that.
    const eng::DateTime earliest = utc - eng::TimeSpan::ofDays(1); // nobody knows its clock
    return std::ranges::any_of(m_Events, [&](const EventeryEventUserData& run) {
        return !run.GetEventId().IsKnown() && !run.GetEnded() && run.GetEndTime() > earliest;
    });
}

bool EventeryUserData::IsCompleted(const EventeryEventSettingId& event) const
{
    return std::ranges::find(m_CompletedSingleEvents, event) != m_CompletedSingleEvents.end();
}

void EventeryUserData::AddCompletedEvent(const EventeryEventSettingId& event)
{
    if (IsCompleted(event))
        return;
    m_CompletedSingleEvents.push_back(event);
    MarkAsDirty();
}

} // namespace Corvane
