#pragma once

#include "engine/data/DateTime.h"
#include "engine/data/DescribedJson.h"
#include "events/EventIds.h"
#include "userdata/DataModule.h"

namespace Corvane {

/// A vector in saved games.
struct EventEndMark {
    DESCRIBED(EventEndMark)
    FIELD(int, IsOver, eng::storedAs("x")) = 0;
    FIELD(int, IsByLateClock, eng::storedAs("y")) = 0; // which may have stood still while the game was closed
};

/// What is saved of one event: its present or last run, and the data of its behaviour.
class EventeryEventUserData {
    DESCRIBED(EventeryEventUserData)
    FIELD(EventeryEventSettingId, m_EventId, eng::storedAs("Eid"));
    FIELD(eng::DateTime, m_EndTime, eng::storedAs("ET")); // on the event's clock
    FIELD(std::string, m_PackedData, eng::storedAs("D")); // empty before the first save
    FIELD(EventEndMark, m_End, eng::storedAs("ED"));
    FIELD(eng::DateTime, m_StartTime, eng::storedAs("ST")); // UTC

public:
    EventeryEventUserData() = default;
    explicit EventeryEventUserData(const EventeryEventSettingId& event)
        : m_EventId(event)
    {
    }

    const EventeryEventSettingId& GetEventId() const { return m_EventId; }
    eng::DateTime GetEndTime() const { return m_EndTime; }
    void SetEndTime(eng::DateTime endTime) { m_EndTime = endTime; }
    eng::DateTime GetStartTime() const { return m_StartTime; }
    bool GetEnded() const { return m_End.IsOver == 1; }
    void SetEnded() { m_End.IsOver = 1; }
    void Reset(eng::DateTime endTime, eng::DateTime utc); // a new run; the behaviour's data stay
    void SetByLateClock() { m_End.IsByLateClock = 1; }
    /// Once, by a clock that is right: such a run has all its time from now on. Answers whether it was one.
    bool TakeRightClock(eng::DateTime utc);
    /// A run that began while a clock ran ahead has all its time from now on, and not until that day.
    /// Answers whether that was so.
    bool MendTimes(eng::DateTime utc);

    /// The behaviour's data with what was saved of them. Each save takes them along from now on.
    template <class Data> std::shared_ptr<Data> LoadData()
    {
        auto data = std::make_shared<Data>();
        Attach(data, eng::typeOf<Data>());
        return data;
    }

private:
    void Attach(std::shared_ptr<void> data, const eng::Type& type);
    void beforeWriting();

    std::shared_ptr<void> m_Data; // none before its behaviour asks
    const eng::Type* m_DataType = nullptr;
};

/// The player's live events.
class EventeryUserData final : public DataModule {
    DESCRIBED(EventeryUserData, DataModule)
    FIELD(std::vector<EventeryEventUserData>, m_Events, eng::storedAs("D"));
    FIELD(std::vector<EventeryEventSettingId>, m_CompletedSingleEvents); // for good

public:
    SavedSlot Slot() const override { return {"Eventery", 1}; }

    const std::vector<EventeryEventUserData>& GetSavedEvents() const { return m_Events; }
    /// Whether an event may run that only another version of the game knows.
    bool HasUnknownRun(eng::DateTime utc) const;
    EventeryEventUserData* Find(const EventeryEventSettingId& event); // until the next one is added
    EventeryEventUserData& FindOrAdd(const EventeryEventSettingId& event);
    void Remove(const EventeryEventSettingId& event);

    bool IsCompleted(const EventeryEventSettingId& event) const;
    void AddCompletedEvent(const EventeryEventSettingId& event);
};

} // namespace Corvane
