#include "castle/raid/RaidService.h"
#include "framework/Condition.h"

namespace Corvane {

/// There is a stage whose loot can be had now without a battle.
class ConditionRaidForSale final : public Condition {
    DESCRIBED(ConditionRaidForSale, Condition)
    bool Holds(const IContext& context) const override { return context.Service<RaidService>().IsForSale(); }
};

} // namespace Corvane
