#pragma once

#include "ads/AdEvent.h"
#include "ads/AdvertisementUserData.h"
#include "ads/IAdvertisementPlayer.h"
#include "core/Messages.h"
#include "engine/data/DateTime.h"

namespace Corvane {

/// What others show above the game.
struct AdOnScreen {
    AdsImpressionType Type = AdsImpressionType::None;
    std::string Placement; // stays when the ad has gone: failures may follow it
};

/// Videos and offers of others that players may take up for a reward.
class IAdvertisementService : public IAdvertisementPlayer {
public:
    virtual bool IsVideoAvailable(const AdvertisementActionSettingId& action) const = 0;
    /// The player sees that he may watch one. Advertisers count that, each time.
    virtual void TellOpportunity(const AdvertisementActionSettingId& action) = 0;
    virtual AdOnScreen GetAdOnScreen() const = 0;

    virtual bool IsOfferWallAvailable(const OfferWallActionSettingId& action) const = 0;
    virtual eng::Task<bool> ShowOfferWall(OfferWallActionSettingId action) = 0; // whether an offer was done
    virtual void OfferWallCheckRewards() = 0; // some offers pay later
    virtual void RefreshOfferWallUserTags() = 0; // the player has changed

    /// Below the game, as soon as there is one and while the player has no time without ads. An empty id
    /// takes it away.
    virtual void ShowBanner(const AdvertisementActionSettingId& action) = 0;

    /// Makes the time without ads that much longer, or starts it.
    virtual void SetNoAds(eng::TimeSpan duration) = 0; // on top of what is left
    virtual void KeepNoAds(eng::TimeSpan duration) = 0; // so long from now on, at least
    virtual void ReduceNoAds(eng::TimeSpan duration) = 0;

    /// Tells advertisers of it, if the player lets them know him.
    virtual void TrackAnalyticsEvent(const AdEvent& event) = 0;
};

namespace AdvertisementMessages {
inline const MessageChannel<const AdvertisementActionSettingId&> ADS_SEEN_ACTION("ADS_SEEN_ACTION", 8);
inline const MessageChannel<const OfferWallActionSettingId&> OFFERWALL_SEEN_ACTION(
    "OFFERWALL_SEEN_ACTION", 9);
} // namespace AdvertisementMessages

} // namespace Corvane
