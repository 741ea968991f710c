#pragma once

#include "ads/AdIds.h"
#include "ads/AdvertisementUserData.h"
#include "framework/Condition.h"
#include "settings/SettingObject.h"

namespace Corvane {

/// A place in the game where players may watch something.
class AdvertisementActionSetting final : public SettingObject {
    DESCRIBED(AdvertisementActionSetting, SettingObject)
public:
    FIELD(AdsImpressionType, Type) = AdsImpressionType::RewardedVideo;
    FIELD(std::string, PlacementId); // its name at the provider
    FIELD(std::unique_ptr<Corvane::Condition>, Condition); // of the offer; none: always
};

} // namespace Corvane
