#pragma once

#include "inventory/InventoryBase.h"

namespace Corvane {

/// A card that the present run has taken, for everybody who asks the inventory.
class BonusAbilityInventoryItem final : public InventoryItem {
    DESCRIBED(BonusAbilityInventoryItem, InventoryItem)
public:
    static constexpr int CategoryNumber = ItemCategory::BonusAbility;
    int Category() const override { return CategoryNumber; }
    bool IsStack() const override { return false; }
};

class BonusAbilityInventory final : public InventoryTemplate<BonusAbilityInventoryItem> {
    DESCRIBED(BonusAbilityInventory, InventoryTemplate<BonusAbilityInventoryItem>)
public:
    SavedSlot Slot() const override { return {"(BonusAbility)", 1}; } // never written to the saved game
};

} // namespace Corvane
