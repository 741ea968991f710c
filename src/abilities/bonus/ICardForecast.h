#pragma once

#include "abilities/attributes/ItemAttribute.h"
#include "core/Locatable.h"

#include <string>

namespace Corvane {

class BonusAbilitySetting;

/// Knows what a card would do in the present battle, before it is taken. Between battles it only knows the
/// effects, as one would begin.
class ICardForecast : public virtual Locatable {
public:
    /// What its values would add now, to all that the player has. The card itself always tells its own.
    virtual ItemAttributes GetEffects(const BonusAbilitySetting& card) const = 0;
    /// False when all that it makes more likely is certain already.
    virtual bool CanAdd(const BonusAbilitySetting& card) const = 0;
    /// Would find next to nothing to do: the side is strong enough.
    virtual bool IsIdle(const BonusAbilitySetting& card) const = 0;
    /// "Ballista: about 17 more damage a second", the same for whom it brings. Empty for cards that do
    /// something else.
    virtual std::string Describe(const BonusAbilitySetting& card) const = 0;
    /// Of the damage that those will do for whom it is: the share that only it would add, from 0 to 1.
    virtual double GetShare(const BonusAbilitySetting& card) const = 0;
};

} // namespace Corvane
