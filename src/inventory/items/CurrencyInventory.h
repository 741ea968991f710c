/*
 * Keeps currencies as stacks, so that an amount is the count of one entry and not a number of
 * entries, and saves them under a slot of their own.
 */
#pragma once

#include "inventory/InventoryBase.h"

namespace Corvane {

class CurrencyInventoryItem final : public InventoryItem {
    DESCRIBED(CurrencyInventoryItem, InventoryItem)
public:
    static constexpr int CategoryNumber = ItemCategory::Currency;
    int Category() const override { return CategoryNumber; }
    bool IsStack() const override { return true; }
};

class CurrencyInventory final : public InventoryTemplate<CurrencyInventoryItem> {
    DESCRIBED(CurrencyInventory, InventoryTemplate<CurrencyInventoryItem>)
public:
    SavedSlot Slot() const override { return {"CurrencyInv", 1}; }
};

} // namespace Corvane
