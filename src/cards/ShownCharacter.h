#pragma once

#include "cards/CardIds.h"
#include "core/Locatable.h"

namespace Corvane {

/// Whom the character screens are to begin with.
struct ShownCharacter final : Locatable {
    explicit ShownCharacter(CharacterSettingId character)
        : Character(std::move(character))
    {
    }
    CharacterSettingId Character;
};

} // namespace Corvane
