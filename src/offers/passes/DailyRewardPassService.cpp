#include "offers/passes/DailyRewardPassService.h"

#include "core/RanAhead.h"
#include "framework/RegisterService.h"
#include "inventory/Exchange.h"
#include "inventory/IInventoryController.h"
#include "shop/IPurchaseService.h"
#include "userdata/time/TimeService.h"

namespace Corvane {

namespace {

const RegisterService<DailyRewardPassService> Registered;

} // namespace

void DailyRewardPassService::OnStart(IContext&)
{
    Service<IPurchaseService>().Delivered.add({this, &DailyRewardPassService::OnDelivered});
}

/// In the save of the delivery. What is bought once the days are over, or may be, is for those that begin
/// next.
void DailyRewardPassService::OnDelivered(const ShopProductSettingsId& product)
{
    if (std::ranges::find(Pass().m_PaidRewards, product, &PaidReward::Product) == Pass().m_PaidRewards.end())
        return;
    Saved().m_IsBoughtForNextDays = Service<ITimeService>().Now() >= Saved().m_EndDate;
    Saved().m_MayBeForNextDays = !Service<TimeService>().HasServerTime();
    Saved().MarkAsDirty();
}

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
    if (Service<TimeService>().HasServerTime() && std::exchange(saved.m_MayBeForNextDays, false))
        saved.Save();
    if (now < saved.m_NextTierDate)
        return; // travelling west sets the clock back: the player lives the same day again
    const int64_t period = Pass().m_TimeBetweenTiers.ticks();
    const int64_t today = (now - saved.m_StartDate).ticks() / period;
    const auto tier = static_cast<size_t>(std::clamp<int64_t>(today, 0, 31));
    if (saved.m_Days.Visited.Has(tier))
        return;
    for (size_t past = 0; past <= tier; ++past)
        saved.m_Days.Come.Add(past);
    saved.m_Days.Visited.Add(tier);
    saved.m_NextTierDate = saved.m_StartDate + eng::TimeSpan(today * period);
    saved.Save();
    Changed.tell();
}

void DailyRewardPassService::StartPeriod(eng::DateTime now)
{
    ItemList left; // what was ready and not taken is the player's all the same
    for (size_t tier = 0; tier < Pass().m_Tiers.size(); ++tier)
        if (IsReady(tier))
            std::ranges::copy(Unlock(tier), std::back_inserter(left));
    MergeStackableItems(left);
    DailyRewardPassUserData& saved = Saved();
    const bool wasLate = saved.m_MayBeForNextDays && Service<TimeService>().HasServerTime();
    if (!saved.m_IsBoughtForNextDays && !wasLate)
        EndPaidColumns(); // else they were bought for the days that begin now
    saved.m_IsBoughtForNextDays = saved.m_MayBeForNextDays = false;
    saved.m_Days = {};
    saved.m_Claimed = {};
    saved.m_StartDate = saved.m_NextTierDate = Pass().m_FromStartOfTheDay ? now.date() : now;
    saved.m_EndDate = saved.m_StartDate + Pass().m_TimeBetweenTiers * static_cast<int>(Pass().m_Tiers.size());
    if (!left.empty())
        Service<IInventoryController>().ClaimReward(left, Pass().m_InventorySource);
}

void DailyRewardPassService::EndPaidColumns()
{
    auto& inventory = Service<IInventoryController>();
    for (const PaidReward& column : Pass().m_PaidRewards)
        if (const int held = column.PaidItemId.IsEmpty() ? 0 : inventory.GetItemsCountByID(column.PaidItemId))
            inventory.Consume(ItemList{{column.PaidItemId, held}}, Pass().m_InventorySource);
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
    return Saved().m_Claimed[slot].GetState(tier, Saved().m_Days.Unlocked.Has(tier) && HasPaidReward(slot));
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
    const PassDays& days = Saved().m_Days;
    if (!days.Come.Has(tier))
        return DailyRewardPassTierState::NotAvailable;
    if (days.Unlocked.Has(tier))
        return HasSomethingToClaim(tier) ? DailyRewardPassTierState::Claim : DailyRewardPassTierState::Signed;
    return days.Visited.Has(tier) ? DailyRewardPassTierState::SignIn : DailyRewardPassTierState::Buy;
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
    Saved().m_Days.Unlocked.Add(tier);
    const std::vector<DailyRewardPassSlotRewards>& slots = Pass().m_Tiers[tier].RewardSlots;
    ItemList rewards;
    for (size_t slot = 0; slot < slots.size(); ++slot)
        if (Saved().m_Claimed[slot].Claim(tier, HasPaidReward(slot)))
            std::ranges::copy(slots[slot].Rewards, std::back_inserter(rewards));
    return rewards;
}

RewardInfo DailyRewardPassService::TakeTier(size_t tier)
{
    const DailyRewardPassTierState state = GetTierState(tier);
    if (state == DailyRewardPassTierState::NotAvailable || state == DailyRewardPassTierState::Signed)
        return {};
    const ItemList price
        = state == DailyRewardPassTierState::Buy ? ItemList{Pass().m_Tiers[tier].UnlockPrice} : ItemList();
    DailyRewardPassUserData& saved = Saved();
    const PassDays days = saved.m_Days;
    const ClaimedDays claimed = saved.m_Claimed;
    ItemList rewards = Unlock(tier);
    MergeStackableItems(rewards);
    const std::optional<RewardInfo> reward = Exchange(Context(), price, rewards, Pass().m_InventorySource);
    if (!reward) {
        saved.m_Days = days;
        saved.m_Claimed = claimed;
        return {};
    }
    saved.MarkAsDirty(); // written with the grant
    Changed.tell();
    return *reward;
}

} // namespace Corvane
