#pragma once

#include "engine/objects/Callback.h"
#include "engine/tasks/Task.h"
#include "shop/PurchasesRecordData.h"

namespace Corvane {

/// What the game wants to sell in the platform's store.
struct StoreProductDefinition {
    std::string Id; // its name there
    StoreProductType Type = StoreProductType::Consumable;
    double PriceUsd = 0; // about; real stores know better
};

/// What the store says of it.
struct StoreProduct {
    std::string Id, StoreId; // the name that the game gave, and the store's own one
    StoreProductType Type = StoreProductType::Consumable;
    bool IsAvailable = true;
    std::string PriceText, CurrencyCode; // "4,99 €", "EUR"
    double Price = 0;
};

ENUMERATION(StoreOrderState, Pending, // paid, and not delivered yet
    Confirmed, // delivered
    Deferred, // somebody else has to agree first
    Failed)

ENUMERATION(StoreFailure, Unavailable = 0, UserCancelled = 4, DuplicateTransaction = 6, Unknown = 10)

/// One purchase, as the store tells it. It may be told more than once.
struct StoreOrder {
    StoreOrderState State = StoreOrderState::Pending;
    StoreProduct Product;
    int Quantity = 1;
    PurchaseStore Store = PurchaseStore::Mock;
    std::string TransactionId, Receipt;
    std::string OriginalTransactionId, SignedTransaction; // of Apple's store
    std::string AccountId, ProfileId; // of Google's: who bought it, as the game told the store
    StoreFailure Failure = StoreFailure::Unknown;
    std::string Details; // of the failure

    const std::string& GetCanonicalTransactionId() const // the same on each delivery
    {
        return OriginalTransactionId.empty() ? TransactionId : OriginalTransactionId;
    }
};

/// The platform's billing layer. It answers late, twice or never; nothing here says that it is right. What is
/// paid comes back with each start until it is confirmed.
class IBillingService : public virtual Locatable {
public:
    virtual PurchaseStore Store() const = 0;
    virtual eng::Task<> Connect() = 0; // throws while there is no store
    virtual bool IsConnected() const = 0;
    virtual eng::Task<std::vector<StoreProduct>> FetchProducts(std::vector<StoreProductDefinition> products)
        = 0;
    virtual std::string GetPriceText(const StoreProduct& product) const { return product.PriceText; }
    /// The store's own page takes over; OrderChanged tells what came of it.
    virtual void Purchase(std::string productId) = 0;
    virtual bool IsPageOpen() const = 0; // the player reads it, and takes as long as they like
    virtual eng::Task<> Confirm(StoreOrder order) = 0; // that it was delivered: it never comes back
    /// Everything that isn't over, and what players own for good.
    virtual eng::Task<std::vector<StoreOrder>> FetchPurchases() = 0;
    virtual void RestoreTransactions() = 0; // FetchPurchases finds more afterwards

    eng::Notice<const StoreOrder&> OrderChanged;
};

} // namespace Corvane
