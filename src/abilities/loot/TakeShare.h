#pragma once

#include "abilities/loot/RollTableSettings.h"

namespace Corvane {

/// So much of each reward; it may be more than 1. What comes to nothing is left out.
inline RewardPreview TakeShare(RewardPreview rewards, float share)
{
    for (RewardItemPreview& reward : rewards)
        for (int* count : {&reward.ItemCount, &reward.Least})
            *count = eng::nearestInt(static_cast<float>(*count) * share);
    std::erase_if(rewards, [](const RewardItemPreview& reward) { return reward.ItemCount <= 0; });
    return rewards;
}

} // namespace Corvane
