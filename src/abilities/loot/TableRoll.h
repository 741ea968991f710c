#pragma once

#include "abilities/AbilityIds.h"
#include "abilities/loot/RollTableSettings.h"

#include <functional>

namespace Corvane {

class IInventoryController;

/// What a caller may set for one roll; the rest follows from the player and from the table.
struct RollSetupData {
    int PlayerLevel = 0; // 0: the player's own
    int ProgressLevel = 0; // 0: how far the player is in the campaign
    std::optional<int> Count{}; // of each group's items, but for the guaranteed ones
    std::optional<bool> MergeResults{};
};

/// One roll: for whom, and with which chances.
struct TableRoll : RollSetupData {
    /// Answers another weight for an item; 0 takes it out.
    using Override = std::function<double(const ItemSettingsID& item, double weight)>;

    const IInventoryController& Inventory;
    Override Weight{}; // may be none
    RollTableSettingId Table{}; // for messages

    double WeightOf(const ItemSettingsID& item, double authored) const
    {
        return Weight ? Weight(item, authored) : authored;
    }
    void RollItemsFromGroup(const RollGroup& group, ItemList& results) const;
};

} // namespace Corvane
