#include "inventory/InventoryBase.h"

namespace Corvane {

namespace {

int Sum(const std::vector<ItemPointer>& items, const ItemSettingsID* id, bool uniqueItemsOnly)
{
    int sum = 0;
    for (const ItemPointer& item : items)
        if (!id || item->GetSettingsID() == *id)
            sum = AddCounts(sum, uniqueItemsOnly ? item->GetCount() > 0 : item->GetCount());
    return sum;
}

} // namespace

ItemPointer InventoryBase::GetFirstItem(const eng::Guid& itemSettingGuid) const
{
    for (const ItemPointer& item : GetAllItems())
        if (item->GetSettingsID().GetGuid() == itemSettingGuid)
            return item;
    return nullptr;
}

std::vector<int> InventoryBase::GetAllItemsUIDByID(const ItemSettingsID& id) const
{
    std::vector<int> uids;
    for (const ItemPointer& item : GetAllItems())
        if (item->GetSettingsID() == id)
            uids.push_back(item->ItemUID());
    return uids;
}

int InventoryBase::GetItemCount(bool uniqueItemsOnly) const
{
    return Sum(GetAllItems(), nullptr, uniqueItemsOnly);
}

int InventoryBase::GetItemCount(const ItemSettingsID& id, bool uniqueItemsOnly) const
{
    return Sum(GetAllItems(), &id, uniqueItemsOnly);
}

} // namespace Corvane
