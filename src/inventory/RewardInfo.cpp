/*
 * Merges one grant's result into another, so that several can be shown as one. Message and
 * CanUserDoubleGolds stay as they are here.
 */
#include "inventory/RewardInfo.h"

namespace Corvane {

void RewardInfo::AddMerge(const RewardInfo& other)
{
    for (size_t i = 0; i < other.Rewards.size(); ++i) {
        // Rewards without an id count as -1, so they still merge with others of their kind that
        // have none.
        const int uid = i < other.RewardInventoryUids.size() ? other.RewardInventoryUids[i] : -1;
        size_t place = 0;
        // A freed id may name another item by now: the kind must agree too.
        while (place < Rewards.size()
            && (RewardInventoryUids[place] != uid || !(Rewards[place].Sid == other.Rewards[i].Sid)))
            ++place;
        if (place < Rewards.size()) {
            Rewards[place].Count = AddCounts(Rewards[place].Count, other.Rewards[i].Count);
        } else {
            // Both lists grow together, because an index must mean the same reward in each.
            Rewards.push_back(other.Rewards[i]);
            RewardInventoryUids.push_back(uid);
        }
    }
    LostRewards.insert(LostRewards.end(), other.LostRewards.begin(), other.LostRewards.end());
    MergeStackableItems(LostRewards);
}

} // namespace Corvane
