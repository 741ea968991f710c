#pragma once

#include "inventory/ItemCategory.h"
#include "inventory/widgets/ItemSlotWidget.h"

namespace Corvane {

/// Shows how many of it there are; of a chest that isn't what is in it.
inline void ShowReward(ItemSlotWidget& slot, const InventoryItemCreateData& reward)
{
    slot.SetItem(reward);
    if (reward.Sid->Category() == ItemCategory::Chest)
        slot.SetCount(reward.Count > 1 ? reward.Count : 0);
}

} // namespace Corvane
