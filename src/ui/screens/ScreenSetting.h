#pragma once

#include "device/IPerformanceService.h"
#include "engine/assets/AssetRef.h"
#include "settings/SettingsCollection.h"

namespace Corvane {

/// One screen: its template, and when that is given back.
class ScreenSetting : public SettingObject {
    DESCRIBED(ScreenSetting, SettingObject)
public:
    FIELD(eng::AssetAddress, ScreenTemplate); // what it shows
    FIELD(bool, m_UnloadOnDeinit) = true; // the template goes with the screen
    FIELD(bool, m_UnloadByPerformanceOnRemoveFromStack) = false; // a closed screen goes on weak devices
    FIELD(PerformanceDetails, m_UnloadPerformance) = PerformanceDetails::High; // the best device it goes on
};

} // namespace Corvane
