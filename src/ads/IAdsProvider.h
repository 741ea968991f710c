#pragma once

#include "ads/AdvertisementUserData.h"
#include "engine/objects/Callback.h"

namespace Corvane {

/// What becomes of something that a provider shows.
ENUMERATION(AdsStep, Displayed, Rewarded, // the player has earned it: perhaps after the end
    Hidden, // the end
    Failed) // the end, too

/// Others' software that brings videos and offers, and covers the game with them. Nothing here says that it
/// keeps its word: it may tell a step late, twice or never, or throw.
class IAdsProvider : public virtual Locatable {
public:
    /// Before anything else, and whenever the player answers anew. What had loaded before is gone.
    virtual void Start(bool mayBePersonal) = 0;
    virtual void Load(AdsImpressionType type) = 0; // nothing, if one is ready or on its way
    virtual bool IsReady(AdsImpressionType type) const = 0;

    /// The steps come with that number.
    virtual void Show(int number, AdsImpressionType type, const std::string& placement) = 0;
    virtual void Close() = 0; // whatever is shown
    eng::Notice<int, AdsStep> Happened;
};

} // namespace Corvane
