#include "castle/buildings/ResourcesSystemService.h"

#include "ads/IAnalyticGameService.h"
#include "castle/ICastleService.h"
#include "castle/buildings/BuildingMessages.h"
#include "castle/buildings/IVendorBonusSettings.h"
#include "framework/RegisterService.h"
#include "framework/commands/GeneralCommandSetting.h"
#include "framework/commands/ICommandService.h"
#include "inbox/IDeviceNotificationService.h"
#include "inventory/IInventoryController.h"
#include "offers/IVipSystemService.h"
#include "userdata/time/ITimeService.h"

namespace Corvane {

namespace {

const RegisterService<ResourcesSystemService> Registered;

class ConditionBuildingWorks final : public Condition {
    DESCRIBED(ConditionBuildingWorks, Condition)
    FIELD(ResourcesVendorSettingId, m_Building);

    bool Holds(const IContext& context) const override
    {
        return context.Service<ResourcesSystemService>().GetVendor(m_Building).m_State
            == ResourceVendorState::Active;
    }
};

class ConditionBuildingWaits final : public Condition {
    DESCRIBED(ConditionBuildingWaits, Condition)
    FIELD(ResourcesVendorSettingId, m_Building);

    bool Holds(const IContext& context) const override
    {
        return context.Service<ResourcesSystemService>().HasNotification(m_Building);
    }
};

} // namespace

void ResourcesSystemService::OnStart(IContext& context)
{
    m_Data = context.UserData().Require<ResourceSystemUserData>();
    std::vector<ResourceVendorData>& vendors = m_Data->m_Vendors;
    for (const ResourcesVendorSettingId& id :
        context.Settings().Require<ResourcesVendorSettingCollection>()->GetAllSettingIds())
        if (std::ranges::find(vendors, id, &ResourceVendorData::m_VendorId) == vendors.end())
            vendors.emplace_back().m_VendorId = id;
    Service<IPurchaseService>().Delivered.add({this, &ResourcesSystemService::OnDelivered});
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
    return vendor.m_State == ResourceVendorState::Build || vendor.CountFinished() > 0
        || std::ranges::find(m_JustActivated, id) != m_JustActivated.end();
}

void ResourcesSystemService::SaveAndTell()
{
    m_Data->Save();
    for (const ResourceVendorData& vendor : m_Data->m_Vendors) {
        const auto* settings
            = vendor.m_VendorId.IsValid(Report::Silent) ? vendor.m_VendorId.GetSettings() : nullptr;
        if (!settings || settings->m_GameNotification.IsEmpty())
            continue;
        Service<IDeviceNotificationService>().CancelNotifications(settings->m_GameNotification);
        if (vendor.InProgress())
            Service<IDeviceNotificationService>().CreateNotification(
                settings->m_GameNotification, vendor.GetTimeUntilFull());
    }
    Changed.tell();
}

// --- time

void ResourcesSystemService::OnSlowUpdate(float)
{
    if (m_GameplayRunning)
        return;
    bool changed = false;
    for (ResourceVendorData& vendor : m_Data->m_Vendors)
        if (vendor.m_VendorId.IsValid(Report::Silent)) { // one that the game doesn't have now may come back
            changed |= vendor.MendTimes(Service<ITimeService>().UtcNow());
            changed |= Tick(vendor, Service<ITimeService>().UtcNow());
        }
    if (changed)
        SaveAndTell();
}

bool ResourcesSystemService::Tick(ResourceVendorData& vendor, eng::DateTime now)
{
    switch (vendor.m_State) {
    case ResourceVendorState::Locked:
        if (!IsTrue(vendor.m_VendorId->m_UnlockCondition.get(), Context()))
            return false;
        m_JustActivated.push_back(vendor.m_VendorId);
        if (vendor.m_VendorId->HasBuildState())
            vendor.m_State = ResourceVendorState::Build;
        else
            vendor.Open(now);
        return true;
    case ResourceVendorState::Building:
        if (now < vendor.m_TimeLeft)
            return false;
        m_JustActivated.push_back(vendor.m_VendorId);
        vendor.Open(vendor.m_TimeLeft);
        vendor.Advance(vendor.m_TimeLeft);
        vendor.Advance(now);
        return true;
    case ResourceVendorState::Active:
        return Advance(vendor);
    default:
        return false;
    }
}

/// Whatever moves a building's time on: an upgrade that ends by it is told.
bool ResourcesSystemService::Advance(ResourceVendorData& vendor)
{
    const int level = vendor.m_VendorLevel;
    const bool changed = vendor.Advance(Service<ITimeService>().UtcNow());
    if (vendor.m_VendorLevel != level)
        TellUpgrade(vendor);
    return changed;
}

void ResourcesSystemService::TellUpgrade(const ResourceVendorData& vendor) const
{
    Service<IAnalyticGameService>().Upgrade(
        UpgradeType::MINE, vendor.m_VendorId->GetName(), vendor.m_VendorLevel);
    Messages::Publish(BuildingMessages::BUILDING_UPGRADED, vendor.m_VendorId);
}

// --- what players do

bool ResourcesSystemService::CanBuild(const ResourcesVendorSettingId& id) const
{
    return GetVendor(id).m_State == ResourceVendorState::Build
        && Service<IInventoryController>().HasEnoughItems(PriceOf(id->m_BuildCost));
}

bool ResourcesSystemService::BuildVendor(const ResourcesVendorSettingId& id)
{
    if (!CanBuild(id)
        || !Service<IInventoryController>().Consume(PriceOf(id->m_BuildCost), id->InventorySource))
        return false;
    ResourceVendorData& vendor = Vendor(id);
    vendor.m_State = ResourceVendorState::Building;
    vendor.m_TimeLeft = Service<ITimeService>().UtcNow() + id->m_BuildingTime;
    SaveAndTell();
    Messages::Publish(BuildingMessages::BUILDING_BUILT, id);
    return true;
}

InventoryItemCreateData ResourcesSystemService::GetVendorResource(const ResourcesVendorSettingId& id) const
{
    InventoryItemCreateData piece = id->m_GeneratedResource->m_Resource;
    float bonus = 0;
    for (const auto* pass : Service<IVipSystemService>().GetEffects<IVendorBonusSettings>())
        bonus += pass->GetProductionBonus(id);
    piece.Count += static_cast<int>(std::ceil(bonus * static_cast<float>(piece.Count)));
    return piece;
}

RewardInfo ResourcesSystemService::Grant(ResourceVendorData& vendor, int pieces)
{
    if (pieces == 0)
        return {};
    const ResourcesVendorSettingId id = vendor.m_VendorId;
    InventoryItemCreateData all = GetVendorResource(id);
    all.Count *= pieces;
    Advance(vendor); // it may have stood still
    RewardInfo reward = Service<IInventoryController>().ClaimReward({all}, id->InventorySource);
    for (int i = 0; i < pieces; ++i)
        Messages::Publish(BuildingMessages::IDLE_REWARD_CLAIMED, id);
    SaveAndTell();
    Service<ICommandService>().ProcessEvent(
        Settings<GeneralCommandSetting>().m_RewardCollectedCommandEventId);
    return reward;
}

RewardInfo ResourcesSystemService::ClaimResources(const ResourcesVendorSettingId& id)
{
    ResourceVendorData& vendor = Vendor(id);
    return Grant(vendor, vendor.TakeFinished());
}

RewardInfo ResourcesSystemService::ClaimResource(const ResourcesVendorSettingId& id, size_t piece)
{
    ResourceVendorData& vendor = Vendor(id);
    return Grant(vendor, vendor.TakeFinished(piece) ? 1 : 0);
}

void ResourcesSystemService::OnDelivered(const ShopProductSettingsId& product)
{
    for (ResourceVendorData& vendor : m_Data->m_Vendors) {
        if (!vendor.m_VendorId.IsValid(Report::Silent) || !(vendor.m_VendorId->m_FinishProduct == product))
            continue;
        Advance(vendor); // what has just finished by itself isn't sold
        vendor.FinishNext();
        Advance(vendor);
        SaveAndTell();
    }
}

// --- levels

bool ResourcesSystemService::IsStageReached(const ResourcesVendorSettingId& id) const
{
    const StageSettingId& stage = GetVendor(id).Level().StageCondition;
    return stage.IsEmpty() || Service<ICastleService>().IsStageCleared(stage, StageDifficulty::Common);
}

bool ResourcesSystemService::CanUpgrade(const ResourcesVendorSettingId& id) const
{
    const ResourceVendorData& vendor = GetVendor(id);
    return vendor.m_State == ResourceVendorState::Active && !vendor.m_UpgradeInProgress
        && vendor.m_VendorLevel < id->GetMaxLevel() && IsStageReached(id)
        && Service<IInventoryController>().HasEnoughItems(PriceOf(vendor.Level().Cost));
}

bool ResourcesSystemService::UpgradeVendor(const ResourcesVendorSettingId& id)
{
    ResourceVendorData& vendor = Vendor(id);
    const ResourceVendorUpgradeData& level = vendor.Level();
    if (!CanUpgrade(id) || !Service<IInventoryController>().Consume(PriceOf(level.Cost), id->InventorySource))
        return false;
    vendor.m_UpgradeInProgress = true;
    vendor.m_TimeLeft = Service<ITimeService>().UtcNow() + level.UpgradeDuration;
    SaveAndTell();
    return true;
}

InventoryItemCreateData ResourcesSystemService::GetAccelerationCost(const ResourcesVendorSettingId& id) const
{
    return id->GetAccelerationCost(GetVendor(id).m_TimeLeft - Service<ITimeService>().UtcNow());
}

bool ResourcesSystemService::FinishUpgrade(const ResourcesVendorSettingId& id)
{
    ResourceVendorData& vendor = Vendor(id);
    if (!vendor.m_UpgradeInProgress
        || !Service<IInventoryController>().Consume({GetAccelerationCost(id)}, id->InventorySource))
        return false;
    const eng::DateTime now = Service<ITimeService>().UtcNow();
    vendor.CompleteUpgrade(now, now);
    TellUpgrade(vendor);
    SaveAndTell();
    return true;
}

} // namespace Corvane
