/*
 * Answers with the rarity of the item's kind, or an empty one when the id has no settings, and
 * describes an item as text.
 */
#include "inventory/InventoryItem.h"

namespace Corvane {

RaritySettingId InventoryItem::GetRarity() const
{
    const IItemSettings* settings = GetSettings();
    return settings ? settings->GetItemRarity() : RaritySettingId();
}

std::string InventoryItem::ToString() const
{
    return Sid.ToString() + " Count:" + std::to_string(GetCount()) + " Category:" + std::to_string(Category())
        + " ItemUID:" + std::to_string(ItemUID());
}

} // namespace Corvane
