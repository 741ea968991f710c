#pragma once

#include "inventory/InventoryIds.h"
#include "inventory/RaritySetting.h"

namespace Corvane {

/// What everything has in common that a player can own.
class IItemSettings : public virtual Locatable {
public:
    virtual int Category() const = 0; // of ItemCategory
    /// Whether one record counts all items of this kind, instead of one record each.
    virtual bool IsStackable() const = 0;
    virtual const LocalizedTermId& ItemLocalizedName() const = 0;
    virtual eng::Colour ItemColor() const = 0;
    virtual const eng::AssetAddress& ItemIcon() const = 0;
    virtual RaritySettingId GetItemRarity() const = 0;

    std::string GetItemName() const { return ItemLocalizedName().GetTranslation(); }
};

/// Kinds whose items carry a rarity of their own, which then belongs to their identity.
class IRarityItemSetting : public virtual Locatable {
public:
    virtual bool SavedByRarity() const = 0;
    virtual bool RemoveBasedOnRarity() const = 0;
    virtual std::vector<RaritySettingId> GetSupportedRarities() const = 0;
};

/// Kinds that can't always be won.
class IItemAvailable : public virtual Locatable {
public:
    virtual bool IsItemAvailable(int userLevel) const = 0;
};

/// Lists of items that stand for one thing on screens: "a hero's card".
class IGroupCollectionIcon : public virtual Locatable {
public:
    virtual const eng::AssetAddress& GetIcon() const = 0;
    virtual RaritySettingId GetRarity() const = 0;
    virtual std::string GetTooltip() const = 0;
};

class IItemDescription : public virtual Locatable {
public:
    virtual std::string GetDescription() const = 0;
};

/// Kinds of which one stands for several things, as chests do.
class IMultiItemSettings : public virtual Locatable {
public:
    virtual eng::Int2 GetItemCount() const = 0; // the fewest and the most
    virtual const eng::AssetAddress& GetItemIcon() const = 0;
};

using ItemSettingsID = SettingsID<IItemSettings>;

} // namespace Corvane
