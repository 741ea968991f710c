#pragma once

#include "engine/data/Guid.h"

#include <vector>

namespace Corvane {

class BonusAbilityAttributes;
class IContext;

/// What a card can do that one can count.
enum class CardDeedKind {
    All, // damage of whom it has brought
    Since, // the same, of whom it has changed in a way that can't be told in damage
    Damage, // by attacks that only it sets off
    Share, // of all that its owner does: what it added when it was taken
    Push,
    Hold, // frozen, dazzled, in traps
    Weaken, // health that enemies lacked
    Spare, // health that the wall kept
    Delay, // seconds by which each enemy reaches the wall later
    Hurry, // or sooner: the price of a card
};
const char* TermOf(CardDeedKind kind); // {0}: how much

struct CardDeed {
    CardDeedKind Kind;
    double Factor = 1; // of what happens that is the card's own; of shares its weight among them
    eng::Guid Owner{}; // whose hits count; none: those of all weapons and heroes
    eng::Guid Cause{}; // the attack or buff; none: thorns
    double Sum = 0; // of delays the average
    int Times = 0; // of which it is that
};

/// What that card will do in the present run, if it is taken now.
std::vector<CardDeed> FindCardDeeds(IContext& context, const BonusAbilityAttributes& card);
eng::Guid GetWallOwner(IContext& context); // whose hits are the wall's

} // namespace Corvane
