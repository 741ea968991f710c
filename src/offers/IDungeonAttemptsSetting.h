#pragma once

#include "core/Locatable.h"

namespace Corvane {

/// What a VIP pass gives for dungeons.
class IDungeonAttemptsSetting : public virtual Locatable {
public:
    virtual int GetAdditionalAttends() const = 0; // attempts a day, on top
};

} // namespace Corvane
