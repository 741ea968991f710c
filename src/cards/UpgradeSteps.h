#pragma once

#include "cards/IUpgradeAdvisor.h"
#include "cards/SideStrength.h"

namespace Corvane {

/// The next level of something.
struct UpgradeStep {
    UpgradeKind Kind;
    eng::Guid Thing;
    std::string Name;
    ItemList Price;
    SideRise Rise{};
};

/// Of all that the player has and that can still rise, whether it can be paid or not.
std::vector<UpgradeStep> GetUpgradeSteps(IContext& context);

} // namespace Corvane
