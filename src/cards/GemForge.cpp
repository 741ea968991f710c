#include "cards/GemForge.h"

#include "cards/CardMessages.h"
#include "cards/CharacterEquipData.h"
#include "cards/CharacterInventoryService.h"
#include "cards/estimates/BestGems.h"
#include "cards/gems/JewelerSetting.h"
#include "engine/data/Random.h"
#include "framework/IContext.h"
#include "inventory/Exchange.h"
#include "inventory/GameRaritySetting.h"
#include "inventory/IInventoryController.h"
#include "inventory/items/GemInventory.h"
#include "quests/IUserLevelService.h"

#include <algorithm>

namespace Corvane {

namespace {

constexpr size_t GemsPerBetterOne = 5;
const InventorySource Jeweler("generator", "jeweler");

} // namespace

GemForge::GemForge(IContext& context)
    : m_Context(context)
    , m_Inventory(context.Service<IInventoryController>())
    , m_CharacterEquipData(*context.UserData().Require<CharacterEquipData>())
    , m_Settings(*context.Settings().Require<JewelerSetting>())
{
}

// --- which gems

const GemInventoryItem* GemForge::FindLoose(int uid) const
{
    const auto* gem = dynamic_cast<const GemInventoryItem*>(m_Inventory.GetItem(uid).get());
    return gem && !gem->IsLocked() && !m_CharacterEquipData.IsGemEquippedInAnySet(uid) ? gem : nullptr;
}

GemForge::Gems GemForge::GetMeltableGems() const
{
    Gems gems;
    for (const ItemPointer& item : m_Inventory.GetItems(ItemCategory::Gem))
        if (const auto* gem = dynamic_cast<const GemInventoryItem*>(item.get());
            gem && gem->GetRarity() != m_Settings.RarityImposible)
            gems.push_back(gem);
    std::ranges::sort(gems, [](const auto* a, const auto* b) { return *a < *b; });
    return gems;
}

GemForge::Gems GemForge::GetLooseGems(EquipmentSlotType slot) const
{
    Gems gems = GetMeltableGems();
    std::erase_if(gems,
        [&](const GemInventoryItem* gem) { return gem->GetEquipSlot() != slot || !IsLoose(gem->ItemUID()); });
    return gems;
}

RaritySettingId GemForge::NextRarity(const RaritySettingId& rarity)
{
    const auto* setting = dynamic_cast<const GameRaritySetting*>(rarity.GetSettings());
    return setting && !setting->NextRarityId.IsEmpty() ? setting->NextRarityId : rarity;
}

ItemSettingsID GemForge::FindKind(const Wanted& wanted) const
{
    const int level = m_Context.Service<IUserLevelService>().GetLevel();
    auto kinds = m_Context.Settings().Require<GemSettingCollection>()->GetAllSettingIds();
    eng::StrongRandom random; // nobody shall foresee it
    random.shuffle(kinds);
    for (const GemSettingId& kind : kinds) {
        if (kind.GetGuid() == wanted.NotThis.GetGuid() || !kind->IsItemAvailable(level))
            continue;
        const auto info = std::ranges::find(kind->m_RI, wanted.Rarity, &GemRarityInfo::RId);
        if (info != kind->m_RI.end() && info->EFR
            && (info->AllEquipSlots || std::ranges::count(info->AvailableSlots, wanted.Slot) > 0))
            return ItemSettingsID(kind.GetGuid());
    }
    eng::logError(
        "no kind of gem fits " + eng::nameOf(wanted.Slot) + " in rarity " + wanted.Rarity.ToString());
    return {};
}

// --- melting

std::optional<RewardInfo> GemForge::Melt(
    const std::vector<int>& uids, const Wanted& wanted, const ItemList& price)
{
    const ItemSettingsID kind = FindKind(wanted);
    if (kind.IsEmpty())
        return std::nullopt;
    const auto reward = Exchange(m_Context, price, {{kind, 1, wanted.Rarity}}, Jeweler);
    if (!reward)
        return std::nullopt;
    for (const int uid : uids)
        m_Inventory.Consume(uid, 1, Jeweler);
    if (const ItemPointer item = m_Inventory.GetItem(reward->GetFirstRewardUid())) {
        dynamic_cast<GemInventoryItem&>(*item).SetSlotType(wanted.Slot);
        m_Inventory.ItemChanged(*item);
    }
    return reward;
}

std::vector<GemForge::Gems> GemForge::GetCombinableGems() const
{
    const std::vector<GemMove>& better = m_Context.Service<BestGems>().Plan();
    std::vector<Gems> groups;
    for (const EquipmentSlotType slot : AllEquipmentSlots) {
        Gems gems = GetLooseGems(slot);
        std::erase_if(gems, [&](const GemInventoryItem* gem) {
            return std::ranges::count(better, gem->ItemUID(), &GemMove::Gem) > 0;
        });
        for (auto begin = gems.begin(), end = begin; begin != gems.end(); begin = end) {
            end = std::find_if(begin, gems.end(),
                [&](const GemInventoryItem* gem) { return gem->GetRarity() != (*begin)->GetRarity(); });
            if (static_cast<size_t>(end - begin) >= GemsPerBetterOne)
                groups.emplace_back(begin, end);
        }
    }
    return groups;
}

size_t GemForge::CountMelted(const Gems& group)
{
    return group.size() - group.size() % GemsPerBetterOne;
}

RewardInfo GemForge::CombineAllGems()
{
    RewardInfo sum;
    for (const Gems& group : GetCombinableGems()) {
        const Wanted wanted{NextRarity(group.front()->GetRarity()), group.front()->GetEquipSlot(), {}};
        std::vector<int> uids;
        for (const GemInventoryItem* gem : group)
            uids.push_back(gem->ItemUID());
        for (size_t i = 0; i < CountMelted(group); i += GemsPerBetterOne) {
            const auto five = uids.begin() + static_cast<ptrdiff_t>(i);
            if (const auto reward = Melt({five, five + GemsPerBetterOne}, wanted, {})) {
                sum.AddMerge(*reward);
                Messages::Publish(CardMessages::COMBINE_GEM, wanted.Rarity, wanted.Slot);
            }
        }
    }
    Sort(sum);
    return sum;
}

/// As gems are sorted everywhere.
void GemForge::Sort(RewardInfo& gems) const
{
    std::vector<std::pair<const GemInventoryItem*, InventoryItemCreateData>> sorted;
    for (size_t i = 0; i < gems.Rewards.size(); ++i)
        sorted.emplace_back(
            dynamic_cast<const GemInventoryItem*>(m_Inventory.GetItem(gems.RewardInventoryUids[i]).get()),
            gems.Rewards[i]);
    std::ranges::sort(sorted, [](const auto& a, const auto& b) { return *a.first < *b.first; });
    for (size_t i = 0; i < sorted.size(); ++i) {
        gems.RewardInventoryUids[i] = sorted[i].first->ItemUID();
        gems.Rewards[i] = sorted[i].second;
    }
}

std::optional<InventoryItemCreateData> GemForge::GetRefineCost(int uid) const
{
    if (const GemInventoryItem* gem = FindLoose(uid))
        for (const GemRefineCost& cost : m_Settings.RefineCosts)
            if (cost.Rarity == gem->GetRarity())
                return cost.Cost;
    return std::nullopt;
}

std::optional<RewardInfo> GemForge::RefineGem(int uid)
{
    const auto cost = GetRefineCost(uid);
    if (!cost)
        return std::nullopt;
    const GemInventoryItem& gem = *FindLoose(uid);
    return Melt({uid}, {gem.GetRarity(), gem.GetEquipSlot(), gem.GetSettingsID()}, {*cost});
}

float GemForge::GetJewelerySuccessRate(size_t gemCount)
{
    constexpr float Rates[] = {0, 0, 0.3f, 0.5f, 0.75f, 1};
    return gemCount < std::size(Rates) ? Rates[gemCount] : 0;
}

GemForge::Attempt GemForge::JeweleryCombineGems(const std::vector<int>& uids)
{
    const GemInventoryItem* first = uids.empty() ? nullptr : FindLoose(uids.front());
    if (!first || GetJewelerySuccessRate(uids.size()) == 0
        || !std::ranges::all_of(uids, [this](int uid) { return FindLoose(uid) != nullptr; }))
        return {};
    eng::StrongRandom random;
    if (random.share() >= static_cast<double>(GetJewelerySuccessRate(uids.size()))) {
        for (const int uid : uids)
            m_Inventory.Consume(uid, 1, Jeweler);
        return {};
    }
    const Wanted wanted{NextRarity(first->GetRarity()), first->GetEquipSlot(), {}};
    const auto reward = Melt(uids, wanted, {});
    if (!reward)
        return {};
    auto& better = dynamic_cast<GemInventoryItem&>(*m_Inventory.GetItem(reward->GetFirstRewardUid()));
    constexpr double KeepsItsSlot = 0.9;
    if (random.share() >= KeepsItsSlot)
        better.SetRandomSlotTypeExclude(wanted.Slot);
    m_Inventory.ItemChanged(better);
    Messages::Publish(CardMessages::COMBINE_GEM, wanted.Rarity, better.GetEquipSlot());
    return {true, *reward};
}

} // namespace Corvane
