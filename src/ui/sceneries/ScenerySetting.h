#pragma once

#include "framework/scenes/ISceneService.h"
#include "ui/UiIds.h"
#include "ui/screens/ScreenSetting.h"

namespace Corvane {

/// A place of the game that players go to: its screen, and the scene it lives in.
class ScenerySetting final : public ScreenSetting {
    DESCRIBED(ScenerySetting, ScreenSetting)
public:
    FIELD(bool, AnyScene) = false; // shown wherever the player is: SceneId doesn't count
    FIELD(SceneSettingId, SceneId);
    FIELD(ScreenSettingID, ScreenId); // without a template of its own, the screen that it shares

    FIELD(bool, HasLowLevelScheme) = false; // weak devices load the scene in another way
    FIELD(LoadingType, LLScheme) = LoadingType::AdditivelyLoadThisAndAdditive;
    FIELD(LoadingType, SceneLoadingScheme) = LoadingType::AdditivelyLoadThisAndAdditive;
    FIELD(bool, HasPreloadScenes) = false;
    FIELD(std::vector<SceneSettingId>, LowAdditiveScenes);
    FIELD(std::vector<SceneSettingId>, AdditiveScenes);

    FIELD(bool, HasCloseScenery) = false; // on top, closing it shows another one: "Really quit?"
    FIELD(ScenerySettingId, CloseSceneryId);
    FIELD(bool, OnlyLastInstance) = false; // ... only when it isn't open a second time below

    FIELD(bool, OnlyForInitLoad) = false; // the way back remembers another one in its place
    FIELD(ScenerySettingId, RegisterSceneryId);
    FIELD(bool, AddStackPathBefore) = false; // the way back leads through these, the first one deepest
    FIELD(std::vector<ScenerySettingId>, AddStackPathSceneries);

    void Initialize() override
    {
        if (!ScreenTemplate.isEmpty())
            ScreenId = *this;
    }
    LoadingType GetScheme(bool useLowLevelScheme) const
    {
        return useLowLevelScheme && HasLowLevelScheme ? LLScheme : SceneLoadingScheme;
    }
    std::vector<SceneSettingId> GetAdditiveScenes(bool useLowLevelScheme) const
    {
        if (!HasPreloadScenes)
            return {};
        return useLowLevelScheme && HasLowLevelScheme ? LowAdditiveScenes : AdditiveScenes;
    }
};

class ScenerySettingCollection : public SettingsCollection<ScenerySetting> {
    DESCRIBED(ScenerySettingCollection, SettingsCollection<ScenerySetting>)
};

} // namespace Corvane
