#include "offers/passes/BattlePassService.h"

#include "framework/ITimeCondition.h"
#include "framework/RegisterService.h"
#include "inbox/IDeviceNotificationService.h"
#include "inventory/IInventoryController.h"
#include "userdata/time/ITimeService.h"

#include <numeric>

namespace Corvane {

namespace {

const RegisterService<BattlePassService> Registered;

bool IsLastLevel(const BattlePassVendorData& season)
{
    return season.Progress.Level + 1 >= season.VendorId->GetMaxLevel();
}

void Rise(BattlePassVendorData& season, int count)
{
    const std::vector<int>& costs = season.VendorId->m_LevelDatas;
    while (!IsLastLevel(season) && count >= costs[static_cast<size_t>(season.Progress.Level)])
        count -= costs[static_cast<size_t>(season.Progress.Level++)];
    season.Progress.Count = count;
}

} // namespace

void BattlePassService::OnStart(IContext&)
{
    Messages::Subscribe(DEED_DONE, {this, &BattlePassService::OnDeed});
}

// --- seasons

void BattlePassService::UpdateBetweenRuns()
{
    bool hasChanged = false;
    for (const auto& vendor : Settings<BattlePassVendorSettingCollection>().GetAllSettingIds())
        hasChanged |= Update(vendor);
    if (!hasChanged)
        return;
    Saved().Save();
    Changed.tell();
}

bool BattlePassService::Update(const BattlePassVendorSettingId& vendor)
{
    BattlePassVendorData* season = Saved().GetVendor(vendor);
    const eng::DateTime now = Service<ITimeService>().Now();
    if (!season && !IsTrue(vendor->ActivationCondition.get(), Context()))
        return false;
    if (season
        && PeriodOf(vendor->TimeCondition.get(), now, Context())
            .Prolongs(season->StartTime, season->ResetTime)) {
        SetPeriod(*season, now);
        return true;
    }
    if (!season || now >= season->ResetTime) {
        StartSeason(vendor, now);
        return true;
    }
    if (season->ResetTime > PeriodOf(vendor->TimeCondition.get(), now + Journey, Context()).End) {
        SetPeriod(*season, now); // the clock ran ahead when it began
        season->ManualResetTime = eng::DateTime::min();
        return true;
    }
    if (vendor->m_Counts->IsMeasured())
        return Reach(*season, vendor->m_Counts->OnActivate(0, Context()));
    if (!CanUserManualReset(vendor) || vendor->ManualResetDuration <= eng::TimeSpan())
        return false;
    if (season->ManualResetTime == eng::DateTime::min()) {
        season->ManualResetTime = now + vendor->ManualResetDuration;
        return true;
    }
    if (now < season->ManualResetTime)
        return false;
    ResetManually(vendor);
    return true;
}

void BattlePassService::StartSeason(const BattlePassVendorSettingId& vendor, eng::DateTime now)
{
    if (!Saved().GetVendor(vendor))
        Saved().m_Vendors.emplace_back().VendorId = vendor;
    else
        KeepReady(vendor);
    ResetPasses(*vendor);
    BattlePassVendorData& season = *Saved().GetVendor(vendor);
    const bool isFirst = season.Progress.HasBegun == 0;
    season.Progress = {0, 0, 1, isFirst ? 0 : season.Progress.SeasonsBefore + 1};
    season.ManualResetTime = eng::DateTime::min();
    SetPeriod(season, now);
}

void BattlePassService::SetPeriod(BattlePassVendorData& season, eng::DateTime now)
{
    const BattlePassVendorSetting& vendor = *season.VendorId;
    const ITimeCondition::Window period = PeriodOf(vendor.TimeCondition.get(), now, Context());
    season.StartTime = period.Start;
    season.ResetTime = period.End;
    auto& reminders = Service<IDeviceNotificationService>();
    reminders.CancelNotifications(vendor.m_NotificationSettingId);
    if (season.ResetTime != eng::DateTime::max())
        reminders.CreateNotification(
            vendor.m_NotificationSettingId, season.ResetTime - Service<ITimeService>().TimeZoneOffset());
}

void BattlePassService::ResetPasses(const BattlePassVendorSetting& vendor)
{
    auto& inventory = Service<IInventoryController>();
    for (const BattlePassSettingId& pass : vendor.m_BattlePasses) {
        Saved().ChangeClaimed(pass) = {};
        const int held = pass->m_UnlockItem.IsEmpty() ? 0 : inventory.GetItemsCountByID(pass->m_UnlockItem);
        if (pass->m_ConsumeItemOnReset && held > 0)
            inventory.Consume(ItemList{{pass->m_UnlockItem, held}}, vendor.m_InventorySource);
    }
}

bool BattlePassService::CanUserManualReset(const BattlePassVendorSettingId& vendor) const
{
    const BattlePassVendorData* season = GetSeason(vendor);
    return season && vendor->ManualReset && season->Progress.Level + 1 == vendor->GetMaxLevel();
}

void BattlePassService::ResetManually(const BattlePassVendorSettingId& vendor)
{
    KeepReady(vendor);
    ResetPasses(*vendor);
    BattlePassVendorData& season = *Saved().GetVendor(vendor);
    season.Progress = {0, 0, 1, season.Progress.SeasonsBefore};
    season.ManualResetTime = eng::DateTime::min();
    Saved().Save();
    Changed.tell();
}

// --- levels

void BattlePassService::OnDeed(const Deed& deed)
{
    bool hasChanged = false;
    for (BattlePassVendorData& season : Known(Saved().m_Vendors, &BattlePassVendorData::VendorId))
        hasChanged |= Add(season, deed);
    if (!hasChanged)
        return;
    Saved().MarkAsDirty(); // with what has raised it
    Changed.tell();
}

bool BattlePassService::Add(BattlePassVendorData& season, const Deed& deed) const
{
    const GoalSettings& counts = *season.VendorId->m_Counts;
    if (counts.IsMeasured())
        return Reach(season, counts.OnDeed(0, deed, Context()));
    const int count = counts.OnDeed(season.Progress.Count, deed, Context());
    if (count == season.Progress.Count || IsLastLevel(season))
        return false;
    Rise(season, count);
    return true;
}

bool BattlePassService::Reach(BattlePassVendorData& season, int measured) const
{
    if (IsLastLevel(season))
        return false;
    const BattlePassVendorSetting& vendor = *season.VendorId;
    const auto first = vendor.m_LevelDatas.begin();
    const int reached = measured - vendor.m_CountsFrom;
    const int count = reached - std::accumulate(first, first + season.Progress.Level, 0);
    // by design: who is farther than the last level when the season begins has outgrown it.
    if (count <= season.Progress.Count || reached > std::accumulate(first, vendor.m_LevelDatas.end() - 1, 0))
        return false;
    Rise(season, count);
    return true;
}

// --- asking

std::vector<BattlePassVendorSettingId> BattlePassService::GetRunning() const
{
    std::vector<BattlePassVendorSettingId> vendors
        = Settings<BattlePassVendorSettingCollection>().GetAllSettingIds();
    std::erase_if(vendors, [this](const BattlePassVendorSettingId& vendor) { return !GetSeason(vendor); });
    return vendors;
}

const BattlePassVendorData* BattlePassService::GetSeason(const BattlePassVendorSettingId& vendor) const
{
    return Saved().GetVendor(vendor);
}

std::string BattlePassService::GetSeasonName(const BattlePassVendorSettingId& vendor) const
{
    const BattlePassVendorData* season = GetSeason(vendor);
    const std::vector<LocalizedTermId>& names = vendor->m_SeasonNames;
    return season && !names.empty()
        ? names[static_cast<size_t>(season->Progress.SeasonsBefore) % names.size()].GetTranslation()
        : "";
}

bool BattlePassService::IsPassUnlocked(const BattlePassSettingId& pass) const
{
    return pass->m_UnlockItem.IsEmpty()
        || Service<IInventoryController>().GetItemsCountByID(pass->m_UnlockItem) > 0;
}

bool BattlePassService::IsEarned(
    const BattlePassVendorSettingId& vendor, const BattlePassSettingId& pass, size_t level) const
{
    const BattlePassVendorData* season = GetSeason(vendor);
    return season && season->Progress.Level >= static_cast<int>(level) && IsPassUnlocked(pass)
        && level < pass->m_Rewards.size() && !pass->m_Rewards[level].Sid.IsEmpty();
}

RewardState BattlePassService::GetSlotState(
    const BattlePassVendorSettingId& vendor, const BattlePassSettingId& pass, int level) const
{
    const auto slot = static_cast<size_t>(level);
    return Saved().GetClaimed(pass).GetState(slot, IsEarned(vendor, pass, slot));
}

bool BattlePassService::HasRewardsToClaim(const BattlePassVendorSettingId& vendor) const
{
    for (const BattlePassSettingId& pass : vendor->m_BattlePasses)
        for (int level = 0; level < vendor->GetMaxLevel(); ++level)
            if (GetSlotState(vendor, pass, level) == RewardState::ReadyToClaim)
                return true;
    return false;
}

bool BattlePassService::HasAnyRewardsToClaim() const
{
    return std::ranges::any_of(Settings<BattlePassVendorSettingCollection>().GetAllSettingIds(),
        [this](const BattlePassVendorSettingId& vendor) { return HasRewardsToClaim(vendor); });
}

// --- claiming

RewardInfo BattlePassService::ClaimReward(
    const BattlePassVendorSettingId& vendor, const BattlePassSettingId& pass, int level)
{
    const auto slot = static_cast<size_t>(level);
    if (!Saved().ChangeClaimed(pass).Claim(slot, IsEarned(vendor, pass, slot)))
        return {};
    Saved().MarkAsDirty(); // the grant saves both
    const RewardInfo reward
        = Service<IInventoryController>().ClaimReward({pass->m_Rewards[slot]}, vendor->m_InventorySource);
    Changed.tell();
    return reward;
}

ItemList BattlePassService::TakeReady(const BattlePassVendorSettingId& vendor)
{
    ItemList ready;
    for (const BattlePassSettingId& pass : vendor->m_BattlePasses)
        Saved().ChangeClaimed(pass).ClaimAll(
            static_cast<size_t>(vendor->GetMaxLevel()),
            [&](size_t level) { return IsEarned(vendor, pass, level); },
            [&](size_t level) { ready.push_back(pass->m_Rewards[level]); });
    MergeStackableItems(ready);
    Saved().MarkAsDirty();
    return ready;
}

void BattlePassService::KeepReady(const BattlePassVendorSettingId& vendor)
{
    std::ranges::copy(TakeReady(vendor), std::back_inserter(Saved().m_UnclaimedRewards));
}

RewardInfo BattlePassService::ClaimAllRewards(const BattlePassVendorSettingId& vendor)
{
    const ItemList ready = TakeReady(vendor);
    if (ready.empty())
        return {};
    const RewardInfo reward = Service<IInventoryController>().ClaimReward(ready, vendor->m_InventorySource);
    Changed.tell();
    return reward;
}

RewardInfo BattlePassService::ClaimUnclaimedRewards()
{
    const ItemList left = TakeKnownItems(Saved().m_UnclaimedRewards);
    Saved().MarkAsDirty();
    return left.empty() ? RewardInfo() : Service<IInventoryController>().ClaimReward(left, {"pass", "left"});
}

} // namespace Corvane
