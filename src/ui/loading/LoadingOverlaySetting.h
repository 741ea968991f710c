#pragma once

#include "engine/assets/AssetRef.h"
#include "settings/SettingObject.h"

namespace Corvane {

/// What covers the screen while a run is prepared.
class LoadingOverlaySetting final : public SettingObject, public ILocatorSettings {
    DESCRIBED(LoadingOverlaySetting, SettingObject)
public:
    FIELD(eng::AssetAddress, Overlay); // its root has a LoadingOverlay; empty: nothing covers it
};

} // namespace Corvane
