#pragma once

#include "castle/buildings/ResourceSystemUserData.h"
#include "castle/buildings/ResourcesVendorSetting.h"
#include "core/Lifecycle.h"
#include "engine/objects/Callback.h"
#include "framework/IGameState.h"
#include "inventory/RewardInfo.h"

namespace Corvane {

class IAnalyticGameService;
class ICastleService;
class IInventoryController;
class ITimeService;

/// The buildings that the player has at the castle. What can't be paid, or isn't possible now, changes
/// nothing.
class ResourcesSystemService final : public IInitializeWithContext,
                                     public IStarteableWithContext,
                                     public ISlowUpdate,
                                     public IGameplayState {
public:
    void Initialize(IContext& context) override;
    void OnStart(IContext& context) override;

    eng::Notice<> Changed;
    const ResourceVendorData& GetVendor(const ResourcesVendorSettingId& id) const;
    bool HasNotification(const ResourcesVendorSettingId& id) const; // there is something to do

    bool CanBuild(const ResourcesVendorSettingId& id) const;
    bool BuildVendor(const ResourcesVendorSettingId& id);
    RewardInfo ClaimResources(const ResourcesVendorSettingId& id);

    bool IsStageReached(const ResourcesVendorSettingId& id) const; // that the next level needs
    bool CanUpgrade(const ResourcesVendorSettingId& id) const;
    bool UpgradeVendor(const ResourcesVendorSettingId& id);
    InventoryItemCreateData GetAccelerationCost(const ResourcesVendorSettingId& id) const;
    bool FinishUpgrade(const ResourcesVendorSettingId& id); // for that price

private:
    void OnSlowUpdate(float time) override;
    void ChangeGameplayState(bool gameplayRunning) override { m_GameplayRunning = gameplayRunning; }
    ResourceVendorData& Vendor(const ResourcesVendorSettingId& id);
    bool Tick(ResourceVendorData& vendor, eng::DateTime now);
    bool Produce(ResourceVendorData& vendor, eng::DateTime until) const;
    void CompleteUpgrade(ResourceVendorData& vendor);
    void SaveAndTell();

    IContext* m_Context = nullptr;
    IInventoryController* m_Inventory = nullptr;
    IAnalyticGameService* m_Analytics = nullptr;
    const ICastleService* m_CastleService = nullptr;
    const ITimeService* m_TimeService = nullptr;
    ResourceSystemUserData* m_Data = nullptr;
    bool m_GameplayRunning = false;
};

} // namespace Corvane
