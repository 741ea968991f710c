#pragma once

#include "core/Locatable.h"
#include "engine/text/PlayerFormat.h"
#include "quests/Deeds.h"
#include "settings/ShortId.h"
#include "ui/LocalizedTermId.h"

namespace Corvane {

class IContext;

/// As players read large counts: "9500", "12,345", "1.5M".
inline std::string FormatCount(int count)
{
    constexpr int Million = 1'000'000, Billion = 1'000'000'000;
    return count < Million ? eng::countForPlayer(count)
        : count < Billion  ? eng::formatForPlayer("{0:0.##}M", std::floor(count / 1e4) / 100)
                           : eng::formatForPlayer("{0:0.###}B", std::floor(count / 1e6) / 1000);
}

/// One thing that a quest asks for. How far the player is stands in the quest's own record.
class GoalSettings : public virtual Locatable {
    DESCRIBED(GoalSettings)
public:
    FIELD(ShortId, ID); // tells the goals of one quest apart; a single one needs none
    FIELD(LocalizedTermId, Description); // {0}: how many, {1}: of what
    FIELD(bool, FollowsSettings) = false; // who has the quest already gets a new target, too

    std::string GetDescription(int target) const
    {
        return Description.GetTranslationFormatted(FormatCount(target), Subject(target));
    }

    virtual int Target() const = 0;
    virtual eng::Guid Thing() const { return {}; } // that it's about, if it's only one
    virtual bool IsMeasured() const { return false; } // the count is read from the game, not added up
    /// The new count: whenever the quest begins to be watched, which may be long after it was given.
    virtual int OnActivate(int count, IContext& context) const = 0;
    virtual int OnDeed(int count, const Deed& deed, IContext& context) const = 0;
    /// Of all that was counted, what players would count, too: days in a row are lost with the first gap.
    virtual int CountThatHolds(int count, const IContext&) const { return count; }

protected:
    virtual std::string Subject(int) const { return {}; } // as players call it, for this target
};

} // namespace Corvane
