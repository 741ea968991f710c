#pragma once

#include "ads/AdEvent.h"
#include "ads/AdvertisementUserData.h"
#include "engine/objects/Callback.h"
#include "engine/tasks/Task.h"
#include "platform/ConsentSnapshot.h"

namespace Corvane {

/// What becomes of something that a provider shows.
ENUMERATION(AdsStep, Displayed, Rewarded, // the player has earned it: perhaps after the end
    Hidden, // the end
    Failed) // the end, too

/// How a load has ended.
ENUMERATION(AdsLoad, Done,
    NothingToShow, // nobody pays for one just now
    Offline, Broken)

/// What a provider tells of an ad. Any of it may be missing.
struct AdInfo {
    std::string Network{}, Unit{}, Creative{};
    std::string Reason{}; // why it failed
    bool HasLeftGame = false; // the player went elsewhere meanwhile: told by those whose ads leave the game
};

/// What somebody has paid for an ad.
struct AdRevenue {
    std::string Platform; // that has sold its place
    AdInfo Ad;
    AdsImpressionType Type;
    std::string Placement;
    double Dollars; // below 0: nobody knows
    std::string Precision; // "exact", "estimated", ...
};

/// Whom its requests are for. Laws want those for children marked.
enum class AdsAudience { Children, Anybody, KnownPlayer };

/// Others' software that brings videos, and covers the game with them. Nothing here says that it keeps its
/// word: it may tell a step late, twice or never, or throw.
class IAdsProvider : public virtual Locatable {
public:
    /// Before anything else, and whenever the player answers anew: whether it can be used now. What had
    /// loaded before is gone. Otherwise nobody asks again before it has answered, however late. No, too, on
    /// devices that the platform uses for its automatic tests.
    virtual eng::Task<bool> Start(AdsAudience audience) = 0;
    virtual void Load(AdsImpressionType type) = 0;
    virtual bool IsReady(AdsImpressionType type) const = 0;

    /// The steps come with that number.
    virtual void Show(int number, AdsImpressionType type, const std::string& placement) = 0;
    virtual void Close() = 0; // whatever is shown
    virtual bool LeavesGame() const = 0; // it shows ads as apps of their own: who is back has closed them

    virtual void ShowBanner(const std::string& placement) = 0; // below the game, until it's hidden
    virtual void HideBanner() = 0;

    virtual void Track(const AdEvent& event) = 0;

    /// A form of its own, in which players answer anew: a second way to it, where the platform's fails.
    virtual eng::Task<ConsentSnapshot> AskConsent() = 0;

    eng::Notice<AdsImpressionType, AdsLoad, const AdInfo&> Loaded;
    eng::Notice<int, AdsStep, const AdInfo&> Happened;
    eng::Notice<const AdRevenue&> Paid;
    eng::Notice<> Clicked; // an ad of any type
    eng::Notice<int> BannerChanged; // to that height, in pixels; 0: there is none
};

} // namespace Corvane
