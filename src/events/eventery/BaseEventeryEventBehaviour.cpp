/*
 * Leads one event through its run. Create ties the behaviour to its saved record and must come
 * first, since nearly everything else reads that record; Start, Update and CheckEnd follow. Two
 * marks keep the end apart: the saved one lets OnEnded run once for a run, while m_Started lets
 * OnEnd and Ended follow only where Start was called.
 */
#include "events/eventery/BaseEventeryEventBehaviour.h"

#include "userdata/time/TimeService.h"

namespace Corvane {

// --- the way of a run

void BaseEventeryEventBehaviour::Create(IContext& context, const EventeryEventSettingId& event)
{
    SetContext(context);
    m_EventId = event;
    m_UserData = &UserData<EventeryUserData>();
    LoadData(Saved());
}

void BaseEventeryEventBehaviour::Start(Run run)
{
    m_Started = true;
    OnStart(run);
}

bool BaseEventeryEventBehaviour::CheckEnd()
{
    if (!Saved().GetEnded()) {
        const auto& time = Service<TimeService>();
        // The saved times are put right before the end is compared with them. If MendTimes reports
        // a change, TakeRightClock waits for a later call.
        if (Saved().MendTimes(time.UtcNow())
            || (time.HasServerTime() && Saved().TakeRightClock(time.UtcNow())))
            m_UserData->Save();
        if (Now() < GetEndTime())
            return false;
        // Marked before OnEnded is called, so the next check skips this block and doesn't call it
        // again.
        Saved().SetEnded();
        m_UserData->Save();
        eng::guard(nullptr, [this] { OnEnded(); });
    }
    if (std::exchange(m_Started, false)) {
        eng::guard(nullptr, [this] { OnEnd(); });
        Ended.tell();
    }
    return true;
}

void BaseEventeryEventBehaviour::Update()
{
    if (OnUpdate())
        Changed.tell();
}

eng::Task<> BaseEventeryEventBehaviour::PlayClick()
{
    if (Now() >= GetEndTime())
        co_return; // the next look at the events ends it
    ++m_Plays;
    // Ends the play when this coroutine goes away, also if OnPlayClick throws; otherwise IsActive
    // would stay true.
    const eng::Subscription play([end = eng::Callback<>(this, &BaseEventeryEventBehaviour::EndPlay)] {
        if (!end.isGone()) // the game may end in the middle of it
            end();
    });
    co_await OnPlayClick();
}

void BaseEventeryEventBehaviour::Save()
{
    m_UserData->Save();
}

// --- times

eng::DateTime BaseEventeryEventBehaviour::Now() const
{
    return Service<ITimeService>().GetTime(m_EventId->TimeType);
}

eng::DateTime BaseEventeryEventBehaviour::GetEndTime() const
{
    return Saved().GetEndTime();
}

eng::DateTime BaseEventeryEventBehaviour::GetEndDateLocal() const
{
    // Shifted by the difference of the two clocks: an end at 11:00, with 10:00 on the event's
    // clock and 12:00 on the other, becomes 13:00.
    return GetEndTime() + (Service<ITimeService>().Now() - Now());
}

void BaseEventeryEventBehaviour::SetEndTime(eng::DateTime endTime)
{
    Saved().SetEndTime(endTime);
}

} // namespace Corvane
