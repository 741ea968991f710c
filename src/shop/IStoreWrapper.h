#pragma once

#include "engine/objects/Callback.h"
#include "engine/tasks/Task.h"
#include "engine/types/Described.h"
#include "shop/PurchasesRecordData.h"

#include <set>
#include <string>

namespace Corvane {

/// How a purchase ended. None: the player changed their mind. Deferred: somebody else has to agree first, and
/// then it comes by itself. TimedOut: nobody knows yet whether it was paid; if so, it comes by itself, too.
ENUMERATION(PurchaseStatus, None, Success, Failed, TimedOut, Deferred)

/// A payment, for those who count them.
struct PurchaseReport {
    std::string ProductId, StoreProductId; // the name that the game gave the product, and the store's own
    PurchaseStore Store = PurchaseStore::Unknown;
    int Quantity = 1;
    double Price = 0; // in the player's currency
    std::string CurrencyCode;
    bool IsSandbox = false; // nobody has really paid
};

/// The platform's store, where players pay with money. It knows products by names of its own.
class IStoreWrapper : public virtual Locatable {
public:
    virtual bool CanBuyProduct(std::string_view storeProductId) const = 0; // it's ready, and sells that
    /// As its players write it; empty as long as the store hasn't told it.
    virtual std::string GetStorePrice(std::string_view storeProductId) const = 0;
    /// IPurchaseInfo hears what comes of it, once or more, now or after a restart.
    virtual void PurchaseProduct(std::string storeProductId) = 0;
    /// It hasn't answered the player's last purchase yet. What it delivers of that product now is older.
    virtual bool OwesAnswer(std::string_view storeProductId) const = 0;
    virtual void RefreshPurchases() = 0; // what was bought, given or taken back elsewhere
    virtual bool CanRestoreTransactionsManually() const = 0; // elsewhere they come back by themselves
    virtual void RestoreTransactions() = 0; // of an earlier device, too

    eng::Notice<const PurchaseReport&> PurchaseReported; // once for each payment, when its product is given
};

ENUMERATION(PurchaseKind, Paid, // just now
    Present, // of the store
    Duplicate) // paid or given before

/// Takes what the store delivers, whether or not a buyer waits for it.
class IPurchaseInfo : public virtual Locatable {
public:
    virtual bool ContainsTransaction(PurchaseStore store, std::string_view transId) const = 0;
    /// What was paid for in another save alone. Left out is what this device's store sells for good: it tells
    /// with each start who owns that, and no more once it has given the money back.
    virtual std::vector<ProductRecord> GetMissing(const PurchasesRecordData& other) const = 0;
    /// From now on the player has it or is owed it; with the next save it is so for good. A duplicate is no
    /// new payment. What no settings sell waits for a version that does; a new payment for it throws.
    virtual PurchaseKind OnProductPurchased(ProductRecord record, bool isDuplicate) = 0;
    /// Nothing was paid. Or, if it's Deferred or TimedOut, something that isn't delivered yet.
    virtual void OnPurchaseEnded(std::string_view storeProductId, PurchaseStatus status) = 0;
    /// The only products whose purchase may still go on: of all others the store knows no order any more.
    virtual void OnOrdersFetched(const std::set<std::string, std::less<>>& openProductIds) = 0;
    /// All products that the player owns for good in that store, by the store's own names.
    virtual void OnNonConsumablesFetched(PurchaseStore store, const std::vector<std::string>& storeIds) = 0;
};

} // namespace Corvane
