#include "shop/ShopUserData.h"

#include <algorithm>

namespace Corvane {

void ShopUserData::SetConfirmation(bool enabled)
{
    m_CES = enabled;
    MarkAsDirty();
}

// --- purchases for money

void ShopUserData::AddTransaction(std::string_view storeProductId, const ShopProductSettingsId& product)
{
    RemoveTransaction(storeProductId, ProductTransStatus::Requested);
    Add(storeProductId, product, ProductTransStatus::Requested);
}

void ShopUserData::AddOwed(std::string_view storeProductId, const ShopProductSettingsId& product)
{
    Add(storeProductId, product, ProductTransStatus::BuySuccess);
}

void ShopUserData::Add(
    std::string_view storeProductId, const ShopProductSettingsId& product, ProductTransStatus status)
{
    ProductTransaction& added = m_Transactions.emplace_back();
    added.TransID = storeProductId;
    added.Sid = product;
    added.Sta = status;
    MarkAsDirty();
}

bool ShopUserData::IsOwed(std::string_view storeProductId) const
{
    return std::ranges::any_of(m_Transactions, [&](const ProductTransaction& transaction) {
        return transaction.TransID == storeProductId && transaction.Sta == ProductTransStatus::BuySuccess;
    });
}

bool ShopUserData::SetFinishTransaction(std::string_view storeProductId, ProductTransStatus status)
{
    for (ProductTransaction& transaction : m_Transactions)
        if (transaction.TransID == storeProductId && transaction.Sta == ProductTransStatus::Requested) {
            transaction.Sta = status;
            MarkAsDirty();
            return true;
        }
    return false;
}

void ShopUserData::RemoveTransaction(std::string_view storeProductId, ProductTransStatus status)
{
    const auto found = std::ranges::find_if(m_Transactions, [&](const ProductTransaction& transaction) {
        return transaction.TransID == storeProductId && transaction.Sta == status;
    });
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

ShopProductTime* ShopUserData::Find(const ShopProductSettingsId& product)
{
    const auto found = std::ranges::find(m_SPTimes, product, &ShopProductTime::Id);
    return found == m_SPTimes.end() ? nullptr : &*found;
}

int ShopUserData::AddProductTimeToUnlock(const ShopProductSettingsId& product, eng::DateTime endTime)
{
    const ShopProductTime* cycle = Find(product);
    const int count = cycle ? cycle->C.x + 1 : 1;
    SetProductPriceTier(product, count, cycle ? cycle->ET : endTime);
    return count;
}

void ShopUserData::SetProductPriceTier(const ShopProductSettingsId& product, int tier, eng::DateTime endTime)
{
    ShopProductTime* known = Find(product);
    ShopProductTime& cycle = known ? *known : m_SPTimes.emplace_back();
    cycle.Id = product;
    cycle.C.x = tier;
    cycle.ET = endTime;
    MarkAsDirty();
}

void ShopUserData::RemoveProductTierResetTime(const ShopProductSettingsId& product)
{
    if (std::erase_if(m_SPTimes, [&](const ShopProductTime& cycle) { return cycle.Id == product; }) > 0)
        MarkAsDirty();
}

int ShopUserData::GetNumberOfBoughtPriceTiers(const ShopProductSettingsId& product, eng::DateTime now)
{
    if (std::erase_if(m_SPTimes, [now](const ShopProductTime& cycle) { return cycle.ET < now; }) > 0)
        MarkAsDirty();
    const ShopProductTime* cycle = Find(product);
    return cycle ? cycle->C.x : 0;
}

eng::DateTime ShopUserData::GetResetTime(const ShopProductSettingsId& product) const
{
    const ShopProductTime* cycle = const_cast<ShopUserData*>(this)->Find(product);
    return cycle ? cycle->ET : eng::DateTime::min();
}

} // namespace Corvane
