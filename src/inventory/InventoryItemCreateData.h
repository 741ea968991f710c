#pragma once

#include "inventory/IItemSettings.h"

namespace Corvane {

/// An amount of one kind of item: what designers name as a price or a reward, and what code asks to grant.
struct InventoryItemCreateData {
    DESCRIBED(InventoryItemCreateData)
    FIELD(ItemSettingsID, Sid);
    FIELD(int, Count) = 1;
    FIELD(RaritySettingId, Rid); // only for kinds whose items carry their own rarity

    InventoryItemCreateData() = default;
    InventoryItemCreateData(const ItemSettingsID& sid, int count = 1, const RaritySettingId& rid = {})
        : Sid(sid)
        , Count(count)
        , Rid(rid)
    {
    }

    bool IsStackable() const; // false for an id that leads nowhere
    bool IsRarityItem() const;
    std::string ToString() const;
};

using ItemList = std::vector<InventoryItemCreateData>;

/// Adds up stackable entries of one kind (and rarity, where that counts) in the place of the first; drops
/// those whose id leads nowhere.
void MergeStackableItems(ItemList& items);

/// For rewards that wait in a save: those that only a newer version of the game knows stay there for it.
bool HasKnownItems(const ItemList& waiting);
ItemList TakeKnownItems(ItemList& waiting); // merged

/// Sums of 32-bit counts stop at the largest number, and below at 0.
int AddCounts(int a, int b);

} // namespace Corvane
