/*
 * Turns the stored settings of a dungeon into answers for its callers: the top rewards to show,
 * the price of a run, and the stage and boss of a floor. A floor index may exceed both lists, so
 * stages and bosses come round again. Nothing here changes any state.
 */
#include "events/dungeon/DungeonEventSetting.h"

#include "abilities/loot/RollTableSettings.h"
#include "castle/campaign/CastleSetting.h"
#include "events/dungeon/DungeonEventBehaviour.h"
#include "settings/CheckedNumbers.h"

namespace Corvane {

namespace {

const CheckedNumbers<StageSecondDungeonSetting> Signed(NumberRange::AnySign, {"m_FloorOffset"});

} // namespace

double StageSecondDungeonSetting::GetMultiplierForAttribute(const AttributeSettingId& attribute) const
{
    // An attribute without an entry gets 1 and so keeps its value; of two entries for one
    // attribute the first counts.
    const auto found
        = std::ranges::find(m_AttributeMultipliers, attribute, &AttributeMultiplierEntry::m_AttributeId);
    return found == m_AttributeMultipliers.end() ? 1 : found->m_Multiplier;
}

std::unique_ptr<BaseEventeryEventBehaviour> DungeonEventSetting::CreateEventBehaviour() const
{
    return std::make_unique<DungeonEventBehaviour>();
}

ItemList DungeonEventSetting::GetTopRewards() const
{
    ItemList rewards;
    for (const RollTableSettingId& table : {m_FloorDefeatedRewardTableId, m_CompletedRewardTableId})
        if (table.IsValid())
            for (const RollGroup& group : table->m_Groups)
                for (const GuaranteedItemRollSetup& slot : group.m_GuaranteedItems)
                    if (!slot.PossibleItems.empty() && slot.PossibleItems.front().Item.IsValid())
                        rewards.emplace_back(slot.PossibleItems.front().Item, slot.Amount.y);
    return rewards;
}

ItemList DungeonEventSetting::GetPrice() const
{
    ItemList price{Ticket};
    if (!OtherCost.Sid.IsEmpty())
        price.push_back(OtherCost);
    return price;
}

const StageSettingId& DungeonEventSetting::GetStage(int floorIndex) const
{
    return *LocationId->GetStage(floorIndex, CastleSetting::AtEnd::StartAgain);
}

EnemySettingId DungeonEventSetting::GetBoss(int floorIndex) const
{
    if (m_BossList.empty())
        return {};
    // With m_BossSpawnOnFloor at 3, index 2 gives turn 1 and index 5 gives turn 2, so a list of
    // two bosses answers with its second, then its first.
    const int turn = m_BossSpawnOnFloor > 0 ? (floorIndex + 1) / m_BossSpawnOnFloor : 0;
    return m_BossList[static_cast<size_t>(turn) % m_BossList.size()];
}

} // namespace Corvane
