/*
 * Keeps unopened chests as stacks, so that the count of an entry is the number of chests of its
 * kind, and saves them under a slot of their own.
 */
#pragma once

#include "inventory/InventoryBase.h"

namespace Corvane {

/// Chests that the player has still to open.
class ChestInventoryItem final : public InventoryItem {
    DESCRIBED(ChestInventoryItem, InventoryItem)
public:
    static constexpr int CategoryNumber = ItemCategory::Chest;
    int Category() const override { return CategoryNumber; }
    bool IsStack() const override { return true; }
};

class ChestInventory final : public InventoryTemplate<ChestInventoryItem> {
    DESCRIBED(ChestInventory, InventoryTemplate<ChestInventoryItem>)
public:
    SavedSlot Slot() const override { return {"ChestInv", 1}; }
};

} // namespace Corvane
