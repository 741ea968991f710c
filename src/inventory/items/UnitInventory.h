#pragma once

#include "cards/BaseUnitSetting.h"
#include "inventory/InventoryBase.h"

namespace Corvane {

/// A unit's card. Its count is the number of pieces that the player holds for its next level.
class UnitInventoryItem final : public InventoryItem {
    DESCRIBED(UnitInventoryItem, InventoryItem)
public:
    static constexpr int CategoryNumber = ItemCategory::Unit;
    int Category() const override { return CategoryNumber; }
    bool IsStack() const override { return true; }

    int GetLevel() const { return ID.z; }
    void SetLevel(int level) { ID.z = level; }
    bool IsUnlocked() const { return ID.w == 1 && IsAvailable(); }
    void SetUnlocked(bool unlocked) { ID.w = unlocked; }
    bool IsAvailable() const // else it is only announced, by these settings
    {
        const auto* unit = GetSettings<BaseUnitSetting>();
        return unit && unit->m_CanBeUnlocked;
    }

private:
    void OnCreated(const InventoryItemCreateData&) override { SetLevel(1); }
};

class UnitInventory final : public InventoryTemplate<UnitInventoryItem> {
    DESCRIBED(UnitInventory, InventoryTemplate<UnitInventoryItem>)
public:
    SavedSlot Slot() const override { return {"CardInv", 1}; }
    bool CanRemoveItems() const override { return false; }
};

} // namespace Corvane
