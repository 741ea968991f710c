#pragma once

#include "inventory/InventoryItemCreateData.h"

namespace Corvane {

/// Something that a new player owns.
struct NewUserItem {
    DESCRIBED(NewUserItem)
    FIELD(InventoryItemCreateData, Item);
    FIELD(bool, Equip) = false;
    FIELD(bool, EnsureOwned)
        = true; // given again at every start to a player who has none: never for what is spent
};

class PlayerSettings final : public SettingObject, public ILocatorSettings {
    DESCRIBED(PlayerSettings, SettingObject)
public:
    FIELD(std::vector<NewUserItem>, UserSetup);
    FIELD(LocalizedTermId, m_DefaultPlayerName);
    FIELD(LocalizedTermId, m_PlayerNameIsEmpty);
    FIELD(LocalizedTermId, m_PlayerNameExceedsMaxLength);
    FIELD(int, m_MaxPlayerNameLength) = 15;
};

} // namespace Corvane
