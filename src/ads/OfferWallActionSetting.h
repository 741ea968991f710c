#pragma once

#include "settings/SettingObject.h"
#include "ui/LocalizedTermId.h"

namespace Corvane {

/// A way to earn something by doing what others ask for.
class OfferWallActionSetting final : public SettingObject {
    DESCRIBED(OfferWallActionSetting, SettingObject)
public:
    FIELD(std::string, PlacementId); // its name at the provider
    FIELD(LocalizedTermId, BuyButtonText); // of the buttons that lead there
};

} // namespace Corvane
