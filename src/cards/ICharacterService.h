#pragma once

#include "cards/CardIds.h"
#include "core/Locatable.h"

namespace Corvane {

/// Whom the player is.
class ICharacterService : public virtual Locatable {
public:
    virtual CharacterSettingId GetEquippedCharacter() const = 0;
};

} // namespace Corvane
