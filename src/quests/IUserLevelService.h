#pragma once

#include "core/Locatable.h"
#include "engine/objects/Callback.h"

namespace Corvane {

/// The player's level, from 1. It never goes down.
class IUserLevelService : public virtual Locatable {
public:
    virtual int GetLevel() const = 0;

    eng::Notice<int> LevelChanged; // the new one; several levels at once are told once
};

} // namespace Corvane
