#include "inventory/InventoryItemCreateData.h"

#include <algorithm>

namespace Corvane {

namespace {

bool IsKnown(const InventoryItemCreateData& item)
{
    return item.Sid.IsValid(Report::Silent);
}

} // namespace

bool InventoryItemCreateData::IsStackable() const
{
    return Sid.IsValid() && Sid->IsStackable();
}

bool InventoryItemCreateData::IsRarityItem() const
{
    const auto* byRarity
        = Sid.IsValid() ? dynamic_cast<const IRarityItemSetting*>(Sid.GetSettings()) : nullptr;
    return byRarity && byRarity->SavedByRarity();
}

std::string InventoryItemCreateData::ToString() const
{
    if (IsRarityItem())
        return Sid.ToString() + " Rarity:" + Rid.ToString() + " Count:" + std::to_string(Count);
    return IsStackable() ? Sid.ToString() + " Count:" + std::to_string(Count) : Sid.ToString();
}

int AddCounts(int a, int b)
{
    return static_cast<int>(std::clamp<int64_t>(int64_t(a) + b, 0, INT32_MAX));
}

void MergeStackableItems(ItemList& items)
{
    ItemList kept;
    for (const InventoryItemCreateData& item : items) {
        if (!item.Sid.IsValid())
            continue;
        const bool byRarity = item.IsRarityItem();
        const auto same = std::find_if(kept.begin(), kept.end(), [&](const InventoryItemCreateData& other) {
            return other.Sid == item.Sid && (!byRarity || other.Rid == item.Rid);
        });
        if (item.IsStackable() && same != kept.end())
            same->Count = AddCounts(same->Count, item.Count);
        else
            kept.push_back(item);
    }
    items = std::move(kept);
}

bool HasKnownItems(const ItemList& waiting)
{
    return std::ranges::any_of(waiting, IsKnown);
}

ItemList TakeKnownItems(ItemList& waiting)
{
    ItemList known;
    std::ranges::copy_if(waiting, std::back_inserter(known), IsKnown);
    std::erase_if(waiting, IsKnown);
    MergeStackableItems(known);
    return known;
}

} // namespace Corvane
