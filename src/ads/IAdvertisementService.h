#pragma once

#include "ads/IAdvertisementPlayer.h"
#include "core/Messages.h"
#include "engine/data/DateTime.h"

namespace Corvane {

/// Videos and offers of others that players may take up for a reward.
class IAdvertisementService : public IAdvertisementPlayer {
public:
    /// Whether one is ready; if none is, it starts to load one.
    virtual bool IsVideoAvailable(const AdvertisementActionSettingId& action) = 0;
    virtual bool IsOfferWallAvailable(const OfferWallActionSettingId& action) = 0;
    virtual eng::Task<bool> ShowOfferWall(OfferWallActionSettingId action) = 0; // whether an offer was done

    /// Makes the time without ads that much longer, or starts it.
    virtual void SetNoAds(eng::TimeSpan duration) = 0;
    virtual void ReduceNoAds(eng::TimeSpan duration) = 0;
};

namespace AdvertisementMessages {
inline const MessageChannel<const AdvertisementActionSettingId&> ADS_SEEN_ACTION("ADS_SEEN_ACTION", 8);
} // namespace AdvertisementMessages

} // namespace Corvane
