#pragma once

#include "engine/data/DateTime.h"
#include "shop/ShopIds.h"
#include "userdata/DataModule.h"

namespace Corvane {

ENUMERATION(ProductTransStatus, None = 0, Requested = 1, BuySuccess = 2, BuyFailed = 4, CompleteSuccess = 8,
    CompleteFailed = 16)

/// A purchase for money that isn't over: the store works on it, or has answered a game that was closed.
struct ProductTransaction {
    DESCRIBED(ProductTransaction)
    FIELD(std::string, StoreProductId, eng::storedAs("TransID"));
    FIELD(ShopProductSettingsId, Product, eng::storedAs("Sid"));
    FIELD(ProductTransStatus, Status, eng::storedAs("Sta")) = ProductTransStatus::None;
    FIELD(bool, IsDuplicate) = false; // the store had told of it before

    bool IsFinished() const // the store has answered, and nobody has dealt with it
    {
        return Status == ProductTransStatus::BuySuccess || Status == ProductTransStatus::BuyFailed;
    }
};

/// Saved games hold it as a vector.
struct PurchaseCount {
    DESCRIBED(PurchaseCount)
    FIELD(int, OfCycle, eng::storedAs("x")) = 0;
};

/// How far the player has gone through the prices of a product.
struct ShopProductTime {
    DESCRIBED(ShopProductTime)
    FIELD(ShopProductSettingsId, Id);
    FIELD(PurchaseCount, Purchases, eng::storedAs("C"));
    FIELD(eng::DateTime, EndTime, eng::storedAs("ET")); // local time: when the prices begin anew
    FIELD(eng::DateTime, SetTime, eng::storedAs("ST")); // local time: when that was decided
};

/// What the shop remembers of the player. All times are local ones.
class ShopUserData final : public DataModule {
    DESCRIBED(ShopUserData, DataModule)
    FIELD(bool, m_AsksBeforePurchase, eng::storedAs("m_CES")) = false;
    FIELD(std::vector<ProductTransaction>, m_Transactions);
    FIELD(std::vector<ShopProductTime>, m_ProductTimes, eng::storedAs("m_SPTimes")); // one for each product

public:
    SavedSlot Slot() const override { return {"Shop", 1}; }

    bool IsShowConfirmationEnabled() const { return m_AsksBeforePurchase; }
    void SetConfirmation(bool enabled);

    /// Before the store is asked. A request for the same product that a closed game has left is forgotten:
    /// else the store's next answer would find it first, and pay out twice.
    void AddTransaction(std::string_view storeProductId, const ShopProductSettingsId& product);
    void SetFailed(std::string_view storeProductId); // the request, if there is one
    /// Paid: one more that is to be delivered.
    void AddOwed(std::string_view storeProductId, const ShopProductSettingsId& product, bool isDuplicate);
    const ProductTransaction* FindOwed(std::string_view storeProductId) const; // the first one, or none
    void RemoveTransaction(std::string_view storeProductId, ProductTransStatus status); // one of them
    std::vector<ProductTransaction> GetFinishedTransactions() const;

    /// One more purchase. The first one of a cycle decides when it ends. Answers their number.
    int AddProductTimeToUnlock(
        const ShopProductSettingsId& product, eng::DateTime endTime, eng::DateTime now);
    void SetProductPriceTier(
        const ShopProductSettingsId& product, int tier, eng::DateTime endTime, eng::DateTime now);
    void RemoveProductTierResetTime(const ShopProductSettingsId& product);
    int GetNumberOfBoughtPriceTiers(const ShopProductSettingsId& product, eng::DateTime now) const;
    eng::DateTime GetResetTime(const ShopProductSettingsId& product) const; // the smallest without a cycle
    /// True: prices have begun anew, or will earlier than they would have by a clock that ran ahead.
    bool EndCycles(eng::DateTime now);

private:
    ProductTransaction& Add(
        std::string_view storeProductId, const ShopProductSettingsId& product, ProductTransStatus status);
    std::vector<ProductTransaction>::const_iterator Find(
        std::string_view storeProductId, ProductTransStatus status) const;
    const ShopProductTime* Find(const ShopProductSettingsId& product) const;
};

} // namespace Corvane
