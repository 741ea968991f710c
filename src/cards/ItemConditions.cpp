#include "cards/CharacterInventoryService.h"
#include "cards/IUnitGateCondition.h"
#include "framework/Condition.h"
#include "framework/ConditionCompare.h"
#include "inventory/items/UnitInventory.h"

// What settings can ask of the things that the player owns.
namespace Corvane {

class ItemCondition : public Condition {
    DESCRIBED(ItemCondition, Condition)
protected:
    ItemPointer Find(const ItemSettingsID& item) const
    {
        return m_InventoryController->GetFirstItemByID(item);
    }
    const UnitInventoryItem* FindCard(const eng::Guid& unit) const
    {
        return dynamic_cast<const UnitInventoryItem*>(Find(ItemSettingsID(unit)).get());
    }

private:
    void OnGameContexts(IContext& context) final
    {
        m_InventoryController = context.Services().Require<IInventoryController>();
    }
    const IInventoryController* m_InventoryController = nullptr;
};

class ConditionUserHasItem final : public ItemCondition {
    DESCRIBED(ConditionUserHasItem, ItemCondition)
    FIELD(bool, m_OnlyHasItem) = false; // any number will do, even a stack of 0
    FIELD(ItemSettingsID, m_Item);
    FIELD(ConditionCompare, m_Compare) = ConditionCompare::Equal;
    FIELD(int, m_ItemCount) = 0;

    bool OnIsTrue() const override
    {
        const ItemPointer item = Find(m_Item);
        return item && (m_OnlyHasItem || Compare(m_Compare, item->GetCount(), m_ItemCount));
    }
};

class ConditionUserDoesNotHaveItem final : public ItemCondition {
    DESCRIBED(ConditionUserDoesNotHaveItem, ItemCondition)
    FIELD(ItemSettingsID, m_Item);

    bool OnIsTrue() const override
    {
        const ItemPointer item = Find(m_Item);
        return !item || item->GetCount() == 0;
    }
};

/// The level of a unit's card; 0 without one.
class ConditionUnitLevel final : public ItemCondition {
    DESCRIBED(ConditionUnitLevel, ItemCondition)
    FIELD(UnitSettingId, m_UnitId);
    FIELD(ConditionCompare, C) = ConditionCompare::Bigger;
    FIELD(int, L) = 0;

    bool OnIsTrue() const override
    {
        const UnitInventoryItem* card = FindCard(m_UnitId.GetGuid());
        return Compare(C, card ? card->GetLevel() : 0, L);
    }
};

/// Whether the player has unlocked a unit.
class ConditionUnitAvailable final : public ItemCondition {
    DESCRIBED(ConditionUnitAvailable, ItemCondition)
    FIELD(ItemSettingsID, I);
    FIELD(bool, A) = true;

    bool OnIsTrue() const override
    {
        const UnitInventoryItem* card = FindCard(I.GetGuid());
        return (card && card->IsUnlocked()) == A;
    }
};

/// The card of a unit is unlocked and has that level. On a bonus card it also opens the card's upgrades.
class ConditionHeroCardLevel final : public ItemCondition, public IUnitGateCondition {
    DESCRIBED(ConditionHeroCardLevel, ItemCondition)
    FIELD(UnitSettingId, m_HeroUnit);
    FIELD(int, m_RequiredLevel) = 1;

    int GetRequiredLevel() const override { return m_RequiredLevel; }
    bool OnIsTrue() const override
    {
        const UnitInventoryItem* card = FindCard(m_HeroUnit.GetGuid());
        return card && card->IsUnlocked() && card->GetLevel() >= m_RequiredLevel;
    }
};

/// No piece of gear is above that level.
class ConditionNoEquipmentUpgraded final : public Condition {
    DESCRIBED(ConditionNoEquipmentUpgraded, Condition)
    FIELD(int, L) = 0;
    const CharacterInventoryService* m_Gear = nullptr;

    void OnGameContexts(IContext& context) override
    {
        m_Gear = context.Services().Require<CharacterInventoryService>();
    }
    bool OnIsTrue() const override
    {
        return std::ranges::all_of(AllEquipmentSlots,
            [this](EquipmentSlotType slot) { return m_Gear->GetEquipmentLevel(slot) <= L; });
    }
};

} // namespace Corvane
