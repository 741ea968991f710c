/*
 * Works out what the empire's settings don't store outright: the top rewards, the entrance cost of
 * each stage and the multiplier of a rarity. Stage numbers count from 0, and one outside the
 * ladder gets an empty stage or a cost of 0 instead of an error.
 */
#include "events/empire/EmpireSettings.h"

#include "engine/base/Log.h"
#include "events/empire/EmpireEventBehaviour.h"
#include "settings/CheckedClass.h"

namespace Corvane {

namespace {

const NeededMembers<EmpireEventSetting> Needed{
    "m_LocationId", "m_Scene", "m_Camp", "m_RaritySettingId", "m_EntranceCurrency", "m_StageSettings"};
const NeededMembers<EmpireEventsCommonSetting> NeededMap{"PointsOfInterest", "m_ReviveShopProduct"};

} // namespace

std::unique_ptr<BaseEventeryEventBehaviour> EmpireEventSetting::CreateEventBehaviour() const
{
    return std::make_unique<EmpireEventBehaviour>();
}

ItemList EmpireEventSetting::GetTopRewards() const
{
    // Without stages this asks for stage -1 and gets the empty one, so the list comes back empty.
    ItemList rewards = GetStage(GetStageCount() - 1).StageRewards;
    for (const EmpireStageSettings& stage : m_StageSettings)
        for (const EmpireSpecialReward& special : stage.SpecialRewards)
            rewards.push_back(special.Item);
    return rewards;
}

const EmpireStageSettings& EmpireEventSetting::GetStage(int stage) const
{
    // Static, because a reference to it leaves the function.
    static const EmpireStageSettings none;
    return stage < 0 || stage >= GetStageCount() ? none : m_StageSettings[static_cast<size_t>(stage)];
}

InventoryItemCreateData EmpireEventSetting::GetEntranceCost(int stage) const
{
    const auto [first, last] = std::pair(m_MinMaxEntranceCost.x, m_MinMaxEntranceCost.y);
    if (stage < 0 || stage >= GetStageCount())
        return {m_EntranceCurrency, 0};
    // This also keeps the division below from 0: whoever gets past it has at least two stages.
    if (stage == 0)
        return {m_EntranceCurrency, first};
    // Even steps from the first cost to the last. With 10 to 20 over 4 stages, stage 1 costs 10 +
    // 10 * 1 / 3, rounded to 13, and stage 3 costs 20.
    const double growth = static_cast<double>((last - first) * stage) / (GetStageCount() - 1);
    return {m_EntranceCurrency, eng::nearestInt(first + growth)};
}

float EmpireEventsCommonSetting::GetDifficultyMultiplier(const RaritySettingId& rarity) const
{
    const auto found
        = std::ranges::find(m_DifficultySettings, rarity, &EmpireEventRarityDifficulty::RaritySettingId);
    if (found != m_DifficultySettings.end())
        return found->Multiplier;
    eng::logWarning("No difficulty multiplier found for rarity " + rarity.ToString() + ", defaulting to 1");
    return 1;
}

} // namespace Corvane
