#pragma once

#include "battle/agents/wall/WallDefendedBase.h"

namespace Corvane {

/// Knows the wall that the player has.
class IWallService : public virtual Locatable {
public:
    virtual WallSetup GetWallSetup() const = 0; // for the next run
};

} // namespace Corvane
