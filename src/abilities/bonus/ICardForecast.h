#pragma once

#include "abilities/attributes/ItemAttribute.h"
#include "core/Locatable.h"
#include "engine/types/Described.h"

#include <string>

namespace Corvane {

class BonusAbilitySetting;

ENUMERATION(CardPromiseKind,
    Nothing, // that one can tell before
    Damage, // a second, by whom it is for
    Strong, // whoever it is for does enough already
    TrapHit, // what an enemy loses
    TrapEnough, // the same, and more than any common enemy has
    TrapStrong, // it was so before
    TrapIdle, // few enemies come so far
    WallShots, // damage a second
    WallShotsLater, // nobody has come near yet
    Weaker, // health that enemies bring, a second
    Health) // of the wall

/// What a card would bring in the present battle.
struct CardPromise {
    CardPromiseKind Kind = CardPromiseKind::Nothing;
    std::string Who{}; // does it; empty for enemies
    double Now = 0, Then = 0; // without the card, and with it
};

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
    virtual CardPromise GetPromise(const BonusAbilitySetting& card) const = 0;
    /// The same in words: "Ballista: about 17 more damage a second". Empty for nothing.
    virtual std::string Describe(const BonusAbilitySetting& card) const = 0;
    /// Of the damage that those will do for whom it is: the share that only it would add, from 0 to 1.
    virtual double GetShare(const BonusAbilitySetting& card) const = 0;
};

} // namespace Corvane
