#pragma once

#include "castle/CastleIds.h"
#include "engine/data/DateTime.h"
#include "framework/Condition.h"
#include "inventory/InventoryIds.h"
#include "inventory/InventoryItemCreateData.h"
#include "inventory/InventorySource.h"
#include "settings/SettingsCollection.h"
#include "ui/LocalizedTermId.h"

namespace Corvane {

/// One level of a building.
struct ResourceVendorUpgradeData {
    DESCRIBED(ResourceVendorUpgradeData)
    FIELD(int, StorageCapacity) = 4; // pieces
    FIELD(eng::TimeSpan, GenerationDuration); // of a piece
    // To the next level, once that stage is cleared.
    FIELD(StageSettingId, StageCondition);
    FIELD(InventoryItemCreateData, Cost);
    FIELD(eng::TimeSpan, UpgradeDuration);
};

/// A building at the castle that makes something piece by piece, also while the game is closed.
class ResourcesVendorSetting final : public SettingObject {
    DESCRIBED(ResourcesVendorSetting, SettingObject)
public:
    FIELD(LocalizedTermId, m_ResourceName); // the building's
    FIELD(LocalizedTermId, m_Description);
    FIELD(eng::AssetAddress, m_SiteAsset); // where it can be built
    FIELD(eng::AssetAddress, m_UpgradeVisualAsset); // while people work on it
    FIELD(eng::AssetAddress, m_VisualAsset);
    FIELD(InventoryItemCreateData, m_GeneratedResource); // a piece
    FIELD(std::unique_ptr<Condition>, m_UnlockCondition);
    FIELD(InventoryItemCreateData, m_BuildCost);
    FIELD(eng::TimeSpan, m_BuildingTime);
    FIELD(std::vector<ResourceVendorUpgradeData>, m_UpgradeData); // level 1 first
    // What it costs to end an upgrade at once.
    FIELD(ItemSettingsID, m_AccelerationCurrency);
    FIELD(float, m_AccelerationMaxMinutes) = 7800;
    FIELD(int, m_AccelerationMaxCost) = 550;
    FIELD(int, m_AccelerationMinCost) = 5;
    FIELD(float, m_AccelerationExponent) = 0.85f;
    FIELD(Corvane::InventorySource, InventorySource);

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
