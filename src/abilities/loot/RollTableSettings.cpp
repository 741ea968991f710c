#include "abilities/loot/RollTableSettings.h"

#include "abilities/loot/TableRoll.h"
#include "inventory/IInventoryController.h"
#include "inventory/items/CurrencyCollections.h"
#include "settings/CheckedClass.h"
#include "settings/CheckedNumbers.h"
#include "settings/SettingsManager.h"

#include <algorithm>

namespace Corvane {

namespace {

const CheckedNumbers<RollTableSetting> Signed(
    NumberRange::AnySign, {"m_AddToPlayerLevel", "m_AddToProgressLevel"});
const NeededMembers<RollTableSetting> Needed{"m_Groups"};
const NeededMembers<GuaranteedItemRollSetup> NeededInSlots{"PossibleItems"};
const CheckedClass<RollGroup> Checked([](const RollGroup& group) {
    const ItemsRollSetup& others = group.m_GenericItems;
    const bool isCounted
        = !others.RollCount.empty() || others.AmountMathType != ItemAmountCalculationType::UseAmount;
    if (others.Items.empty() && (isCounted || group.m_GuaranteedItems.empty()))
        return Mistakes{"has no Items to draw from in its m_GenericItems"};
    if (!others.Items.empty() && !isCounted)
        return Mistakes{"has Items in its m_GenericItems, but no RollCount"};
    return Mistakes();
});

// Both answer the least and the most.

eng::Int2 AmountOf(ItemAmountCalculationType type, eng::Int2 values, int progressLevel)
{
    return RollTableMath::CalculateAmount(type, values, progressLevel);
}

eng::Int2 ItemsOf(const ItemsRollSetup& setup, int progressLevel)
{
    if (setup.AmountMathType != ItemAmountCalculationType::UseAmount)
        return AmountOf(setup.AmountMathType, setup.AmountMathValues, progressLevel);
    if (setup.RollCount.empty())
        return {0, 0};
    const auto [least, most] = std::ranges::minmax(setup.RollCount, {}, &ItemRollCountProbability::Count);
    return {least.Count, most.Count};
}

/// What tells of all these together; none for a single one, or where nothing does.
const CurrencyMix* MixOf(const std::vector<ItemRoll>& items)
{
    if (items.size() < 2)
        return nullptr;
    const std::vector<CurrencyMix>& mixes = SettingsManager::Get<CurrencySettingsCollection>()->Mixes;
    const auto mix = std::ranges::find_if(mixes, [&items](const CurrencyMix& known) {
        return std::ranges::all_of(items, [&known](const ItemRoll& roll) {
            return std::ranges::find(known.Items, roll.Item) != known.Items.end();
        });
    });
    return mix == mixes.end() ? nullptr : &*mix;
}

/// The rows of a preview; those of one group are joined.
class PreviewRows {
public:
    void Add(const ItemRoll& roll, eng::Int2 count)
    {
        if (const auto* group = GroupOf(roll)) {
            RewardItemPreview& row = RowOf(roll.Group.GetGuid());
            row.ItemIcon = group->GetIcon();
            row.Rarity = group->GetRarity();
            row.ItemTooltip = group->GetTooltip();
            row.ItemCount += count.y;
            row.Least += count.x;
        } else if (!roll.Item.IsEmpty()) {
            const IItemSettings& item = *roll.Item;
            const auto* description = dynamic_cast<const IItemDescription*>(&item);
            Rows.push_back({item.ItemIcon(), item.GetItemRarity(), count.y,
                description ? description->GetDescription() : std::string(), count.x});
            m_Groups.emplace_back();
        }
    }
    void AddOneOf(const std::vector<ItemRoll>& items, eng::Int2 count)
    {
        if (items.empty())
            return;
        Add(items.front(), count);
        if (const CurrencyMix* mix = MixOf(items)) {
            Rows.back().ItemIcon = mix->Icon;
            Rows.back().ItemTooltip = mix->TooltipText.GetTranslation();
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

eng::Int2 RollTableSetting::GetItemCount() const
{
    eng::Int2 count(0);
    for (const RollGroup& group : m_Groups) {
        for (const GuaranteedItemRollSetup& slot : group.m_GuaranteedItems)
            count += slot.Amount;
        const ItemsRollSetup& others = group.m_GenericItems;
        if (others.RollCount.empty() || others.Items.empty())
            continue;
        const auto least = [](const ItemRoll& item) { return item.Amount.x; };
        const auto most = [](const ItemRoll& item) { return item.Amount.y; };
        const auto [fewest, greatest]
            = std::ranges::minmax(others.RollCount, {}, &ItemRollCountProbability::Count);
        count.x += fewest.Count * least(std::ranges::min(others.Items, {}, least));
        count.y += greatest.Count * most(std::ranges::max(others.Items, {}, most));
    }
    return count;
}

RewardPreview RollTableSetting::GetRewardPreview(const TableRoll& roll) const
{
    const int level = roll.ProgressLevel + m_AddToProgressLevel;
    const auto canCome = [&roll](const ItemRoll& item) {
        return !item.Group.IsEmpty() || roll.WeightOf(item.Item, item.Weight) > 0;
    };
    PreviewRows preview;
    for (const ItemSettingsID& item : m_RewardsVisual) {
        ItemRoll shown;
        shown.Item = item;
        preview.Add(shown, eng::Int2(0));
    }
    if (!m_RewardsVisual.empty())
        return preview.Rows;
    for (const RollGroup& group : m_Groups) {
        for (const GuaranteedItemRollSetup& slot : group.m_GuaranteedItems) {
            std::vector<ItemRoll> items;
            std::ranges::copy_if(slot.PossibleItems, std::back_inserter(items), canCome);
            preview.AddOneOf(items, AmountOf(slot.MathType, slot.Amount, level));
        }
        const auto first = std::ranges::find_if(group.m_GenericItems.Items, PreviewRows::IsGroup);
        if (first != group.m_GenericItems.Items.end())
            preview.Add(*first,
                AmountOf(first->MathType, first->Amount, level) * ItemsOf(group.m_GenericItems, level));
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
