#pragma once

#include "core/Locatable.h"
#include "engine/types/Described.h"

namespace Corvane {

ENUMERATION(UpgradeType, CASTLE, CASTLE_SKILL, WALL, WALL_SKILL, UNIT, EQUIPMENT, MINE)
ENUMERATION(SkinType, CASTLE, CHARACTER, WALL)

/// Tells analytics what players do: one call for each event, with plain values.
class IAnalyticGameService : public virtual Locatable {
public:
    virtual void SetMaxStageReachedProperty(int stageNumber) = 0;
    virtual void Upgrade(UpgradeType type, std::string_view name, int level) = 0;
    virtual void PurchaseSkin(
        SkinType type, std::string_view skinName, std::string_view currency, double value)
        = 0;
};

} // namespace Corvane
