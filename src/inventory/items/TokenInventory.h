/*
 * Keeps tokens as stacks, so that several of one kind share an entry and its count, and saves them
 * under a slot of their own.
 */
#pragma once

#include "inventory/InventoryBase.h"

namespace Corvane {

class TokenInventoryItem final : public InventoryItem {
    DESCRIBED(TokenInventoryItem, InventoryItem)
public:
    static constexpr int CategoryNumber = ItemCategory::Token;
    int Category() const override { return CategoryNumber; }
    bool IsStack() const override { return true; }
};

class TokenInventory final : public InventoryTemplate<TokenInventoryItem> {
    DESCRIBED(TokenInventory, InventoryTemplate<TokenInventoryItem>)
public:
    SavedSlot Slot() const override { return {"TokenInv", 1}; }
};

} // namespace Corvane
