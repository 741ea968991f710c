#include "inbox/messages/MessageSettings.h"

#include "inbox/messages/MessageTimes.h"

namespace Corvane {

std::optional<eng::DateTime> MessageSetting::GetExpiryUtc(const IContext& context) const
{
    const eng::DateTime now = context.Service<ITimeService>().UtcNow();
    ITimeCondition::Window window{now, now + Lifetime};
    if (TimeCondition)
        window = dynamic_cast<const ITimeCondition&>(*TimeCondition).GetWindow(now, context);
    if (now < window.Start || window.End <= now)
        return {};
    return window.End;
}

std::optional<eng::DateTime> MessageSetting::GetPublicationUtc(const IContext& context) const
{
    const auto* published = dynamic_cast<const MessagePublicationTimeCondition*>(TimeCondition.get());
    if (!published)
        return {};
    return published->GetWindow(eng::DateTime::min(), context).Start;
}

std::vector<std::string> MessageSetting::GetMistakes() const
{
    std::vector<std::string> mistakes;
    if (m_Title.GetTerm().empty())
        mistakes.emplace_back("has no m_Title");
    if (TimeCondition && !dynamic_cast<const ITimeCondition*>(TimeCondition.get()))
        mistakes.emplace_back("has a TimeCondition that names no time");
    if (MessageEnabled && StartUpCommand.Events.empty())
        mistakes.emplace_back("never arrives: its StartUpCommand has no events");
    return mistakes;
}

} // namespace Corvane
