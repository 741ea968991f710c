#pragma once

#include "core/Locatable.h"
#include "engine/tasks/Task.h"
#include "engine/types/Described.h"
#include "framework/scenes/SceneIds.h"

#include <vector>

namespace Corvane {

class DependencyLocator;
class ScreenHolder;

ENUMERATION(LoadingType,
    OnlyThisAndAdditiveAreLoaded, // all other scenes are unloaded
    AdditivelyLoadThisAndAdditive) // nothing is

/// What a scenery wants of its scene.
struct SceneRequest {
    SceneSettingId SceneId;
    std::vector<SceneSettingId> AdditiveScenes{};
    LoadingType Type = LoadingType::AdditivelyLoadThisAndAdditive;
    const DependencyLocator* DataDelivery = nullptr; // for the scene; it lives until the operation has ended
};

/// Both end with the failure if there was one.
struct SceneOperation {
    eng::Task<> Initialized; // the scene's context and screens can be used
    eng::Task<> Finished;
};

/// Opens, switches and closes scenes, one request at a time: a new one may come when the last has ended.
class ISceneService : public virtual Locatable {
public:
    virtual SceneSettingId GetCurrentSceneId() const = 0;
    virtual ScreenHolder* GetScreenHolder(const SceneSettingId& sceneId) const = 0; // none unless it's loaded

    /// Whether there is anything to load or unload.
    virtual bool ShouldDoSomething(const SceneRequest& request) const = 0;
    enum class Switch { No, Yes };
    virtual SceneOperation LoadScene(const SceneRequest& request, Switch switchToScene) = 0;
    virtual eng::Task<> SwitchToScene(const SceneRequest& request) = 0; // to a loaded one
};

} // namespace Corvane
