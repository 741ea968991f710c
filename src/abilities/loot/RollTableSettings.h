#pragma once

#include "abilities/loot/RollTableMath.h"
#include "inventory/InventoryIds.h"
#include "inventory/InventoryItemCreateData.h"

namespace Corvane {

struct TableRoll;

/// A whole list of items, as all cards of units.
using ItemGroupSettingsID = SettingsID<BaseSettingsCollection>;

// --- rules that tables share

struct RarityUnlock {
    DESCRIBED(RarityUnlock)
    FIELD(RaritySettingId, Rarity);
    FIELD(int, UnlockLvl) = 0; // of the player
};

/// From which level on each rarity can drop; one that isn't listed always can.
class RarityRuleSetting final : public SettingObject {
    DESCRIBED(RarityRuleSetting, SettingObject)
public:
    FIELD(std::vector<RarityUnlock>, UnlockRules);

    int GetUnlockLevel(const RaritySettingId& rarity) const
    {
        for (const RarityUnlock& rule : UnlockRules)
            if (rule.Rarity == rarity)
                return rule.UnlockLvl;
        return 0;
    }
};
using RarityRuleSettingId = SettingsID<RarityRuleSetting>;

/// How often a rarity is drawn: by its weight, or by a formula.
struct RarityOccurence {
    DESCRIBED(RarityOccurence)
    FIELD(RaritySettingId, Rarity);
    FIELD(ItemAmountCalculationType, AmountType) = ItemAmountCalculationType::UseAmount;
    FIELD(eng::Int2, Values) { 0 };
    FIELD(double, Weight) = 1;

    double CalculateWeight(int progressLevel) const
    {
        return AmountType == ItemAmountCalculationType::UseAmount
            ? Weight
            : RollTableMath::CalculateWeight(AmountType, Values, progressLevel);
    }
};

class CommonRollRulesSetting final : public SettingObject {
    DESCRIBED(CommonRollRulesSetting, SettingObject)
public:
    FIELD(RarityRuleSettingId, RarityRules);
    FIELD(RaritySettingId, FallbackRarity); // where none of the others can be
    // by design: only of jewels; all else comes as often as its own Weight says
    FIELD(std::vector<RarityOccurence>, Rarities);
};
using CommonRollRulesSettingId = SettingsID<CommonRollRulesSetting>;

// --- what a table can give

struct ItemRoll {
    DESCRIBED(ItemRoll)
    FIELD(ItemSettingsID, Item); // what comes
    FIELD(ItemGroupSettingsID, Group); // or all of these, each with this weight
    FIELD(double, Weight) = 1;
    FIELD(ItemAmountCalculationType, MathType) = ItemAmountCalculationType::UseAmount;
    FIELD(eng::Int2, Amount) { 1 };
};

struct ItemRollCountProbability {
    DESCRIBED(ItemRollCountProbability)
    FIELD(int, Count) = 1;
    FIELD(int, Weight) = 1;
};

/// A number of items out of many.
struct ItemsRollSetup {
    DESCRIBED(ItemsRollSetup)
    FIELD(std::vector<ItemRollCountProbability>, RollCount);
    FIELD(ItemAmountCalculationType, AmountMathType)
        = ItemAmountCalculationType::UseAmount; // or by a formula
    FIELD(eng::Int2, AmountMathValues) { 0 };
    FIELD(std::vector<ItemRoll>, Items);
};

/// Exactly one item, in this amount.
struct GuaranteedItemRollSetup {
    DESCRIBED(GuaranteedItemRollSetup)
    FIELD(std::vector<ItemRoll>, PossibleItems); // their own amounts don't count
    FIELD(ItemAmountCalculationType, MathType) = ItemAmountCalculationType::UseAmount;
    FIELD(eng::Int2, Amount) { 1 };
};

ENUMERATION(RollUniqueType, None, TestSearchFast, // repeats are rare
    TrueUniqueSlow) // there are none

struct RollGroup {
    DESCRIBED(RollGroup)
    FIELD(CommonRollRulesSettingId, m_CommonRules);
    FIELD(RollUniqueType, m_RollUniqueItems) = RollUniqueType::TestSearchFast;
    FIELD(ItemsRollSetup, m_GenericItems);
    FIELD(std::vector<GuaranteedItemRollSetup>, m_GuaranteedItems);
    FIELD(bool, m_GuaranteedFirst) = false; // else they come behind the others
};

// --- tables

/// One line of what players are told before they open something.
struct RewardItemPreview {
    eng::AssetAddress ItemIcon;
    RaritySettingId Rarity;
    int ItemCount = 0; // at most
    std::string ItemTooltip;
    int Least = 0;
};
using RewardPreview = std::vector<RewardItemPreview>;

/// A table that loot is drawn from: chests, battles and events have theirs. The RollTableService rolls it.
class RollTableSetting : public SettingObject {
    DESCRIBED(RollTableSetting, SettingObject)
public:
    FIELD(std::vector<RollGroup>, m_Groups); // one after the other
    FIELD(int, m_AddToPlayerLevel) = 0; // for this table the player counts as so much further
    FIELD(int, m_AddToProgressLevel) = 0;
    FIELD(bool, m_MergeStackableItems) = true; // equal things become one entry
    FIELD(std::vector<ItemSettingsID>, m_RewardsVisual); // what previews show of one with too many things

    /// Adds what it gives to the results. Equal things in them become one, also those that were there.
    virtual void RollItems(const TableRoll& roll, ItemList& results) const;
    eng::Int2 GetItemCount() const; // the fewest and the most pieces; amounts count as they are authored
    RewardPreview GetRewardPreview(const TableRoll& roll) const; // what can't come now isn't in it
};

/// Leaves out cards of units that the player hasn't unlocked.
class RollTableRemovesLockedUnits final : public RollTableSetting {
    DESCRIBED(RollTableRemovesLockedUnits, RollTableSetting)
};

/// Only ever gives what the player doesn't own.
class RollTableUnownedItemsSetting final : public RollTableSetting {
    DESCRIBED(RollTableUnownedItemsSetting, RollTableSetting)
public:
    FIELD(std::optional<InventoryItemCreateData>, m_FallbackItem); // once all is owned

    void RollItems(const TableRoll& roll, ItemList& results) const override;
};

class RollTableSettingCollection final : public SettingsCollection<RollTableSetting> {
    DESCRIBED(RollTableSettingCollection, SettingsCollection<RollTableSetting>)
};
class CommonRollRulesSettingCollection final : public SettingsCollection<CommonRollRulesSetting> {
    DESCRIBED(CommonRollRulesSettingCollection, SettingsCollection<CommonRollRulesSetting>)
};
class RarityRuleSettingCollection final : public SettingsCollection<RarityRuleSetting> {
    DESCRIBED(RarityRuleSettingCollection, SettingsCollection<RarityRuleSetting>)
};

} // namespace Corvane
