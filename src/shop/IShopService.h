#pragma once

#include "core/Locatable.h"
#include "inventory/InventoryIds.h"
#include "shop/ShopIds.h"

namespace Corvane {

/// Why somebody is led to the shop. Its screen gets it too.
struct ShopVisit final : Locatable {
    static ShopVisit For(const ItemSettingsID& missing)
    {
        ShopVisit visit;
        visit.Item = missing;
        return visit;
    }
    static ShopVisit For(const ShopProductSettingsId& product)
    {
        ShopVisit visit;
        visit.Product = product;
        return visit;
    }

    ItemSettingsID Item; // what the player lacks, or
    ShopProductSettingsId Product; // what they are interested in
    bool OnlyBackAction = true; // the shop has the way back in place of its tabs
    bool BuysAtOnce = false; // the product, or the one that is suggested for the item
};

/// Leads players to where something is sold, from everywhere else.
class IShopService : public virtual Locatable {
public:
    virtual bool IsShopOpened() const = 0; // once it was, it stays so
    /// Nothing happens while the shop is locked, or on its way already.
    virtual void OpenShop(const ShopVisit& visit) = 0;
};

} // namespace Corvane
