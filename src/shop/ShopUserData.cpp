#include "shop/ShopUserData.h"

#include "core/RanAhead.h"
#include "userdata/KnownRecords.h"

#include <algorithm>

namespace Corvane {

void ShopUserData::SetConfirmation(bool enabled)
{
    m_AsksBeforePurchase = enabled;
    MarkAsDirty();
}

// --- purchases for money

void ShopUserData::AddTransaction(std::string_view storeProductId, const ShopProductSettingsId& product)
{
    RemoveTransaction(storeProductId, ProductTransStatus::Requested);
    Add(storeProductId, product, ProductTransStatus::Requested);
}

void ShopUserData::AddOwed(
    std::string_view storeProductId, const ShopProductSettingsId& product, bool isDuplicate)
{
    Add(storeProductId, product, ProductTransStatus::BuySuccess).IsDuplicate = isDuplicate;
}

ProductTransaction& ShopUserData::Add(
    std::string_view storeProductId, const ShopProductSettingsId& product, ProductTransStatus status)
{
    ProductTransaction& added = m_Transactions.emplace_back();
    added.StoreProductId = storeProductId;
    added.Product = product;
    added.Status = status;
    MarkAsDirty();
    return added;
}

std::vector<ProductTransaction>::const_iterator ShopUserData::Find(
    std::string_view storeProductId, ProductTransStatus status) const
{
    return std::ranges::find_if(m_Transactions, [&](const ProductTransaction& transaction) {
        return transaction.StoreProductId == storeProductId && transaction.Status == status;
    });
}

const ProductTransaction* ShopUserData::FindOwed(std::string_view storeProductId) const
{
    const auto owed = Find(storeProductId, ProductTransStatus::BuySuccess);
    return owed == m_Transactions.end() ? nullptr : &*owed;
}

void ShopUserData::SetFailed(std::string_view storeProductId)
{
    const auto asked = Find(storeProductId, ProductTransStatus::Requested);
    if (asked == m_Transactions.end())
        return;
    m_Transactions[static_cast<size_t>(asked - m_Transactions.begin())].Status
        = ProductTransStatus::BuyFailed;
    MarkAsDirty();
}

void ShopUserData::RemoveTransaction(std::string_view storeProductId, ProductTransStatus status)
{
    const auto found = Find(storeProductId, status);
    if (found == m_Transactions.end())
        return;
    m_Transactions.erase(found);
    MarkAsDirty();
}

std::vector<ProductTransaction> ShopUserData::GetFinishedTransactions() const
{
    std::vector<ProductTransaction> finished;
    std::ranges::copy_if(m_Transactions, std::back_inserter(finished), &ProductTransaction::IsFinished);
    return finished;
}

// --- the way through a product's prices

const ShopProductTime* ShopUserData::Find(const ShopProductSettingsId& product) const
{
    const auto found = std::ranges::find(m_ProductTimes, product, &ShopProductTime::Id);
    return found == m_ProductTimes.end() ? nullptr : &*found;
}

int ShopUserData::AddProductTimeToUnlock(
    const ShopProductSettingsId& product, eng::DateTime endTime, eng::DateTime now)
{
    EndCycles(now);
    const ShopProductTime* cycle = Find(product);
    const int count = cycle ? cycle->Purchases.OfCycle + 1 : 1;
    SetProductPriceTier(product, count, cycle ? cycle->EndTime : endTime, now);
    return count;
}

void ShopUserData::SetProductPriceTier(
    const ShopProductSettingsId& product, int tier, eng::DateTime endTime, eng::DateTime now)
{
    ShopProductTime& cycle = ChangeRecordOf(m_ProductTimes, &ShopProductTime::Id, product);
    cycle.Purchases.OfCycle = tier;
    cycle.EndTime = endTime;
    cycle.SetTime = now;
    MarkAsDirty();
}

void ShopUserData::RemoveProductTierResetTime(const ShopProductSettingsId& product)
{
    if (std::erase_if(m_ProductTimes, [&](const ShopProductTime& cycle) { return cycle.Id == product; }) > 0)
        MarkAsDirty();
}

int ShopUserData::GetNumberOfBoughtPriceTiers(const ShopProductSettingsId& product, eng::DateTime now) const
{
    const ShopProductTime* cycle = Find(product);
    return cycle && now <= cycle->EndTime ? cycle->Purchases.OfCycle : 0;
}

eng::DateTime ShopUserData::GetResetTime(const ShopProductSettingsId& product) const
{
    const ShopProductTime* cycle = Find(product);
    return cycle ? cycle->EndTime : eng::DateTime::min();
}

bool ShopUserData::EndCycles(eng::DateTime now)
{
    bool hasChanged = false;
    for (ShopProductTime& cycle : m_ProductTimes)
        hasChanged |= TakeBack(cycle.SetTime, cycle.EndTime, now);
    hasChanged |= std::erase_if(m_ProductTimes, [now](const ShopProductTime& cycle) {
        return cycle.EndTime < now;
    }) > 0;
    if (hasChanged)
        MarkAsDirty();
    return hasChanged;
}

} // namespace Corvane
