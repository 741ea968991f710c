#pragma once

#include "inventory/IItemSettings.h"

namespace Corvane {

/// How many of an item a full stock holds, and what may go beyond. Features that fill or show stocks ask; the
/// inventory itself refuses nothing.
struct ItemLimits {
    DESCRIBED(ItemLimits)
    FIELD(ItemSettingsID, Item);
    FIELD(int, Max) = 100;
    FIELD(int, Overflow) = 0;
};

class InventorySetting final : public SettingObject, public ILocatorSettings {
    DESCRIBED(InventorySetting, SettingObject)
public:
    FIELD(std::vector<ItemLimits>, m_Limits);

    /// The most that fits, and the overflow.
    std::pair<int, int> GetItemCountLimit(const ItemSettingsID& item) const
    {
        for (const ItemLimits& limit : m_Limits)
            if (limit.Item == item)
                return {limit.Max, limit.Overflow};
        return {INT32_MAX, 0};
    }
};

} // namespace Corvane
