#pragma once

#include "core/Locatable.h"
#include "settings/SettingIds.h"

namespace Corvane {

/// Whom the player is.
class ICharacterService : public virtual Locatable {
public:
    virtual CharacterSettingId GetEquippedCharacter() const = 0;
};

} // namespace Corvane
