#pragma once

#include "core/Locatable.h"
#include "inventory/InventorySource.h"

#include <map>
#include <string>

namespace Corvane {

using ItemAmounts = std::map<std::string, int64_t>; // by the items' names

/// Tells analytics what players earn, spend and buy.
class IEconomyAnalytics : public virtual Locatable {
public:
    virtual void PurchaseShop(
        std::string_view itemName, std::string_view currency, double value, bool isDuplicate = false)
        = 0;
    /// A platform's store has given a product away.
    virtual void StoreRewardReceived(
        std::string_view itemName, std::string_view storeProductId, std::string_view store)
        = 0;
    virtual void LevelUp(int level) = 0;

    // With what the player has of all tracked items afterwards.
    virtual void EarnVirtualCurrency(
        const ItemAmounts& earned, const ItemAmounts& balances, const InventorySource& source)
        = 0;
    virtual void SpendVirtualCurrency(
        const ItemAmounts& spent, const ItemAmounts& balances, const InventorySource& source)
        = 0;
    virtual void CurrencyBalance(const ItemAmounts& balances) = 0; // when the game starts
};

} // namespace Corvane
