#include "ads/AdvertisementUserData.h"
#include "framework/UsesContext.h"
#include "offers/segments/UserSegmentSettings.h"

namespace Corvane {

/// By the videos that a player has watched for a reward.
class UserSegmentAdsWatchedSettings final : public UserSegmentSettings {
    DESCRIBED(UserSegmentAdsWatchedSettings, UserSegmentSettings)
    float Measure(IContext& context) const override
    {
        return static_cast<float>(
            context.UserData<AdvertisementUserData>().GetImpression(AdsImpressionType::RewardedVideo));
    }
};

} // namespace Corvane
