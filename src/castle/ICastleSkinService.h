#pragma once

#include "castle/CastleIds.h"
#include "core/Locatable.h"

namespace Corvane {

/// Knows the look of the player's castle.
class ICastleSkinService : public virtual Locatable {
public:
    virtual CastleSkinSettingsId GetEquipped() const = 0;
};

} // namespace Corvane
