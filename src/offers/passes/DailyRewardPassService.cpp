#include "offers/passes/DailyRewardPassService.h"

#include "core/RanAhead.h"
#include "framework/RegisterService.h"
#include "inventory/Exchange.h"
#include "inventory/IInventoryController.h"
#include "userdata/time/ITimeService.h"

namespace Corvane {

namespace {

const RegisterService<DailyRewardPassService> Registered;

bool Has(int bits, size_t tier)
{
    return (static_cast<uint32_t>(bits) >> tier & 1) != 0;
}

void Add(int& bits, size_t tier)
{
    bits = static_cast<int>(static_cast<uint32_t>(bits) | 1u << tier);
}

} // namespace

// --- days

bool DailyRewardPassService::IsActive() const
{
    return Pass().IsEnabled && !Pass().m_Tiers.empty() && IsTrue(Pass().ActivateCondition.get(), Context());
}

void DailyRewardPassService::UpdateBetweenRuns()
{
    if (!IsActive())
        return;
    DailyRewardPassUserData& saved = Saved();
    const eng::DateTime now = Service<ITimeService>().Now();
    if (const eng::TimeSpan ahead = RanAhead(saved.m_NextTierDate, now); ahead != eng::TimeSpan()) {
        for (eng::DateTime* time : {&saved.m_NextTierDate, &saved.m_StartDate, &saved.m_EndDate})
            *time = *time - ahead; // today is the day that the player saw last
        saved.Save();
    }
    if (now >= saved.m_EndDate)
        StartPeriod(now);
    if (now < saved.m_NextTierDate)
        return; // the player has gone west
    const int64_t period = Pass().m_TimeBetweenTiers.ticks();
    const int64_t today = (now - saved.m_StartDate).ticks() / period;
    const auto tier = static_cast<size_t>(std::clamp<int64_t>(today, 0, 31));
    if (Has(saved.m_TiersUnlockStates.y, tier))
        return;
    for (size_t past = 0; past <= tier; ++past)
        Add(saved.m_TiersUnlockStates.x, past);
    Add(saved.m_TiersUnlockStates.y, tier);
    saved.m_NextTierDate = saved.m_StartDate + eng::TimeSpan(today * period);
    saved.Save();
    Changed.tell();
}

void DailyRewardPassService::StartPeriod(eng::DateTime now)
{
    auto& inventory = Service<IInventoryController>();
    ItemList left; // what was ready and not taken is the player's all the same
    for (size_t tier = 0; tier < Pass().m_Tiers.size(); ++tier)
        if (IsReady(tier))
            std::ranges::copy(Unlock(tier), std::back_inserter(left));
    MergeStackableItems(left);
    for (const PaidReward& column : Pass().m_PaidRewards)
        if (const int held = column.PaidItemId.IsEmpty() ? 0 : inventory.GetItemsCountByID(column.PaidItemId))
            inventory.Consume(ItemList{{column.PaidItemId, held}}, Pass().m_InventorySource);
    DailyRewardPassUserData& saved = Saved();
    saved.m_TiersUnlockStates = saved.m_TiersClaimedStates = eng::Int4(0);
    saved.m_StartDate = saved.m_NextTierDate = Pass().m_FromStartOfTheDay ? now.date() : now;
    saved.m_EndDate = saved.m_StartDate + Pass().m_TimeBetweenTiers * static_cast<int>(Pass().m_Tiers.size());
    if (!left.empty())
        inventory.ClaimReward(left, Pass().m_InventorySource);
}

// --- asking

bool DailyRewardPassService::HasPaidReward(size_t slot) const
{
    const std::vector<PaidReward>& columns = Pass().m_PaidRewards;
    return slot >= columns.size() || columns[slot].PaidItemId.IsEmpty()
        || Service<IInventoryController>().GetItemsCountByID(columns[slot].PaidItemId) > 0;
}

RewardState DailyRewardPassService::GetSlotState(size_t tier, size_t slot) const
{
    if (Has(Saved().m_TiersClaimedStates[static_cast<int>(slot)], tier))
        return RewardState::Claimed;
    return Has(Saved().m_TiersUnlockStates.z, tier) && HasPaidReward(slot) ? RewardState::ReadyToClaim
                                                                           : RewardState::Locked;
}

bool DailyRewardPassService::HasSomethingToClaim(size_t tier) const
{
    for (size_t slot = 0; slot < Pass().m_Tiers[tier].RewardSlots.size(); ++slot)
        if (GetSlotState(tier, slot) == RewardState::ReadyToClaim)
            return true;
    return false;
}

DailyRewardPassTierState DailyRewardPassService::GetTierState(size_t tier) const
{
    const eng::Int4& states = Saved().m_TiersUnlockStates;
    if (!Has(states.x, tier))
        return DailyRewardPassTierState::NotAvailable;
    if (Has(states.z, tier))
        return HasSomethingToClaim(tier) ? DailyRewardPassTierState::Claim : DailyRewardPassTierState::Signed;
    return Has(states.y, tier) ? DailyRewardPassTierState::SignIn : DailyRewardPassTierState::Buy;
}

bool DailyRewardPassService::IsReady(size_t tier) const
{
    const DailyRewardPassTierState state = GetTierState(tier);
    return state == DailyRewardPassTierState::SignIn || state == DailyRewardPassTierState::Claim;
}

bool DailyRewardPassService::IsRewardReadyToClaim() const
{
    if (!IsActive())
        return false;
    for (size_t tier = 0; tier < Pass().m_Tiers.size(); ++tier)
        if (IsReady(tier))
            return true;
    return false;
}

// --- what the player does

ItemList DailyRewardPassService::Unlock(size_t tier)
{
    Add(Saved().m_TiersUnlockStates.z, tier);
    const ItemList& slots = Pass().m_Tiers[tier].RewardSlots;
    ItemList rewards;
    for (size_t slot = 0; slot < slots.size(); ++slot)
        if (GetSlotState(tier, slot) == RewardState::ReadyToClaim) {
            Add(Saved().m_TiersClaimedStates[static_cast<int>(slot)], tier);
            rewards.push_back(slots[slot]);
        }
    return rewards;
}

RewardInfo DailyRewardPassService::TakeTier(size_t tier, UnlockPrice unlock)
{
    const DailyRewardPassTierState state = GetTierState(tier);
    if (state == DailyRewardPassTierState::NotAvailable || state == DailyRewardPassTierState::Signed)
        return {};
    const bool isToPay = state == DailyRewardPassTierState::Buy && unlock == UnlockPrice::Due;
    const ItemList price = isToPay ? ItemList{Pass().m_Tiers[tier].UnlockPrice} : ItemList();
    if (!Service<IInventoryController>().HasEnoughItems(price))
        return {};
    ItemList rewards = Unlock(tier);
    MergeStackableItems(rewards);
    Saved().MarkAsDirty(); // the grant saves both
    const std::optional<RewardInfo> reward = Exchange(Context(), price, rewards, Pass().m_InventorySource);
    Changed.tell();
    return reward.value_or(RewardInfo());
}

} // namespace Corvane
