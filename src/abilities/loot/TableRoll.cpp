#include "abilities/loot/TableRoll.h"

#include "engine/base/Log.h"
#include "engine/data/Weighted.h"
#include "inventory/IInventoryController.h"

#include <algorithm>

namespace Corvane {

namespace {

int AnyOf(ItemAmountCalculationType type, eng::Int2 values, int progressLevel)
{
    const eng::Int2 amount = RollTableMath::CalculateAmount(type, values, progressLevel);
    return eng::sharedRandom().range(std::min(amount.x, amount.y), std::max(amount.x, amount.y) + 1);
}

/// Calls for the entry's item, or for each of its group.
template <class Call> void ForEachItem(const ItemRoll& roll, Call&& call)
{
    if (roll.Group.IsEmpty())
        return call(roll.Item);
    const BaseSettingsCollection& group = *roll.Group;
    for (size_t i = 0; i < group.GetChildCount(); ++i)
        if (const auto* item = dynamic_cast<const IItemSettings*>(&group.GetChild(i)))
            call(ItemSettingsID(*item));
}

/// What one part of a table can give, by rarity: first a rarity is drawn, then one of its items.
class Candidates {
public:
    Candidates(const CommonRollRulesSetting& rules, const TableRoll& roll, const std::vector<ItemRoll>& items)
        : m_Roll(roll)
    {
        for (const RarityOccurence& rarity : rules.Rarities)
            if (rules.RarityRules.IsEmpty()
                || roll.PlayerLevel >= rules.RarityRules->GetUnlockLevel(rarity.Rarity))
                m_Rarities.push_back({rarity.Rarity, rarity.CalculateWeight(roll.ProgressLevel)});
        Fill(items);
        if (std::ranges::any_of(m_Rarities, [](const Entry& entry) { return entry.Items.count() > 0; }))
            return;
        m_Rarities.clear();
        m_Rarities.push_back({rules.FallbackRarity, 1});
        Fill(items);
    }

    struct Pick {
        const ItemRoll* Roll;
        InventoryItemCreateData Item;
    };
    /// None when nothing is left. It can be drawn again.
    std::optional<Pick> Draw()
    {
        eng::Weighted<Entry*> rarities;
        for (Entry& entry : m_Rarities)
            if (entry.Items.count() > 0)
                rarities.add(&entry, entry.Weight);
        Entry* const* drawn = rarities.pick();
        if (!drawn)
            return {};
        m_Last = *drawn;
        m_LastItem = *m_Last->Items.pick();
        Pick pick{m_LastItem.Roll, {m_LastItem.Item, 1, m_Last->Rarity}};
        if (!pick.Item.IsRarityItem())
            pick.Item.Rid = {};
        return pick;
    }
    void RemoveLast() { m_Last->Items.remove(m_LastItem); }

private:
    struct Candidate {
        const ItemRoll* Roll = nullptr;
        ItemSettingsID Item;
        bool operator==(const Candidate&) const = default;
    };
    struct Entry {
        RaritySettingId Rarity;
        double Weight;
        eng::Weighted<Candidate> Items{};
    };

    void Fill(const std::vector<ItemRoll>& items)
    {
        for (const ItemRoll& roll : items)
            ForEachItem(roll, [&](const ItemSettingsID& item) { Add(roll, item); });
    }

    void Add(const ItemRoll& roll, const ItemSettingsID& item)
    {
        const IItemSettings& settings = *item;
        const auto* available = dynamic_cast<const IItemAvailable*>(&settings);
        if (available && !available->IsItemAvailable(m_Roll.PlayerLevel))
            return;
        const double weight = m_Roll.WeightOf(item, roll.Weight);
        const auto* byRarity = dynamic_cast<const IRarityItemSetting*>(&settings);
        const auto supported = byRarity ? byRarity->GetSupportedRarities() : std::vector<RaritySettingId>();
        for (Entry& entry : m_Rarities)
            if (!byRarity || std::ranges::count(supported, entry.Rarity) > 0)
                entry.Items.add({&roll, item}, weight);
    }

    const TableRoll& m_Roll;
    std::vector<Entry> m_Rarities;
    Entry* m_Last = nullptr;
    Candidate m_LastItem;
};

void RollGuaranteed(const RollGroup& group, const TableRoll& roll, ItemList& results)
{
    for (const GuaranteedItemRollSetup& setup : group.m_GuaranteedItems) {
        auto pick = Candidates(*group.m_CommonRules, roll, setup.PossibleItems).Draw();
        if (!pick) {
            eng::logWarning("none of the guaranteed items can be given: " + roll.Table.ToString());
            continue;
        }
        pick->Item.Count = AnyOf(setup.MathType, setup.Amount, roll.ProgressLevel);
        results.push_back(pick->Item);
    }
}

int RollCount(const ItemsRollSetup& setup, const TableRoll& roll)
{
    if (roll.Count)
        return *roll.Count;
    if (setup.AmountMathType != ItemAmountCalculationType::UseAmount)
        return AnyOf(setup.AmountMathType, setup.AmountMathValues, roll.ProgressLevel);
    eng::Weighted<int> counts;
    for (const ItemRollCountProbability& count : setup.RollCount)
        counts.add(count.Count, count.Weight);
    const int* count = counts.pick();
    return count ? *count : 0;
}

void RollGeneric(const RollGroup& group, const TableRoll& roll, ItemList& results)
{
    if (group.m_GenericItems.Items.empty())
        return;
    constexpr int MostDraws = 17; // for one that isn't a repeat
    Candidates candidates(*group.m_CommonRules, roll, group.m_GenericItems.Items);
    ItemList drawn;
    const auto isRepeat = [&drawn](const InventoryItemCreateData& item) {
        return std::ranges::any_of(
            drawn, [&](const auto& other) { return other.Sid == item.Sid && other.Rid == item.Rid; });
    };
    for (int left = RollCount(group.m_GenericItems, roll); left > 0; --left) {
        auto pick = candidates.Draw();
        if (group.m_RollUniqueItems == RollUniqueType::TestSearchFast)
            for (int draws = 1; pick && draws < MostDraws && isRepeat(pick->Item); ++draws)
                pick = candidates.Draw();
        if (!pick)
            return;
        if (group.m_RollUniqueItems == RollUniqueType::TrueUniqueSlow)
            candidates.RemoveLast();
        drawn.push_back(pick->Item);
        pick->Item.Count = AnyOf(pick->Roll->MathType, pick->Roll->Amount, roll.ProgressLevel);
        results.push_back(pick->Item);
    }
}

} // namespace

void TableRoll::RollItemsFromGroup(const RollGroup& group, ItemList& results) const
{
    if (group.m_GuaranteedFirst)
        RollGuaranteed(group, *this, results);
    RollGeneric(group, *this, results);
    if (!group.m_GuaranteedFirst)
        RollGuaranteed(group, *this, results);
}

} // namespace Corvane
