/*
 * Gives player icons, avatar frames, name frames and name text colours an item type and an
 * inventory each. The shared template takes the category as its argument and makes the items
 * stacks, whose count tells whether they are unlocked. The inventories differ in their item type
 * and in the slot that they are saved under.
 */
#pragma once

#include "inventory/InventoryBase.h"

namespace Corvane {

/// One kind of things that profiles wear. A count of 0 is stored, but not unlocked.
template <int Number> class AvatarInventoryItem : public InventoryItem {
    DESCRIBED_TEMPLATE(AvatarInventoryItem, InventoryItem)
public:
    // A constant beside the virtual method lets code that has just the type, and no item, read the
    // category at compile time.
    static constexpr int CategoryNumber = Number;
    int Category() const override { return CategoryNumber; }
    bool IsStack() const override { return true; }
    bool IsUnlocked() const { return GetCount() > 0; }
};

// Its body adds nothing: the category in the template argument sets it apart, and a type of its
// own gives the inventory below something to hold.
class PlayerIconInventoryItem final : public AvatarInventoryItem<ItemCategory::PlayerIcon> {
    DESCRIBED(PlayerIconInventoryItem, AvatarInventoryItem<ItemCategory::PlayerIcon>)
};
class PlayerIconInventory final : public InventoryTemplate<PlayerIconInventoryItem> {
    DESCRIBED(PlayerIconInventory, InventoryTemplate<PlayerIconInventoryItem>)
public:
    // The four slot names in these inventories differ, which keeps their saved data apart.
    SavedSlot Slot() const override { return {"PlayerIconInv", 1}; }
};

class AvatarFrameInventoryItem final : public AvatarInventoryItem<ItemCategory::AvatarFrame> {
    DESCRIBED(AvatarFrameInventoryItem, AvatarInventoryItem<ItemCategory::AvatarFrame>)
};
class AvatarFrameInventory final : public InventoryTemplate<AvatarFrameInventoryItem> {
    DESCRIBED(AvatarFrameInventory, InventoryTemplate<AvatarFrameInventoryItem>)
public:
    SavedSlot Slot() const override { return {"AvatarFrameInv", 1}; }
};

class NameFrameInventoryItem final : public AvatarInventoryItem<ItemCategory::NameFrame> {
    DESCRIBED(NameFrameInventoryItem, AvatarInventoryItem<ItemCategory::NameFrame>)
};
class NameFrameInventory final : public InventoryTemplate<NameFrameInventoryItem> {
    DESCRIBED(NameFrameInventory, InventoryTemplate<NameFrameInventoryItem>)
public:
    SavedSlot Slot() const override { return {"NameFrameInv", 1}; }
};

class NameTextColorInventoryItem final : public AvatarInventoryItem<ItemCategory::NameTextColor> {
    DESCRIBED(NameTextColorInventoryItem, AvatarInventoryItem<ItemCategory::NameTextColor>)
};
class NameTextColorInventory final : public InventoryTemplate<NameTextColorInventoryItem> {
    DESCRIBED(NameTextColorInventory, InventoryTemplate<NameTextColorInventoryItem>)
public:
    SavedSlot Slot() const override { return {"NameTextColorInv", 1}; }
};

} // namespace Corvane
