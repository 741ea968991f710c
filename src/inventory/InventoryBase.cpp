/*
 * Counts and finds items among the known records of one category, and decides which records count
 * as known. The counts share one loop, Sum, which takes a null id for all kinds.
 */
#include "inventory/InventoryBase.h"

namespace Corvane {

/// Battles ask it too: it makes no list.
int InventoryBase::Sum(const ItemSettingsID* id, bool uniqueItemsOnly) const
{
    int sum = 0;
    for (size_t i = 0; i < GetSize(); ++i) {
        const InventoryItem& item = GetItemAt(i);
        // Records of 5, 0 and 7 give 12, or 2 when records are counted, since the empty stack adds
        // nothing.
        if (!id || item.GetSettingsID() == *id)
            sum = AddCounts(sum, uniqueItemsOnly ? item.GetCount() > 0 : item.GetCount());
    }
    return sum;
}

bool InventoryBase::IsKnown(const InventoryItem& item)
{
    const ItemSettingsID& id = item.GetSettingsID();
    if (!id.IsValid(Report::Silent) || id->Category() != item.Category())
        return false;
    const auto* byRarity = dynamic_cast<const IRarityItemSetting*>(id.GetSettings());
    return !byRarity || !byRarity->SavedByRarity() || item.GetRarity().IsValid(Report::Silent);
}

ItemPointer InventoryBase::GetFirstItem(const eng::Guid& itemSettingGuid) const
{
    // The first match in list order wins, even a stack of 0.
    for (const ItemPointer& item : GetAllItems())
        if (item->GetSettingsID().GetGuid() == itemSettingGuid)
            return item;
    return nullptr;
}

int InventoryBase::GetItemCount(bool uniqueItemsOnly) const
{
    return Sum(nullptr, uniqueItemsOnly);
}

int InventoryBase::GetItemCount(const ItemSettingsID& id, bool uniqueItemsOnly) const
{
    return Sum(&id, uniqueItemsOnly);
}

} // namespace Corvane
