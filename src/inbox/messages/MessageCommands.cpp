/*
 * Two commands bring a message to the player: the first activates it in MessageCenterService, the
 * second has that service show it. Both hold only the message's id and ask the service again at
 * each check, so neither relies on an earlier answer. That it was announced is remembered in the
 * command object alone.
 */
#include "inbox/messages/MessageCommands.h"

#include "inbox/messages/MessageCenterService.h"

namespace Corvane {

StartUpMessageCommand::StartUpMessageCommand(const MessageSetting& message)
    : Command(message.StartUpCommand)
    , m_MessageId(message)
{
}

bool StartUpMessageCommand::IsNeeded() const
{
    return Service<MessageCenterService>().CanActivate(m_MessageId);
}

eng::Task<> StartUpMessageCommand::OnExecuteAsync()
{
    Service<MessageCenterService>().Activate(m_MessageId);
    return eng::finished();
}

AnnouncementMessageCommand::AnnouncementMessageCommand(const MessageSetting& message)
    : Command(message.AnnouncementCommand)
    , m_MessageId(message)
    , m_RepeatAnnouncement(message.AnnouncementCommand.Repeatable)
    , m_BlockAfterAnnouncement(message.AnnouncementCommand.Blocking)
{
    Repeatable = true; // it may come due without having anything to announce
}

/// The event that starts it may be the one that lets the message arrive first.
bool AnnouncementMessageCommand::IsNeeded() const
{
    // A message that can't be announced yet still counts if it could arrive now, but then its
    // StartUpCommand's condition must hold as well.
    const auto& messages = Service<MessageCenterService>();
    return (!m_HasAnnounced || m_RepeatAnnouncement)
        && (messages.CanAnnounce(m_MessageId)
            || (messages.CanActivate(m_MessageId)
                && IsTrue(m_MessageId->StartUpCommand.Condition.get(), Context())));
}

eng::Task<> AnnouncementMessageCommand::OnExecuteAsync()
{
    auto& messages = Service<MessageCenterService>();
    // Worked out at each run, so that a run without anything to show doesn't block.
    Blocking = m_BlockAfterAnnouncement && messages.CanAnnounce(m_MessageId);
    if (!messages.CanAnnounce(m_MessageId))
        co_return;
    // Set before the wait, so that a check made while the message is opening already sees it.
    m_HasAnnounced = true;
    co_await messages.ShowMessage(m_MessageId);
}

} // namespace Corvane
