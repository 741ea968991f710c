#pragma once

#include "inventory/items/GemInventory.h"

namespace Corvane {

/// Lets this kind of gem come in these rarities, for rings only.
inline ItemSettingsID MakeRingGem(GemSetting& kind, const std::vector<RaritySettingId>& rarities)
{
    for (const RaritySettingId& rarity : rarities) {
        GemRarityInfo& info = kind.m_RI.emplace_back();
        info.RId = rarity;
        info.AllEquipSlots = false;
        info.AvailableSlots = {EquipmentSlotType::Ring};
    }
    return ItemSettingsID(kind);
}

} // namespace Corvane
