#pragma once

#include "cards/CardIds.h"
#include "inventory/ItemSettings.h"

namespace Corvane {

/// Does something as soon as the player gets it, and is gone.
class TokenSetting : public ItemSettings {
    DESCRIBED(TokenSetting, ItemSettings)
public:
    int Category() const override { return ItemCategory::Token; }
    bool IsStackable() const override { return true; }
};

/// Unlocks the card of a unit, and brings as many pieces as there are tokens.
class UnitCardUnlockTokenSetting final : public TokenSetting {
    DESCRIBED(UnitCardUnlockTokenSetting, TokenSetting)
public:
    FIELD(UnitSettingId, m_UnitSettingIdToUnlock); // whom it gives to the player
};

class TokenSettingCollection final : public SettingsCollection<TokenSetting> {
    DESCRIBED(TokenSettingCollection, SettingsCollection<TokenSetting>)
};

} // namespace Corvane
