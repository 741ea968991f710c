#pragma once

#include "core/Locatable.h"

namespace Corvane {

/// The player's level, from 1. It never goes down.
class IUserLevelService : public virtual Locatable {
public:
    virtual int GetLevel() const = 0;
};

} // namespace Corvane
