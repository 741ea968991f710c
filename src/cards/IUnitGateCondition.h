#pragma once

#include "core/Locatable.h"

namespace Corvane {

/// Conditions that wait for a unit's card to reach a level.
class IUnitGateCondition : public virtual Locatable {
public:
    virtual int GetRequiredLevel() const = 0;
};

} // namespace Corvane
