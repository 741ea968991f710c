/*
 * Holds the name, colour, icon and rarity as described fields and answers the item interface
 * straight from them, so derived kinds need no code for these.
 */
#pragma once

#include "inventory/IItemSettings.h"
#include "inventory/ItemCategory.h"

namespace Corvane {

/// The base of most kinds of items.
class ItemSettings : public SettingObject, public IItemSettings {
    DESCRIBED(ItemSettings, SettingObject)
public:
    FIELD(LocalizedTermId, ItemName);
    FIELD(eng::Colour, Color);
    FIELD(eng::AssetAddress, MainIcon);
    FIELD(RaritySettingId, ItemRarity);

    // A reference into this object: it must not outlive the settings.
    const LocalizedTermId& ItemLocalizedName() const override { return ItemName; }
    eng::Colour ItemColor() const override { return Color; }
    const eng::AssetAddress& ItemIcon() const override { return MainIcon; }
    RaritySettingId GetItemRarity() const override { return ItemRarity; }
};

} // namespace Corvane
