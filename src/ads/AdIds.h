#pragma once

#include "settings/SettingsID.h"

namespace Corvane {

using AdvertisementActionSettingId = SettingsID<class AdvertisementActionSetting>;
using OfferWallActionSettingId = SettingsID<class OfferWallActionSetting>;

} // namespace Corvane
