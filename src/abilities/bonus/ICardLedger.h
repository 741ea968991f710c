#pragma once

#include "core/Locatable.h"

#include <string>

namespace Corvane {

class BonusAbilitySetting;

/// Knows what the cards of a run have promised, and what they have really brought. It stays until the next
/// run.
class ICardLedger : public virtual Locatable {
public:
    virtual void Clear() = 0;
    virtual void CardTaken(const BonusAbilitySetting& card) = 0; // its effect doesn't hold yet
    /// What the last one promised when it was taken, on a line of its own, if its deeds can't be counted.
    virtual std::string GetFigures(const BonusAbilitySetting& card) const = 0;
    /// "1.2k damage", "34 times held up". Empty for a card that changes nothing one can count.
    virtual std::string GetDeeds(const BonusAbilitySetting& card) const = 0;
    /// "Heavy Bolts so far: 450 damage": the first deed of the newest card that has any, and had time for it.
    virtual std::string GetNews() const = 0;
    /// For cards against enemies or for the wall, before they are taken: how much there is for them to do.
    virtual std::string GetOccasion(const BonusAbilitySetting& card) const = 0;
};

} // namespace Corvane
