#pragma once

#include "core/Locatable.h"

namespace Corvane {

class BonusAbilityRollData;

/// Decides about cards in the player's place, at once and without a screen. The game itself has none: those
/// who play it by program register one.
class ICardChooser : public virtual Locatable {
public:
    virtual void Choose(BonusAbilityRollData& roll) = 0;
};

} // namespace Corvane
