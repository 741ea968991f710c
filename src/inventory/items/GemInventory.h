#pragma once

#include "cards/gems/GemSetting.h"
#include "inventory/InventoryBase.h"

namespace Corvane {

/// One gem, with its rarity and the piece of gear that it fits.
class GemInventoryItem final : public InventoryItem {
    DESCRIBED(GemInventoryItem, InventoryItem)
    FIELD(RaritySettingId, Rid);
    FIELD(bool, Locked) = false; // the player keeps it from being used up

public:
    static constexpr int CategoryNumber = ItemCategory::Gem;
    int Category() const override { return CategoryNumber; }
    bool IsStack() const override { return false; }
    RaritySettingId GetRarity() const override { return Rid; }

    const GemRarityInfo& GetGemRarityInfo() const;
    EquipmentSlotType GetEquipSlot() const { return static_cast<EquipmentSlotType>(ID.z); }
    void SetSlotType(EquipmentSlotType slot); // one that it can't fit is logged and changes nothing
    void SetRandomSlotTypeExclude(EquipmentSlotType excluded); // the same when there is no other
    bool IsLocked() const { return Locked; }
    void SetLocked(bool locked) { Locked = locked; }
    bool IsSameGem(const GemInventoryItem& other) const { return Sid == other.Sid && Rid == other.Rid; }
    bool operator<(const GemInventoryItem& other) const; // by rarity, slot and age

private:
    void OnCreated(const InventoryItemCreateData& data) override;
    std::vector<EquipmentSlotType> FittingSlots() const;
    std::string Describe() const;
};

class GemInventory final : public InventoryTemplate<GemInventoryItem> {
    DESCRIBED(GemInventory, InventoryTemplate<GemInventoryItem>)
public:
    SavedSlot Slot() const override { return {"GemInv", 1}; }
};

} // namespace Corvane
