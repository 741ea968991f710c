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

class ScrollSettingCollection final : public SettingsCollection<ScrollSetting>, public IGroupCollectionIcon {
    DESCRIBED(ScrollSettingCollection, SettingsCollection<ScrollSetting>)
public:
    FIELD(LocalizedTermId, TooltipText);
    FIELD(eng::AssetAddress, Icon);
    FIELD(RaritySettingId, Rarity);

    const eng::AssetAddress& GetIcon() const override { return Icon; }
    RaritySettingId GetRarity() const override { return Rarity; }
    std::string GetTooltip() const override { return TooltipText.GetTranslation(); }
};

} // namespace Corvane
