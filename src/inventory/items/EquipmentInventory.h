/*
 * Keeps gear as single items, not stacks, because each piece carries its own level in ID.z. The
 * inventory answers that its items can't be removed.
 */
#pragma once

#include "inventory/InventoryBase.h"

namespace Corvane {

class EquipmentInventoryItem final : public InventoryItem {
    DESCRIBED(EquipmentInventoryItem, InventoryItem)
public:
    static constexpr int CategoryNumber = ItemCategory::Equipment;
    int Category() const override { return CategoryNumber; }
    bool IsStack() const override { return false; }

    int GetLevel() const { return ID.z; }
    // Adds to the level and doesn't replace it: level 3 and a value of 2 give 5.
    void AddLevel(int value) { ID.z += value; }
};

class EquipmentInventory final : public InventoryTemplate<EquipmentInventoryItem> {
    DESCRIBED(EquipmentInventory, InventoryTemplate<EquipmentInventoryItem>)
public:
    SavedSlot Slot() const override { return {"EqupInv", 1}; }
    bool CanRemoveItems() const override { return false; }
};

} // namespace Corvane
