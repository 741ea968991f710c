#include "cards/CardService.h"
#include "cards/CharacterInventoryService.h"
#include "framework/Condition.h"

namespace Corvane {

/// The player can raise a hero, weapon or trap.
class ConditionUnitUpgradeAvailable final : public Condition {
    DESCRIBED(ConditionUnitUpgradeAvailable, Condition)
    bool OnIsTrue() const override { return GetService<CardService>()->CanLevelUpAnyCard(); }
};

/// The player's gear can become better.
class ConditionGearUpgradeAvailable final : public Condition {
    DESCRIBED(ConditionGearUpgradeAvailable, Condition)
    bool OnIsTrue() const override
    {
        const auto& gear = *GetService<CharacterInventoryService>();
        return gear.AnyEquipmentUpgradeAvailable() || gear.CanEquipBetterGems();
    }
};

} // namespace Corvane
