#pragma once

#include "cards/CardIds.h"
#include "engine/tasks/Task.h"

namespace Corvane {

/// A weapon that shows the player's character beside it.
class IWeaponCharacter {
public:
    virtual void UnloadCharacter() = 0;
    /// The present one leaves at once. The weapon works without any.
    virtual eng::Task<> LoadCharacter(CharacterSettingId character) = 0;

protected:
    ~IWeaponCharacter() = default;
};

} // namespace Corvane
