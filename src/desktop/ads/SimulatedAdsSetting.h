#pragma once

#include "engine/assets/AssetRef.h"
#include "settings/SettingObject.h"

namespace Corvane {

/// What stands in for advertisers on this device. Without windows everything is seen to its end.
class SimulatedAdsSetting final : public SettingObject, public ILocatorSettings {
    DESCRIBED(SimulatedAdsSetting, SettingObject)
public:
    FIELD(eng::AssetAddress, Window); // its root has a SimulatedAdWindow
    FIELD(eng::AssetAddress, Banner); // its root has a SimulatedBanner
    FIELD(float, Seconds) = 5;
    FIELD(int, OfferReward) = 10; // in the offer wall's currency
};

} // namespace Corvane
