#include "abilities/loot/RollTableSettings.h"

#include "abilities/loot/TableRoll.h"
#include "inventory/IInventoryController.h"

#include <algorithm>

namespace Corvane {

namespace {

int MostOf(ItemAmountCalculationType type, eng::Int2 values, int progressLevel)
{
    return RollTableMath::CalculateAmount(type, values, progressLevel).y;
}

int MostItems(const ItemsRollSetup& setup, int progressLevel)
{
    if (setup.AmountMathType != ItemAmountCalculationType::UseAmount)
        return MostOf(setup.AmountMathType, setup.AmountMathValues, progressLevel);
    int most = 0;
    for (const ItemRollCountProbability& count : setup.RollCount)
        most = std::max(most, count.Count);
    return most;
}

/// The rows of a preview; those of one group are joined.
class PreviewRows {
public:
    void Add(const ItemRoll& roll, int count)
    {
        if (const auto* group = GroupOf(roll)) {
            RewardItemPreview& row = RowOf(roll.Group.GetGuid());
            row.ItemIcon = group->GetIcon();
            row.Rarity = group->GetRarity();
            row.ItemTooltip = group->GetTooltip();
            row.ItemCount += count;
        } else if (!roll.Item.IsEmpty()) {
            const IItemSettings& item = *roll.Item.operator->();
            const auto* description = dynamic_cast<const IItemDescription*>(&item);
            Rows.push_back({item.ItemIcon(), item.GetItemRarity(), count,
                description ? description->GetDescription() : std::string()});
            m_Groups.emplace_back();
        }
    }
    static bool IsGroup(const ItemRoll& roll) { return GroupOf(roll) != nullptr; }

    RewardPreview Rows;

private:
    static const IGroupCollectionIcon* GroupOf(const ItemRoll& roll)
    {
        return roll.Group.IsEmpty() ? nullptr
                                    : dynamic_cast<const IGroupCollectionIcon*>(roll.Group.GetSettings());
    }
    RewardItemPreview& RowOf(const eng::Guid& group)
    {
        const auto known = std::ranges::find(m_Groups, group);
        const auto place = static_cast<size_t>(known - m_Groups.begin());
        if (known == m_Groups.end()) {
            m_Groups.push_back(group);
            Rows.emplace_back();
        }
        return Rows[place];
    }

    std::vector<eng::Guid> m_Groups; // of each row; empty for a single item
};

} // namespace

void RollTableSetting::RollItems(const TableRoll& roll, ItemList& results) const
{
    TableRoll shifted = roll;
    shifted.PlayerLevel += m_AddToPlayerLevel;
    shifted.ProgressLevel += m_AddToProgressLevel;
    for (const RollGroup& group : m_Groups)
        shifted.RollItemsFromGroup(group, results);
    if (roll.MergeResults.value_or(m_MergeStackableItems))
        MergeStackableItems(results);
}

RewardPreview RollTableSetting::GetRewardPreview(int progressLevel) const
{
    const int level = progressLevel + m_AddToProgressLevel;
    PreviewRows preview;
    for (const RollGroup& group : m_Groups) {
        for (const GuaranteedItemRollSetup& slot : group.m_GuaranteedItems)
            if (!slot.PossibleItems.empty())
                preview.Add(slot.PossibleItems.front(), MostOf(slot.MathType, slot.Amount, level));
        const auto first = std::ranges::find_if(group.m_GenericItems.Items, PreviewRows::IsGroup);
        if (first != group.m_GenericItems.Items.end())
            preview.Add(*first,
                MostOf(first->MathType, first->Amount, level) * MostItems(group.m_GenericItems, level));
    }
    return preview.Rows;
}

void RollTableUnownedItemsSetting::RollItems(const TableRoll& roll, ItemList& results) const
{
    TableRoll unowned = roll;
    unowned.Weight = [&roll](const ItemSettingsID& item, double weight) {
        return roll.Inventory.HasEnoughItems({{item}}) ? 0 : weight;
    };
    ItemList rolled;
    RollTableSetting::RollItems(unowned, rolled);
    if (rolled.empty() && m_FallbackItem)
        rolled.push_back(*m_FallbackItem);
    results.insert(results.end(), rolled.begin(), rolled.end());
}

} // namespace Corvane
