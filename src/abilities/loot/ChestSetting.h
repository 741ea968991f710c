#pragma once

#include "abilities/AbilityIds.h"
#include "abilities/loot/RollTableSettings.h"
#include "inventory/ItemSettings.h"
#include "ui/UiIds.h"

namespace Corvane {

/// A chest is an item that stands for one roll of its loot table.
class ChestSetting final : public ItemSettings, public IItemDescription, public IMultiItemSettings {
    DESCRIBED(ChestSetting, ItemSettings)
public:
    FIELD(LocalizedTermId, m_Description);
    FIELD(RollTableSettingId, m_RollTableId);
    FIELD(bool, m_ShowRolltableItemCount) = false; // players are told how many things are in it
    FIELD(ScenerySettingId, m_ChestSceneryId); // opens it when it comes from the inventory
    FIELD(eng::AssetAddress, m_OpenRewardTemplate); // a model whose clip "attack" lifts the lid

    int Category() const override { return ItemCategory::Chest; }
    bool IsStackable() const override { return true; }
    std::string GetDescription() const override { return m_Description.GetTranslation(); }
    eng::Int2 GetItemCount() const override
    {
        return m_ShowRolltableItemCount ? m_RollTableId->GetItemCount() : eng::Int2(1);
    }
    const eng::AssetAddress& GetItemIcon() const override { return MainIcon; }
};

class ChestSettingCollection final : public SettingsCollection<ChestSetting> {
    DESCRIBED(ChestSettingCollection, SettingsCollection<ChestSetting>)
public:
    FIELD(ScenerySettingId, ChestScenery); // opens chests that never were in the inventory
};

} // namespace Corvane
