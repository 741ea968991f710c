#pragma once

#include "ads/AdIds.h"
#include "ads/AdvertisementUserData.h"
#include "framework/Condition.h"
#include "inventory/IItemSettings.h"
#include "settings/SettingObject.h"
#include "tutorial/TutorialIds.h"
#include "ui/UiIds.h"

namespace Corvane {

/// A place in the game where players may watch something.
class AdvertisementActionSetting final : public SettingObject, public ILocatorSettings {
    DESCRIBED(AdvertisementActionSetting, SettingObject)
public:
    FIELD(AdsImpressionType, Type) = AdsImpressionType::RewardedVideo;
    FIELD(std::string, PlacementId); // its name at the provider
    FIELD(std::unique_ptr<Corvane::Condition>, Condition); // of the offer; none: always
    FIELD(bool, ShowWaitScenery) = true; // a button covers the game until its video does
};

/// Which kinds of advertisements there are at all, and what advertisers hear of.
class AdvertisementCommonSetting final : public SettingObject, public ILocatorSettings {
    DESCRIBED(AdvertisementCommonSetting, SettingObject)
public:
    FIELD(bool, m_RewardedVideoModuleEnabled) = true;
    FIELD(bool, m_InterstitialModuleEnabled) = true;
    FIELD(bool, m_BannerModuleEnabled) = true;
    FIELD(bool, m_OfferWallEnabled) = true;
    FIELD(AdvertisementActionSettingId, DefaultBanner); // below the game from the start on; empty: none
    FIELD(ScenerySettingId, WaitForAdScenery); // until a video covers the game; may be empty
    FIELD(ItemSettingsID, GemCurrency);
    FIELD(TutorialSettingId, IntroTutorial); // who has finished it knows the game

    bool IsEnabled(AdsImpressionType type) const
    {
        const bool enabled[] = {false, m_InterstitialModuleEnabled, m_RewardedVideoModuleEnabled,
            m_BannerModuleEnabled, m_OfferWallEnabled};
        return enabled[static_cast<size_t>(type)];
    }
};

} // namespace Corvane
