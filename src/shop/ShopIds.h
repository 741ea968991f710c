#pragma once

#include "settings/SettingsID.h"

namespace Corvane {

using ShopProductSettingsId = SettingsID<class ShopProductSettings>;
using SpecialOfferSettingID = SettingsID<class SpecialOfferSetting>;

} // namespace Corvane
