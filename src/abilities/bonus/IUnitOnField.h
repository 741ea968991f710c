#pragma once

#include "cards/CardIds.h"
#include "core/Locatable.h"

namespace Corvane {

/// Conditions that ask for a unit on the field: the card that brings it opens those that ask so.
class IUnitOnField : public virtual Locatable {
public:
    virtual UnitSettingId GetUnitOnField() const = 0; // empty: it must not stand there
};

} // namespace Corvane
