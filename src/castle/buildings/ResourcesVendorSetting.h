#pragma once

#include "castle/CastleIds.h"
#include "castle/buildings/ResourcesSetting.h"
#include "device/DeviceIds.h"
#include "framework/Condition.h"
#include "inventory/InventorySource.h"
#include "shop/ShopIds.h"
#include "ui/UiIds.h"

namespace Corvane {

/// None, where only time is needed.
inline ItemList PriceOf(const InventoryItemCreateData& cost)
{
    return cost.Sid.IsEmpty() ? ItemList() : ItemList{cost};
}

/// One level of a building.
struct ResourceVendorUpgradeData {
    DESCRIBED(ResourceVendorUpgradeData)
    FIELD(int, StorageCapacity) = 4; // pieces
    FIELD(eng::TimeSpan, GenerationDuration); // of a piece
    FIELD(bool, Reward) = false; // a piece lies there when this level is reached
    // To the next level, once that stage is cleared.
    FIELD(StageSettingId, StageCondition);
    FIELD(InventoryItemCreateData, Cost); // none: only time
    FIELD(eng::TimeSpan, UpgradeDuration);
};

/// A building at the castle that makes something, also while the game is closed.
class ResourcesVendorSetting final : public SettingObject {
    DESCRIBED(ResourcesVendorSetting, SettingObject)
public:
    FIELD(LocalizedTermId, m_ResourceName); // the building's
    FIELD(LocalizedTermId, m_Description);
    FIELD(eng::AssetAddress, m_Icon);
    FIELD(eng::AssetAddress, m_SiteAsset); // where it can be built
    FIELD(eng::AssetAddress, m_UpgradeVisualAsset); // while people work on it
    FIELD(eng::AssetAddress, m_VisualAsset);
    FIELD(NotificationSettingId, m_GameNotification); // on the device, when its store is full; may be none
    FIELD(ScenerySettingId, m_ScenerySettingId); // its own page
    FIELD(ScenerySettingId, m_BuildScreen);
    FIELD(ScenerySettingId, m_UpgradeScreen); // none: its page has that, too
    FIELD(ResourcesSettingId, m_GeneratedResource);
    FIELD(ShopProductSettingsId, m_FinishProduct); // whoever buys it has the next piece at once; may be none
    FIELD(int, m_StartingCount) = 1; // pieces that lie there when it opens
    FIELD(std::unique_ptr<Condition>, m_UnlockCondition);
    FIELD(LocalizedTermId, m_LockedText); // when it will open
    FIELD(std::unique_ptr<Condition>, m_AnnouncedCondition); // while it's locked, only then its lock is seen
    FIELD(InventoryItemCreateData, m_BuildCost); // none, and no time: it stands there once it is unlocked
    FIELD(eng::TimeSpan, m_BuildingTime);
    FIELD(std::vector<ResourceVendorUpgradeData>, m_UpgradeData); // level 1 first; at least that one
    // What it costs to end an upgrade at once.
    FIELD(ItemSettingsID, m_AccelerationCurrency);
    FIELD(float, m_AccelerationMaxMinutes) = 7800;
    FIELD(int, m_AccelerationMaxCost) = 550;
    FIELD(int, m_AccelerationMinCost) = 5;
    FIELD(float, m_AccelerationExponent) = 0.85f;
    FIELD(Corvane::InventorySource, InventorySource);

    bool HasBuildState() const { return !m_BuildCost.Sid.IsEmpty() || m_BuildingTime > eng::TimeSpan(); }
    int GetMaxLevel() const { return static_cast<int>(m_UpgradeData.size()); }
    const ResourceVendorUpgradeData& GetUpgradeData(int level) const // beyond the ends the nearest one
    {
        return m_UpgradeData.at(static_cast<size_t>(std::clamp(level, 1, std::max(GetMaxLevel(), 1)) - 1));
    }
    InventoryItemCreateData GetAccelerationCost(eng::TimeSpan left) const;
};

class ResourcesVendorSettingCollection final : public SettingsCollection<ResourcesVendorSetting> {
    DESCRIBED(ResourcesVendorSettingCollection, SettingsCollection<ResourcesVendorSetting>)
};

} // namespace Corvane
