#pragma once

#include "engine/data/DateTime.h"
#include "shop/IPurchasesRecord.h"
#include "shop/ShopProductPriceTier.h"
#include "userdata/DataModule.h"

namespace Corvane {

ENUMERATION(PurchaseStore, Unknown, AppleAppStore, GooglePlay, Mock)

/// One purchase in a platform's store.
struct ProductRecord {
    DESCRIBED(ProductRecord)
    FIELD(std::string, m_ProductId); // the product's name in the store, as its price tier has it
    FIELD(std::string, m_StoreId); // the store's own one
    FIELD(StoreProductType, m_Type) = StoreProductType::Consumable;
    FIELD(std::string, m_TransId);
    FIELD(PurchaseStore, m_Store) = PurchaseStore::Unknown;
    FIELD(std::string, m_IsoCurCode);
    FIELD(double, m_LocalPrice) = 0;
    FIELD(eng::DateTime, Time, eng::storedAs("T")); // local
    FIELD(float, m_PurchasePriceUsd) = 0;
    FIELD(bool, m_IsStoreReward) = false; // a gift of the store: its prices are 0
};

/// What the player has paid lately, in US dollars.
struct PurchaseStatistics {
    int Count = 0;
    float Total = 0, Highest = 0, Median = 0;
};

/// Every purchase that the player has ever made for money.
class PurchasesRecordData final : public DataModule, public IPurchasesRecord {
    DESCRIBED(PurchasesRecordData, DataModule)
    FIELD(std::vector<ProductRecord>, m_Records); // the oldest first

public:
    SavedSlot Slot() const override { return {"PurchRec", 1}; }

    bool IsPayer() const override { return !GetPaidRecords().empty(); }
    const std::vector<ProductRecord>& GetRecords() const { return m_Records; }
    std::vector<ProductRecord> GetPaidRecords() const; // without gifts
    // Local times; the smallest without a purchase.
    eng::DateTime GetFirstPurchaseTime() const;
    eng::DateTime GetLastPurchaseTime() const;
    PurchaseStatistics GetStatistics(eng::DateTime now) const; // of 45 days

    void AddRecord(ProductRecord record);
    void FillMissingPrices(const std::map<std::string, float>& dollars); // by the products' ids
    void RemoveRecord(std::string_view transId);
    std::vector<ProductRecord> GetNonConsumables(PurchaseStore store) const;
    bool ContainsTransaction(PurchaseStore store, std::string_view transId) const;

private:
    void afterReading(); // old records don't name their store
};

/// The store that gives out such transaction ids.
PurchaseStore DetectStore(std::string_view transId);

} // namespace Corvane
