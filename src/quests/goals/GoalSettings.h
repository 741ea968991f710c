#pragma once

#include "core/Locatable.h"
#include "quests/Deeds.h"
#include "settings/ShortId.h"
#include "ui/LocalizedTermId.h"

namespace Corvane {

class IContext;

/// One thing that a quest asks for. How far the player is stands in the quest's own record.
class GoalSettings : public virtual Locatable {
    DESCRIBED(GoalSettings)
public:
    FIELD(ShortId, ID); // tells the goals of one quest apart; a single one needs none
    FIELD(LocalizedTermId, Description); // {0}: how many, {1}: of what

    std::string GetDescription(int target) const
    {
        return Description.GetTranslationFormatted(target, Subject());
    }

    virtual int Target() const = 0;
    virtual bool IsMeasured() const { return false; } // the count is read from the game, not added up
    /// The new count: whenever the quest begins to be watched, which may be long after it was given.
    virtual int OnActivate(int count, IContext& context) const = 0;
    virtual int OnDeed(int count, const Deed& deed, IContext& context) const = 0;

protected:
    virtual std::string Subject() const { return {}; } // as players call it
};

} // namespace Corvane
