#pragma once

#include "core/Locatable.h"
#include "engine/data/Guid.h"

namespace Corvane {

/// A widget by which the player reaches one thing: a piece of gear, a skill. Ways to things point at it.
class IStandsFor : public virtual Locatable {
public:
    virtual eng::Guid GetThing() const = 0; // its settings
};

} // namespace Corvane
