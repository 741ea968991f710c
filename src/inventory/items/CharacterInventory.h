/*
 * Keeps characters as stacks, where the count tells whether one is owned and ID.z whether it is
 * equipped. The inventory answers that its items can't be removed.
 */
#pragma once

#include "inventory/InventoryBase.h"

namespace Corvane {

class CharacterInventoryItem final : public InventoryItem {
    DESCRIBED(CharacterInventoryItem, InventoryItem)
public:
    static constexpr int CategoryNumber = ItemCategory::Character;
    int Category() const override { return CategoryNumber; }
    bool IsStack() const override { return true; }

    bool IsOwned() const { return GetCount() > 0; }
    bool IsEquipped() const { return ID.z == 1; }
    // The bool becomes 1 or 0, the values that IsEquipped tells apart. Other characters keep their
    // flag.
    void SetEquipped(bool equipped) { ID.z = equipped; }
};

class CharacterInventory final : public InventoryTemplate<CharacterInventoryItem> {
    DESCRIBED(CharacterInventory, InventoryTemplate<CharacterInventoryItem>)
public:
    SavedSlot Slot() const override { return {"CharacterInv", 1}; }
    bool CanRemoveItems() const override { return false; }
};

} // namespace Corvane
