#pragma once

#include "settings/SettingObject.h"
#include "ui/LocalizedTermId.h"

namespace Corvane {

/// How the game greets whoever starts it.
class MessagesSystemSetting final : public SettingObject, public ILocatorSettings {
    DESCRIBED(MessagesSystemSetting, SettingObject)
public:
    FIELD(LocalizedTermId, m_NewUserMessage);
    FIELD(LocalizedTermId, m_ReturningUserMessage);

    const LocalizedTermId& GetMessage(bool newUser) const
    {
        return newUser ? m_NewUserMessage : m_ReturningUserMessage;
    }
};

} // namespace Corvane
