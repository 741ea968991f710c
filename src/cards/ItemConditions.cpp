#include "cards/BaseUnitSetting.h"
#include "cards/CardUpgradeService.h"
#include "cards/CharacterInventoryService.h"
#include "cards/IUnitGateCondition.h"
#include "framework/Condition.h"
#include "framework/ConditionCompare.h"
#include "inventory/items/UnitInventory.h"
#include "settings/CheckedClass.h"

// What settings can ask of the things that the player owns.
namespace Corvane {

namespace {

ItemPointer Find(const IContext& context, const ItemSettingsID& item)
{
    return context.Service<IInventoryController>().GetFirstItemByID(item);
}

/// None without one.
std::shared_ptr<const UnitInventoryItem> FindCard(const IContext& context, const eng::Guid& unit)
{
    return std::dynamic_pointer_cast<const UnitInventoryItem>(Find(context, ItemSettingsID(unit)));
}

/// A mistake where no level that the unit can have will do.
Mistakes NeverHolds(const UnitSettingId& unit, const std::function<bool(int)>& holds)
{
    const int highest = unit.IsValid() ? std::max(1, static_cast<int>(unit->m_UpgradePriceData.size())) : 0;
    for (int level = 0; level <= highest; ++level)
        if (holds(level) || highest == 0)
            return {};
    return {"never holds: " + unit.ToString() + " rises to level " + std::to_string(highest)};
}

} // namespace

class ConditionUserHasItem final : public Condition {
    DESCRIBED(ConditionUserHasItem, Condition)
    FIELD(bool, m_OnlyHasItem) = false; // any number will do, even a stack of 0
    FIELD(ItemSettingsID, m_Item);
    FIELD(ConditionCompare, m_Compare) = ConditionCompare::Equal;
    FIELD(int, m_ItemCount) = 0;

    bool Holds(const IContext& context) const override
    {
        const ItemPointer item = Find(context, m_Item);
        return item && (m_OnlyHasItem || Compare(m_Compare, item->GetCount(), m_ItemCount));
    }
};

class ConditionUserDoesNotHaveItem final : public Condition {
    DESCRIBED(ConditionUserDoesNotHaveItem, Condition)
    FIELD(ItemSettingsID, m_Item);

    bool Holds(const IContext& context) const override
    {
        const ItemPointer item = Find(context, m_Item);
        return !item || item->GetCount() == 0;
    }
};

/// The level of a unit's card; 0 without one.
class ConditionUnitLevel final : public Condition {
    DESCRIBED(ConditionUnitLevel, Condition)
    FIELD(UnitSettingId, m_UnitId);
    FIELD(ConditionCompare, m_Compare, eng::storedAs("C")) = ConditionCompare::Bigger;
    FIELD(int, m_Level, eng::storedAs("L")) = 0;

    bool Holds(const IContext& context) const override
    {
        const auto card = FindCard(context, m_UnitId.GetGuid());
        return Compare(m_Compare, card ? card->GetLevel() : 0, m_Level);
    }

public:
    static Mistakes Check(const ConditionUnitLevel& condition)
    {
        return NeverHolds(condition.m_UnitId,
            [&](int level) { return Compare(condition.m_Compare, level, condition.m_Level); });
    }
};

/// Whether cards can still rise for that dust.
class ConditionDustIsOfUse final : public Condition {
    DESCRIBED(ConditionDustIsOfUse, Condition)
    FIELD(ItemSettingsID, m_Dust);

    bool Holds(const IContext& context) const override
    {
        return context.Service<CardUpgradeService>().IsOfUse(m_Dust);
    }
};

/// Whether cards of a unit are of any use: false at its highest level. Without a unit: those of any.
class ConditionUnitCanRise final : public Condition {
    DESCRIBED(ConditionUnitCanRise, Condition)
    FIELD(UnitSettingId, m_UnitId);
    FIELD(bool, m_CanRise) = true;

    bool Holds(const IContext& context) const override
    {
        const auto canRise = [&](const UnitSettingId& unit) {
            const auto card = FindCard(context, unit.GetGuid());
            return !(card && unit->ReachedMaxLevel(card->GetLevel()));
        };
        const bool rises = m_UnitId.IsEmpty()
            ? std::ranges::any_of(context.Settings<UnitsSettingCollection>().GetAllSettingIds(), canRise)
            : canRise(m_UnitId);
        return rises == m_CanRise;
    }
};

/// Whether the player has unlocked a unit.
class ConditionUnitAvailable final : public Condition {
    DESCRIBED(ConditionUnitAvailable, Condition)
    FIELD(ItemSettingsID, m_Card, eng::storedAs("I"));
    FIELD(bool, m_IsAvailable, eng::storedAs("A")) = true;

    bool Holds(const IContext& context) const override
    {
        const auto card = FindCard(context, m_Card.GetGuid());
        return (card && card->IsUnlocked()) == m_IsAvailable;
    }
};

/// The card of a unit is unlocked and has that level. On a bonus card it also opens the card's upgrades.
class ConditionHeroCardLevel final : public Condition, public IUnitGateCondition {
    DESCRIBED(ConditionHeroCardLevel, Condition)
    FIELD(UnitSettingId, m_HeroUnit);
    FIELD(int, m_RequiredLevel) = 1;

    const UnitSettingId& GetRequiredUnit() const override { return m_HeroUnit; }
    int GetRequiredLevel() const override { return m_RequiredLevel; }
    bool Holds(const IContext& context) const override
    {
        const auto card = FindCard(context, m_HeroUnit.GetGuid());
        return card && card->IsUnlocked() && card->GetLevel() >= m_RequiredLevel;
    }

public:
    static Mistakes Check(const ConditionHeroCardLevel& condition)
    {
        return NeverHolds(
            condition.m_HeroUnit, [&](int level) { return level >= condition.m_RequiredLevel; });
    }
};

/// No piece of gear is above that level.
class ConditionNoEquipmentUpgraded final : public Condition {
    DESCRIBED(ConditionNoEquipmentUpgraded, Condition)
    FIELD(int, m_Level, eng::storedAs("L")) = 0;

    bool Holds(const IContext& context) const override
    {
        const auto& gear = context.Service<CharacterInventoryService>();
        return std::ranges::all_of(AllEquipmentSlots,
            [&](EquipmentSlotType slot) { return gear.GetEquipmentLevel(slot) <= m_Level; });
    }
};

namespace {

const CheckedClass<ConditionUnitLevel> CheckedLevel(&ConditionUnitLevel::Check);
const CheckedClass<ConditionHeroCardLevel> CheckedGate(&ConditionHeroCardLevel::Check);

} // namespace

} // namespace Corvane
