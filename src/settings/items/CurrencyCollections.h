/*
 * Declares three collections of currency settings: one for the common kind and one for each of two
 * derived kinds, which add no fields of their own.
 */
#pragma once

#include "inventory/items/CurrencySettings.h"

namespace Corvane {

class CurrencySettingsCollection final : public SettingsCollection<CurrencySettings> {
    DESCRIBED(CurrencySettingsCollection, SettingsCollection<CurrencySettings>)
};

/// Pays for levels of gear.
class ScrollSetting final : public CurrencySettings {
    DESCRIBED(ScrollSetting, CurrencySettings)
};

// Its text, icon and rarity belong to the collection as a whole, not to a single ScrollSetting.
class ScrollSettingCollection final : public SettingsCollection<ScrollSetting> {
    DESCRIBED(ScrollSettingCollection, SettingsCollection<ScrollSetting>)
public:
    FIELD(LocalizedTermId, TooltipText);
    FIELD(eng::AssetAddress, Icon);
    FIELD(RaritySettingId, Rarity);
};

/// Falls from enemies.
class DropCurrencySetting final : public CurrencySettings {
    DESCRIBED(DropCurrencySetting, CurrencySettings)
};

class DropCurrencySettingCollection final : public SettingsCollection<DropCurrencySetting> {
    DESCRIBED(DropCurrencySettingCollection, SettingsCollection<DropCurrencySetting>)
};

} // namespace Corvane
