/*
 * Groups the settings of currencies and of scrolls into collections, and adds what is needed to
 * show several of them as one: an icon and a tooltip, and for scrolls a rarity too.
 */
#pragma once

#include "inventory/items/CurrencySettings.h"

namespace Corvane {

/// Stands for any of these where chance picks one: "dust of some element".
struct CurrencyMix {
    DESCRIBED(CurrencyMix)
    FIELD(std::vector<ItemSettingsID>, Items);
    FIELD(LocalizedTermId, TooltipText);
    FIELD(eng::AssetAddress, Icon);
};

class CurrencySettingsCollection final : public SettingsCollection<CurrencySettings> {
    DESCRIBED(CurrencySettingsCollection, SettingsCollection<CurrencySettings>)
public:
    FIELD(std::vector<CurrencyMix>, Mixes);
};

/// Pays for levels of gear.
class ScrollSetting final : public CurrencySettings {
    // Inherits the category and the stacking of currencies; the type of its own lets scrolls have
    // a separate collection.
    DESCRIBED(ScrollSetting, CurrencySettings)
};

class ScrollSettingCollection final : public SettingsCollection<ScrollSetting>, public IGroupCollectionIcon {
    DESCRIBED(ScrollSettingCollection, SettingsCollection<ScrollSetting>)
public:
    FIELD(LocalizedTermId, TooltipText);
    FIELD(eng::AssetAddress, Icon);
    FIELD(RaritySettingId, Rarity);

    // The group answers from its own fields, not from one of its scrolls.
    const eng::AssetAddress& GetIcon() const override { return Icon; }
    RaritySettingId GetRarity() const override { return Rarity; }
    std::string GetTooltip() const override { return TooltipText.GetTranslation(); }
};

} // namespace Corvane
