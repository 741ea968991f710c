#pragma once

#include "cards/estimates/IUpgradeAdvisor.h"
#include "cards/estimates/SideStrength.h"

namespace Corvane {

class EquipmentInventoryItem;

/// The next level of something.
struct UpgradeStep {
    UpgradeKind Kind;
    eng::Guid Thing;
    std::string Name;
    int Level; // that it leads to
    ItemList Price;
    SideRise Rise{};
};

/// Of all that the player has and that can still rise, whether it can be paid or not.
std::vector<UpgradeStep> GetUpgradeSteps(IContext& context);
/// All gear is for the same group.
void AddGearLevels(SideRise& rise, const EquipmentInventoryItem& item, int levels);

} // namespace Corvane
