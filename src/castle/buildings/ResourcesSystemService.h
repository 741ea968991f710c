#pragma once

#include "castle/buildings/ResourceSystemUserData.h"
#include "core/Lifecycle.h"
#include "engine/objects/Callback.h"
#include "framework/IGameState.h"
#include "framework/UsesContext.h"
#include "inventory/RewardInfo.h"
#include "shop/IPurchaseService.h"

namespace Corvane {

/// Tells the screens of buildings which one they show.
struct ResourceVendorScreenData final : Locatable {
    ResourcesVendorSettingId Vendor;
};

/// The buildings that the player has at the castle. What can't be paid, or isn't possible now, changes
/// nothing.
class ResourcesSystemService final : public IStarteableWithContext,
                                     public ISlowUpdate,
                                     public IGameplayState,
                                     public UsesContext {
public:
    void OnStart(IContext& context) override;

    eng::Notice<> Changed;
    const ResourceVendorData& GetVendor(const ResourcesVendorSettingId& id) const;
    bool HasNotification(const ResourcesVendorSettingId& id) const; // there is something to do
    void SetSeen(const ResourcesVendorSettingId& id) { std::erase(m_JustActivated, id); }

    bool CanBuild(const ResourcesVendorSettingId& id) const;
    bool BuildVendor(const ResourcesVendorSettingId& id);

    InventoryItemCreateData GetVendorResource(const ResourcesVendorSettingId& id) const; // for a piece
    RewardInfo ClaimResources(const ResourcesVendorSettingId& id); // all finished ones
    RewardInfo ClaimResource(const ResourcesVendorSettingId& id, size_t piece); // that one, if it is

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
    RewardInfo Grant(ResourceVendorData& vendor, int pieces);
    bool Advance(ResourceVendorData& vendor);
    void TellUpgrade(const ResourceVendorData& vendor) const;
    void SaveAndTell();
    void OnDelivered(const ShopProductSettingsId& product);

    ResourceSystemUserData* m_Data = nullptr;
    std::vector<ResourcesVendorSettingId> m_JustActivated; // since the start, and not seen yet
    bool m_GameplayRunning = false;
};

} // namespace Corvane
