/*
 * Conditions about time for messages: between two dates, while a live event runs, and whether the
 * player started before a message came out. The first two also give a window, which MessageSetting
 * uses to decide if a message can arrive and until when. Dates set in another zone pass through
 * ToUtc first, as windows are compared with UTC.
 */
#include "inbox/messages/MessageTimes.h"

#include "events/IEventeryService.h"
#include "events/eventery/BaseEventeryEventBehaviour.h"
#include "inbox/messages/MessageSettings.h"
#include "settings/CheckedClass.h"

namespace Corvane {

namespace {

eng::DateTime ToUtc(eng::DateTime time, TimeZoneType zone, const IContext& context)
{
    const auto& clock = context.Service<ITimeService>();
    // Takes away the zone's present lead over UTC: with a clock 2 hours ahead, 12:00 becomes
    // 10:00.
    return time - (clock.GetTime(zone) - clock.UtcNow());
}

const CheckedClass<MessagePublicationTimeCondition> Checked([](const MessagePublicationTimeCondition& time) {
    Mistakes mistakes;
    if (time.EndDate <= time.ReleaseDate)
        mistakes.emplace_back("never comes: its EndDate isn't behind its ReleaseDate");
    return mistakes;
});

} // namespace

bool MessagePublicationTimeCondition::Holds(const IContext& context) const
{
    const eng::DateTime now = context.Service<ITimeService>().UtcNow();
    const Window window = GetLatestWindow(now, context);
    return window.Start <= now && now < window.End;
}

ITimeCondition::Window MessagePublicationTimeCondition::GetLatestWindow(
    eng::DateTime, const IContext& context) const
{
    return {ToUtc(ReleaseDate, TimeZone, context), ToUtc(EndDate, TimeZone, context)};
}

/// While a live event runs.
class MessageEventTimeCondition final : public Condition, public ITimeCondition {
    DESCRIBED(MessageEventTimeCondition, Condition)
    FIELD(EventeryEventSettingId, m_EventSettingId);

    bool Holds(const IContext& context) const override
    {
        return context.Service<IEventeryService>().IsRunning(m_EventSettingId);
    }
    Window GetLatestWindow(eng::DateTime now, const IContext& context) const override
    {
        const auto* event = context.Service<IEventeryService>().GetBehaviour(m_EventSettingId);
        if (!event)
            return {now, now};
        // An event without a behaviour gave an empty window above, which GetStay takes as "can't
        // arrive", since its end isn't after now. Here the start is never later than now, so a
        // stored start that lies ahead doesn't keep the message away.
        const eng::DateTime start
            = context.UserData<EventeryUserData>().Find(m_EventSettingId)->GetStartTime();
        return {std::min(start, now), ToUtc(event->GetEndTime(), m_EventSettingId->TimeType, context)};
    }
    eng::DateTime GetNextStart(eng::DateTime now, const IContext&) const override { return now; }
};

/// Whether the player knew the game before a message came out: "thank you for waiting".
class PlayerStartedBeforeMessageCondition final : public Condition {
    DESCRIBED(PlayerStartedBeforeMessageCondition, Condition)
    FIELD(MessageSettingId, m_MessageId);

    bool Holds(const IContext& context) const override
    {
        const eng::DateTime firstStart = context.Service<ITimeService>().FirstStartTimeUtc();
        // A first start of DateTime::min() gives false. Without that test it would lie before any
        // real release date and pass.
        return firstStart != eng::DateTime::min() && firstStart < m_MessageId->GetReleaseUtc(context);
    }
};

} // namespace Corvane
