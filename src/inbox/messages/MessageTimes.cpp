#include "inbox/messages/MessageTimes.h"

#include "events/IEventeryService.h"
#include "events/eventery/BaseEventeryEventBehaviour.h"
#include "inbox/messages/MessageSettings.h"

namespace Corvane {

namespace {

eng::DateTime ToUtc(eng::DateTime time, TimeZoneType zone, const IContext& context)
{
    const auto& clock = context.Service<ITimeService>();
    return time - (clock.GetTime(zone) - clock.UtcNow());
}

} // namespace

bool MessagePublicationTimeCondition::OnIsTrue() const
{
    const eng::DateTime now = m_Context->Service<ITimeService>().UtcNow();
    const Window window = GetLatestWindow(now);
    return window.Start <= now && now < window.End;
}

ITimeCondition::Window MessagePublicationTimeCondition::GetLatestWindow(eng::DateTime) const
{
    return {ToUtc(ReleaseDate, TimeZone, *m_Context), ToUtc(EndDate, TimeZone, *m_Context)};
}

/// While a live event runs.
class MessageEventTimeCondition final : public Condition, public ITimeCondition {
    DESCRIBED(MessageEventTimeCondition, Condition)
    FIELD(EventeryEventSettingId, m_EventSettingId);
    IContext* m_Context = nullptr;

    void OnGameContexts(IContext& context) override { m_Context = &context; }
    bool OnIsTrue() const override
    {
        return m_Context->Service<IEventeryService>().IsRunning(m_EventSettingId);
    }
    Window GetLatestWindow(eng::DateTime now) const override
    {
        const auto* event = m_Context->Service<IEventeryService>().GetBehaviour(m_EventSettingId);
        return {now, event ? ToUtc(event->GetEndTime(), m_EventSettingId->TimeType, *m_Context) : now};
    }
    eng::DateTime GetNextStart(eng::DateTime now) const override { return now; }
};

/// Whether the player knew the game before a message came out: "thank you for waiting".
class PlayerStartedBeforeMessageCondition final : public Condition {
    DESCRIBED(PlayerStartedBeforeMessageCondition, Condition)
    FIELD(MessageSettingId, m_MessageId);
    IContext* m_Context = nullptr;

    void OnGameContexts(IContext& context) override { m_Context = &context; }
    bool OnIsTrue() const override
    {
        const eng::DateTime firstStart = m_Context->Service<ITimeService>().FirstStartTimeUtc();
        return firstStart != eng::DateTime::min() && firstStart < m_MessageId->GetReleaseUtc(*m_Context);
    }
};

} // namespace Corvane
