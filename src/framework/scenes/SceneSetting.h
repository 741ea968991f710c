#pragma once

#include "device/IPerformanceService.h"
#include "engine/base/Values.h"
#include "framework/scenes/SceneIds.h"
#include "settings/SettingsCollection.h"
#include "ui/UiIds.h"

namespace Corvane {

/// The light of a scene on devices of one kind.
struct PerformanceDetailsSetup {
    DESCRIBED(PerformanceDetailsSetup)
    FIELD(PerformanceDetails, Details) = PerformanceDetails::Low;
    FIELD(eng::Colour, AmbientLight);
    FIELD(eng::Colour, ShadowsColor);
};

/// One scene, and what covers the screen while it loads.
class SceneSetting final : public SettingObject {
    DESCRIBED(SceneSetting, SettingObject)
public:
    FIELD(std::string, SceneName); // its file below data/scenes
    FIELD(SceneSettingId, LoadingScene); // may be empty
    FIELD(std::vector<PerformanceDetailsSetup>, DetailsSetup);
    FIELD(std::vector<ScreenSettingID>, m_PreloadScreensOnStart); // got ready before anybody asks for them

    /// Lights the active scene. Without an entry for such devices it keeps its own light.
    void SetPerformanceDetails(PerformanceDetails details) const;
};

class SceneSettingsCollection final : public SettingsCollection<SceneSetting> {
    DESCRIBED(SceneSettingsCollection, SettingsCollection<SceneSetting>)
public:
    FIELD(SceneSettingId, InitScene); // the first one; what covers it covers the start of the game
};

} // namespace Corvane
