/*
 * Checks, describes and merges amounts of items, and takes the known rewards out of a waiting
 * list. The settings of a kind say whether it stacks and whether its rarity counts, and these two
 * answers steer both the text and the merging.
 */
#include "inventory/InventoryItemCreateData.h"

#include "settings/CheckedClass.h"

#include <algorithm>

namespace Corvane {

namespace {

bool IsKnown(const InventoryItemCreateData& item)
{
    return item.Sid.IsValid(Report::Silent);
}

const CheckedClass<InventoryItemCreateData> Checked([](const InventoryItemCreateData& item) {
    Mistakes mistakes;
    if (item.IsRarityItem() && !item.Rid.IsValid(Report::Silent))
        mistakes.push_back("names no rarity of " + item.Sid.ToString() + ": its Rid");
    // An empty id may have any count; a named item needs at least 1.
    if (!item.Sid.IsEmpty() && item.Count < 1)
        mistakes.push_back("has " + std::to_string(item.Count) + " of " + item.Sid.ToString());
    return mistakes;
});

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
    // Added in 64 bits before the clamp: INT32_MAX and 1 stay INT32_MAX, 2 and -5 give 0.
    return static_cast<int>(std::clamp<int64_t>(int64_t(a) + b, 0, INT32_MAX));
}

void MergeStackableItems(ItemList& items)
{
    ItemList kept;
    for (const InventoryItemCreateData& item : items) {
        if (!item.Sid.IsValid())
            continue;
        const bool byRarity = item.IsRarityItem();
        // Rid is ignored for kinds that aren't saved by rarity.
        const auto same = std::find_if(kept.begin(), kept.end(), [&](const InventoryItemCreateData& other) {
            return other.Sid == item.Sid && (!byRarity || other.Rid == item.Rid);
        });
        // 5 gold, a sword and 3 gold become 8 gold and a sword; two swords that don't stack stay
        // two entries.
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
    // The same test as for the copy, so an entry ends up in one list or the other.
    std::erase_if(waiting, IsKnown);
    MergeStackableItems(known);
    return known;
}

} // namespace Corvane
