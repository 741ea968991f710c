/*
 * Checks message settings for mistakes and works out in UTC how long a message stays and when it
 * was published.
 */
#include "inbox/messages/MessageSettings.h"

#include "inbox/messages/MessageTimes.h"
#include "settings/CheckedClass.h"

namespace Corvane {

namespace {

const OwnMembers<MessageSetting> Own{"m_Title"};
const NeededMembers<MessageSetting> Needed{"m_Title"};
const CheckedClass<MessageSetting> Checked([](const MessageSetting& letter) {
    Mistakes mistakes;
    if (letter.TimeCondition && !dynamic_cast<const ITimeCondition*>(letter.TimeCondition.get()))
        mistakes.emplace_back("has a TimeCondition that names no time");
    if (letter.MessageEnabled && letter.StartUpCommand.Events.empty())
        mistakes.emplace_back("never arrives: its StartUpCommand has no events");
    return mistakes;
});

} // namespace

std::optional<ITimeCondition::Window> MessageSetting::GetStay(const IContext& context) const
{
    const auto& time = context.Service<ITimeService>();
    const eng::DateTime now = time.UtcNow();
    ITimeCondition::Window window{now, now + Lifetime};
    // Local midnight as UTC. At 10:00 UTC on 1 March, with 30 days and a zone of +2 hours, the end
    // is 12:00 local on 31 March, which is cut to 00:00 local, or 22:00 UTC on 30 March. A
    // lifetime that ends today has its midnight behind it and isn't cut.
    const eng::DateTime midnight = (window.End + time.TimeZoneOffset()).date() - time.TimeZoneOffset();
    if (midnight > now)
        window.End = midnight; // players read of a last day, and it's there all that day
    // Replaces the whole window, so Lifetime has no say here. The cast throws for a condition that
    // isn't an ITimeCondition, which the check above reports.
    if (TimeCondition)
        window = dynamic_cast<const ITimeCondition&>(*TimeCondition).GetWindow(now, context);
    if (now < window.Start || window.End <= now)
        return {};
    return window;
}

std::optional<eng::DateTime> MessageSetting::GetPublicationUtc(const IContext& context) const
{
    const auto* published = dynamic_cast<const MessagePublicationTimeCondition*>(TimeCondition.get());
    if (!published)
        return {};
    return published->GetWindow(eng::DateTime::min(), context).Start;
}

} // namespace Corvane
