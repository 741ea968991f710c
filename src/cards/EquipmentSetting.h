#pragma once

#include "abilities/attributes/ItemAttribute.h"
#include "inventory/InventoryIds.h"
#include "inventory/InventoryItemCreateData.h"
#include "inventory/ItemSettings.h"
#include "shop/ShopIds.h"
#include "ui/UiIds.h"

namespace Corvane {

ENUMERATION(EquipmentSlotType, Head, Chest, Boots, Neck, Gloves, Ring)
inline constexpr EquipmentSlotType AllEquipmentSlots[] = {EquipmentSlotType::Head, EquipmentSlotType::Chest,
    EquipmentSlotType::Boots, EquipmentSlotType::Neck, EquipmentSlotType::Gloves, EquipmentSlotType::Ring};
ENUMERATION(EquipmentSetType, SetA, SetB, SetC, SetD, SetE, SetF)

/// A piece of the character's gear.
class EquipmentSetting final : public ItemSettings {
    DESCRIBED(EquipmentSetting, ItemSettings)
public:
    FIELD(EquipmentSlotType, SlotType) = EquipmentSlotType::Head;
    FIELD(Corvane::AttributeGroupId, AttributeGroupId);
    FIELD(ItemAttributes, ItemAttributeData);
    FIELD(ItemSettingsID, m_CoinSettingID); // these two pay for its levels
    FIELD(ItemSettingsID, m_ScrollSettingID);

    int Category() const override { return ItemCategory::Equipment; }
    bool IsStackable() const override { return false; }

    static int GetCoinCostAt(int level); // of reaching that level
    ItemList GetUpgradeCost(int currentLevel) const // coins, then scrolls
    {
        return {{m_CoinSettingID, GetCoinCostAt(currentLevel + 1)}, {m_ScrollSettingID, currentLevel + 1}};
    }
};

/// What the shop has for one slot.
struct EquipmentSlotShop {
    DESCRIBED(EquipmentSlotShop)
    FIELD(EquipmentSlotType, SlotType) = EquipmentSlotType::Head;
    FIELD(ShopProductSettingsId, ShopProductId);
    FIELD(ItemSettingsID, SlotUnlockItemID); // opens its extra socket
};

/// Which colour gear gets from that score of its gems on.
struct EquipmentScoreRarity {
    DESCRIBED(EquipmentScoreRarity)
    FIELD(int, Score) = 0;
    FIELD(RaritySettingId, Rarity);
};

class EquipmentSettingCollection final : public SettingsCollection<EquipmentSetting> {
    DESCRIBED(EquipmentSettingCollection, SettingsCollection<EquipmentSetting>)
public:
    FIELD(ItemSettingsID, UnlockItemSlotE); // these two open the last sets of gear
    FIELD(ItemSettingsID, UnlockItemSlotF);
    FIELD(ScenerySettingId, PurchaseSlotScenery);
    FIELD(std::vector<EquipmentSlotShop>, Slots);
    FIELD(AttributeSettingId, ScoreAttribute); // rises by 1 with each point that the gems of gear score
    FIELD(std::vector<EquipmentScoreRarity>, ScoreRarities); // from the lowest score up

    const EquipmentSlotShop* GetSlotShop(EquipmentSlotType slot) const; // none, with an error in the log
    /// The set that this item opens, if it does.
    std::optional<EquipmentSetType> GetEquipmentSetByUnlockItem(const ItemSettingsID& item) const;
};

} // namespace Corvane
