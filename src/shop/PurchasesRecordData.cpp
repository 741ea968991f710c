#include "shop/PurchasesRecordData.h"

#include "engine/data/Guid.h"

#include <algorithm>
#include <charconv>
#include <numeric>

namespace Corvane {

std::vector<ProductRecord> PurchasesRecordData::GetPaidRecords() const
{
    std::vector<ProductRecord> paid = m_Records;
    std::erase_if(paid, [](const ProductRecord& record) { return record.m_IsStoreReward; });
    return paid;
}

eng::DateTime PurchasesRecordData::GetFirstPurchaseTime() const
{
    const std::vector<ProductRecord> paid = GetPaidRecords();
    return paid.empty() ? eng::DateTime::min() : paid.front().Time;
}

eng::DateTime PurchasesRecordData::GetLastPurchaseTime() const
{
    const std::vector<ProductRecord> paid = GetPaidRecords();
    return paid.empty() ? eng::DateTime::min() : paid.back().Time;
}

PurchaseStatistics PurchasesRecordData::GetStatistics(eng::DateTime now) const
{
    constexpr double Days = 45;
    std::vector<float> prices;
    for (const ProductRecord& record : GetPaidRecords())
        if ((now - record.Time).totalDays() <= Days)
            prices.push_back(record.m_PurchasePriceUsd);
    if (prices.empty())
        return {};
    std::ranges::sort(prices);
    const size_t middle = prices.size() / 2;
    return {static_cast<int>(prices.size()), std::accumulate(prices.begin(), prices.end(), 0.f),
        prices.back(), prices.size() % 2 == 1 ? prices[middle] : (prices[middle - 1] + prices[middle]) / 2};
}

void PurchasesRecordData::AddRecord(ProductRecord record)
{
    if (record.m_IsStoreReward) {
        record.m_LocalPrice = 0;
        record.m_PurchasePriceUsd = 0;
    }
    m_Records.push_back(std::move(record));
    MarkAsDirty();
}

void PurchasesRecordData::FillMissingPrices(const std::map<std::string, float>& dollars)
{
    for (ProductRecord& record : m_Records) {
        const auto price = dollars.find(record.m_ProductId);
        if (record.m_IsStoreReward || record.m_PurchasePriceUsd > 0 || price == dollars.end())
            continue;
        record.m_PurchasePriceUsd = price->second;
        MarkAsDirty();
    }
}

void PurchasesRecordData::RemoveRecord(std::string_view transId)
{
    std::erase_if(m_Records, [&](const ProductRecord& record) { return record.m_TransId == transId; });
    MarkAsDirty();
}

std::vector<ProductRecord> PurchasesRecordData::GetNonConsumables(PurchaseStore store) const
{
    std::vector<ProductRecord> records = m_Records;
    std::erase_if(records, [&](const ProductRecord& record) {
        return record.m_Type != StoreProductType::NonConsumable || record.m_Store != store;
    });
    return records;
}

bool PurchasesRecordData::ContainsTransaction(PurchaseStore store, std::string_view transId) const
{
    if (store == PurchaseStore::Unknown || transId.empty())
        return false;
    return std::ranges::any_of(m_Records, [&](const ProductRecord& record) {
        return record.m_TransId == transId
            && (record.m_Store == PurchaseStore::Unknown || record.m_Store == store);
    });
}

void PurchasesRecordData::afterReading()
{
    for (ProductRecord& record : m_Records)
        if (record.m_Store == PurchaseStore::Unknown)
            record.m_Store = DetectStore(record.m_TransId);
}

PurchaseStore DetectStore(std::string_view transId)
{
    if (transId.empty())
        return PurchaseStore::Unknown;
    uint64_t number = 0;
    const char* end = transId.data() + transId.size();
    if (const auto read = std::from_chars(transId.data(), end, number);
        read.ec == std::errc() && read.ptr == end)
        return PurchaseStore::AppleAppStore;
    constexpr size_t ShortForm = 22; // of our own ids, which no store writes
    return transId.size() != ShortForm && eng::Guid::parse(transId) ? PurchaseStore::Mock
                                                                    : PurchaseStore::GooglePlay;
}

} // namespace Corvane
