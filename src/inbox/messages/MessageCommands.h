#pragma once

#include "framework/commands/Command.h"
#include "inbox/messages/MessageSettings.h"

namespace Corvane {

/// Lets a message arrive.
class StartUpMessageCommand final : public Command {
public:
    explicit StartUpMessageCommand(const MessageSetting& message);

private:
    bool IsNeeded() const override;
    eng::Task<> OnExecuteAsync() override;

    const MessageSettingId m_MessageId;
};

/// Opens a message by itself: once while the game runs, unless its setup is repeatable.
class AnnouncementMessageCommand final : public Command {
public:
    explicit AnnouncementMessageCommand(const MessageSetting& message);

private:
    bool IsNeeded() const override;
    eng::Task<> OnExecuteAsync() override;

    const MessageSettingId m_MessageId;
    const bool m_RepeatAnnouncement, m_BlockAfterAnnouncement;
    bool m_HasAnnounced = false;
};

} // namespace Corvane
