#pragma once

#include "inventory/InventoryItemCreateData.h"

namespace Corvane {

/// What became of a grant. Screens that show it get it as their data.
struct RewardInfo : Locatable {
    ItemList Rewards;
    std::vector<int> RewardInventoryUids; // for each reward, the item it went to
    ItemList LostRewards; // what couldn't be added
    std::string Message;
    bool CanUserDoubleGolds = true;

    void AddMerge(const RewardInfo& other);
    int GetFirstRewardUid() const { return RewardInventoryUids.empty() ? -1 : RewardInventoryUids.front(); }
};

} // namespace Corvane
