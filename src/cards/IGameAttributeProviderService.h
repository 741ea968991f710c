#pragma once

#include "core/Locatable.h"

#include <cstdint>

namespace Corvane {

/// How strong the player's side is by all that the player owns. CardMessages::CHARACTER_POWER tells changes.
class IGameAttributeProviderService : public virtual Locatable {
public:
    virtual int64_t GetPlayerCharacterPower() const = 0;
    /// After any change of what makes it up: nothing else computes it again, but for the start of a run.
    virtual void RebuildAttributeProviders() = 0;
};

} // namespace Corvane
