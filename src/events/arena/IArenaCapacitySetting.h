#pragma once

#include "core/Locatable.h"

namespace Corvane {

/// An effect of VIP passes: room for more arena tickets.
class IArenaCapacitySetting : public virtual Locatable {
public:
    virtual int GetAdditionalCapacity() const = 0;
};

} // namespace Corvane
