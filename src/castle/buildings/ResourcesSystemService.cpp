#include "castle/buildings/ResourcesSystemService.h"

#include "ads/IAnalyticGameService.h"
#include "castle/ICastleService.h"
#include "framework/RegisterService.h"
#include "inventory/IInventoryController.h"
#include "userdata/time/ITimeService.h"

namespace Corvane {

namespace {

const RegisterService<ResourcesSystemService> Registered;
constexpr eng::DateTime Never = eng::DateTime::min();

} // namespace

void ResourcesSystemService::Initialize(IContext& context)
{
    m_Context = &context;
    m_Inventory = context.Services().Require<IInventoryController>();
    m_Analytics = context.Services().Require<IAnalyticGameService>();
    m_CastleService = context.Services().Require<ICastleService>();
    m_TimeService = context.Services().Require<ITimeService>();
}

void ResourcesSystemService::OnStart(IContext& context)
{
    m_Data = context.UserData().Require<ResourceSystemUserData>();
    std::vector<ResourceVendorData>& vendors = m_Data->m_Vendors;
    for (const ResourcesVendorSettingId& id :
        context.Settings().Require<ResourcesVendorSettingCollection>()->GetAllSettingIds())
        if (std::ranges::find(vendors, id, &ResourceVendorData::m_VendorId) == vendors.end())
            vendors.emplace_back().m_VendorId = id;
}

const ResourceVendorData& ResourcesSystemService::GetVendor(const ResourcesVendorSettingId& id) const
{
    const auto vendor = std::ranges::find(m_Data->m_Vendors, id, &ResourceVendorData::m_VendorId);
    if (vendor == m_Data->m_Vendors.end())
        throw eng::Error(eng::ErrorKind::Argument, id.ToString() + " is no building of the castle");
    return *vendor;
}

ResourceVendorData& ResourcesSystemService::Vendor(const ResourcesVendorSettingId& id)
{
    return const_cast<ResourceVendorData&>(GetVendor(id));
}

bool ResourcesSystemService::HasNotification(const ResourcesVendorSettingId& id) const
{
    const ResourceVendorData& vendor = GetVendor(id);
    return vendor.m_State == ResourceVendorState::Build || vendor.m_Ready > 0;
}

void ResourcesSystemService::SaveAndTell()
{
    m_Data->Save();
    Changed.tell();
}

// --- time

void ResourcesSystemService::OnSlowUpdate(float)
{
    if (m_GameplayRunning)
        return;
    bool changed = false;
    for (ResourceVendorData& vendor : m_Data->m_Vendors)
        if (vendor.m_VendorId.IsValid(Report::Silent)) // one that the game doesn't have now may come back
            changed |= Tick(vendor, m_TimeService->UtcNow());
    if (changed)
        SaveAndTell();
}

bool ResourcesSystemService::Tick(ResourceVendorData& vendor, eng::DateTime now)
{
    switch (vendor.m_State) {
    case ResourceVendorState::Locked:
        if (!IsTrue(vendor.m_VendorId->m_UnlockCondition.get(), *m_Context))
            return false;
        vendor.m_State = ResourceVendorState::Build;
        return true;
    case ResourceVendorState::Building:
        if (now < vendor.m_TimeLeft)
            return false;
        vendor.m_State = ResourceVendorState::Active;
        Produce(vendor, vendor.m_TimeLeft);
        Produce(vendor, now);
        return true;
    case ResourceVendorState::Active:
        if (vendor.m_UpgradeInProgress && now >= vendor.m_TimeLeft) {
            Produce(vendor, vendor.m_TimeLeft); // as fast as it was until then
            CompleteUpgrade(vendor);
            Produce(vendor, vendor.m_TimeLeft); // a store that was full has room again since then
            Produce(vendor, now);
            return true;
        }
        return Produce(vendor, now);
    default:
        return false;
    }
}

/// Adds the pieces that were finished until then, as far as there is room, and begins the next one.
bool ResourcesSystemService::Produce(ResourceVendorData& vendor, eng::DateTime until) const
{
    const ResourceVendorUpgradeData& level = vendor.m_VendorId->GetUpgradeData(vendor.m_VendorLevel);
    if (vendor.m_Ready >= level.StorageCapacity)
        return std::exchange(vendor.m_NextTime, Never) != Never;
    if (vendor.m_NextTime == Never) {
        vendor.m_NextTime = until + level.GenerationDuration;
        return true;
    }
    const int before = vendor.m_Ready;
    while (vendor.m_NextTime <= until && vendor.m_Ready < level.StorageCapacity) {
        ++vendor.m_Ready;
        vendor.m_NextTime = vendor.m_NextTime + level.GenerationDuration;
    }
    if (vendor.m_Ready >= level.StorageCapacity)
        vendor.m_NextTime = Never;
    return vendor.m_Ready != before;
}

void ResourcesSystemService::CompleteUpgrade(ResourceVendorData& vendor)
{
    vendor.m_UpgradeInProgress = false;
    ++vendor.m_VendorLevel;
    m_Analytics->Upgrade(UpgradeType::MINE, vendor.m_VendorId->GetName(), vendor.m_VendorLevel);
}

// --- what players do

bool ResourcesSystemService::CanBuild(const ResourcesVendorSettingId& id) const
{
    return GetVendor(id).m_State == ResourceVendorState::Build
        && m_Inventory->HasEnoughItems({id->m_BuildCost});
}

bool ResourcesSystemService::BuildVendor(const ResourcesVendorSettingId& id)
{
    if (!CanBuild(id) || !m_Inventory->Consume({id->m_BuildCost}, id->InventorySource))
        return false;
    ResourceVendorData& vendor = Vendor(id);
    vendor.m_State = ResourceVendorState::Building;
    vendor.m_TimeLeft = m_TimeService->UtcNow() + id->m_BuildingTime;
    SaveAndTell();
    return true;
}

RewardInfo ResourcesSystemService::ClaimResources(const ResourcesVendorSettingId& id)
{
    ResourceVendorData& vendor = Vendor(id);
    if (vendor.m_Ready == 0)
        return {};
    InventoryItemCreateData pieces = id->m_GeneratedResource;
    pieces.Count *= std::exchange(vendor.m_Ready, 0);
    Produce(vendor, m_TimeService->UtcNow()); // it may have stood still
    m_Data->MarkAsDirty(); // with the grant in one save: a crash can't pay twice
    RewardInfo reward = m_Inventory->ClaimReward({pieces}, id->InventorySource);
    Changed.tell();
    return reward;
}

bool ResourcesSystemService::IsStageReached(const ResourcesVendorSettingId& id) const
{
    const StageSettingId& stage = id->GetUpgradeData(GetVendor(id).m_VendorLevel).StageCondition;
    return stage.IsEmpty() || m_CastleService->IsStageCleared(stage, StageDifficulty::Common);
}

bool ResourcesSystemService::CanUpgrade(const ResourcesVendorSettingId& id) const
{
    const ResourceVendorData& vendor = GetVendor(id);
    return vendor.m_State == ResourceVendorState::Active && !vendor.m_UpgradeInProgress
        && vendor.m_VendorLevel < id->GetMaxLevel() && IsStageReached(id)
        && m_Inventory->HasEnoughItems({id->GetUpgradeData(vendor.m_VendorLevel).Cost});
}

bool ResourcesSystemService::UpgradeVendor(const ResourcesVendorSettingId& id)
{
    ResourceVendorData& vendor = Vendor(id);
    const ResourceVendorUpgradeData& level = id->GetUpgradeData(vendor.m_VendorLevel);
    if (!CanUpgrade(id) || !m_Inventory->Consume({level.Cost}, id->InventorySource))
        return false;
    vendor.m_UpgradeInProgress = true;
    vendor.m_TimeLeft = m_TimeService->UtcNow() + level.UpgradeDuration;
    SaveAndTell();
    return true;
}

InventoryItemCreateData ResourcesSystemService::GetAccelerationCost(const ResourcesVendorSettingId& id) const
{
    return id->GetAccelerationCost(GetVendor(id).m_TimeLeft - m_TimeService->UtcNow());
}

bool ResourcesSystemService::FinishUpgrade(const ResourcesVendorSettingId& id)
{
    ResourceVendorData& vendor = Vendor(id);
    if (!vendor.m_UpgradeInProgress || !m_Inventory->Consume({GetAccelerationCost(id)}, id->InventorySource))
        return false;
    CompleteUpgrade(vendor);
    Produce(vendor, m_TimeService->UtcNow());
    SaveAndTell();
    return true;
}

} // namespace Corvane
