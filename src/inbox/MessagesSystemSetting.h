#pragma once

#include "inventory/InventoryItemCreateData.h"

namespace Corvane {

/// How the game greets players after an update.
class MessagesSystemSetting final : public SettingObject, public ILocatorSettings {
    DESCRIBED(MessagesSystemSetting, SettingObject)
public:
    FIELD(LocalizedTermId, m_NewUserMessage);
    FIELD(LocalizedTermId, m_ReturningUserMessage);
    FIELD(std::optional<InventoryItemCreateData>, m_Reward);
};

} // namespace Corvane
