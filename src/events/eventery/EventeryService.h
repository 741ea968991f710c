/*
 * Declares the service that owns the running live events and answers what runs, what is unlocked
 * and when an event comes. The two BetweenRuns overrides drive it through the private steps, which
 * fill and empty m_ActiveEvents. The closest starts are a table apart from that list, filled on
 * demand by a const query.
 */
#pragma once

#include "battle/run/BetweenRuns.h"
#include "events/IEventeryService.h"
#include "events/eventery/EventReminders.h"
#include "framework/ITimeCondition.h"

#include <unordered_map>

namespace Corvane {

class EventeryEventSetting;
class EventeryUserData;

class EventeryService final : public IEventeryService, public BetweenRuns {
public:
    // This is the list itself, not a copy. Starting or ending an event changes it, so don't keep
    // iterators into it across updates.
    const Behaviours& GetActiveEvents() const override { return m_ActiveEvents; }
    using IEventeryService::GetBehaviour;
    // Null where the event isn't running. The service owns the behaviour and destroys it once the
    // event has ended, so don't keep the pointer.
    BaseEventeryEventBehaviour* GetBehaviour(const EventeryEventSettingId& event) const override;
    bool IsAnyEventRunning(const EventeryGroupSettingId& group) const override;
    bool IsGroupUnlocked(const EventeryGroupSettingId& group) const override;
    bool IsSchedulerGroupUnlocked(const EventSchedulerGroupSettingId& group) const override;
    ScheduledEvent GetClosestStartTime(const EventeryEventSettingId& event) const override;

    eng::Task<> PlayBehaviour(EventeryEventSettingId event) override;
    bool IsCompleted(const EventeryEventSettingId& event) const override;

    eng::Task<> OpenGroupScenery(EventeryGroupSettingId group) override;
    EventeryGroupSettingId GetLastOpenedGroup() const override { return m_LastOpenedGroup; }
    void SetLastOpenedGroup(const EventeryGroupSettingId& group) override { m_LastOpenedGroup = group; }

    /// Begins a run of an enabled event that isn't on, whatever its conditions say; false for others.
    bool StartEvent(const EventeryEventSettingId& event, eng::DateTime endTime);

private:
    void BeginBetweenRuns() override;
    void UpdateBetweenRuns() override;

    void ProlongRuns() const;
    void RestoreEvents();
    // Like StartEvents, tells whether the list has changed; saving and the call of Changed depend
    // on it.
    bool EndEvents();
    bool StartEvents();
    std::optional<ITimeCondition::Window> GetOwnWindow(const EventeryEventSettingId& event) const;
    bool StartEventsOf(const class EventSchedulerGroup& group);
    bool CanStart(const EventeryEventSettingId& event) const;
    void Begin(const EventeryEventSettingId& event, bool isRestored);
    void FindClosestStarts() const;

    Behaviours m_ActiveEvents;
    EventReminders m_Reminders;
    EventeryGroupSettingId m_LastOpenedGroup;

    // By event; found anew each day.
    mutable std::unordered_map<EventeryEventSettingId, ScheduledEvent> m_ClosestStarts;
    // The date, by the player's clock, for which the table was filled. Another date makes
    // GetClosestStartTime fill it again.
    mutable eng::DateTime m_ClosestStartsDay;
};

} // namespace Corvane
