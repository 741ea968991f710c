#pragma once

#include "cards/CardIds.h"
#include "core/Locatable.h"

namespace Corvane {

/// Conditions that wait for a unit's card to reach a level.
class IUnitGateCondition : public virtual Locatable {
public:
    virtual const UnitSettingId& GetRequiredUnit() const = 0;
    virtual int GetRequiredLevel() const = 0;
};

} // namespace Corvane
