#pragma once

#include "engine/tasks/Promise.h"
#include "framework/Context.h"
#include "framework/scenes/ISceneService.h"
#include "ui/sceneries/ISceneryService.h"
#include "ui/sceneries/SceneryStack.h"
#include "ui/screens/ScreenHolder.h"

namespace Corvane {

class ICrashService;
class ScenerySetting;

/// What every operation works with.
struct SceneryTools {
    ISceneService& Scenes;
    SceneryStack& Stack;
    ICrashService& CrashService;
    bool LowLevelDevice = false;
};

/// One request to the scenery service. It runs alone.
class SceneryOperation {
public:
    SceneryOperation(const SceneryTools& tools, SceneryData data);
    virtual ~SceneryOperation() = default;

    virtual eng::Task<> Process() = 0;
    void Fail(); // ends all waits

    const eng::Promise<std::shared_ptr<ScreenItem>> Shown;
    const eng::Promise<> Finished;

protected:
    ScreenHolder* CurrentHolder() const { return Scenes.GetScreenHolder(Scenes.GetCurrentSceneId()); }
    ScreenHolder& RequireHolder(const SceneSettingId& sceneId) const;
    SceneRequest RequestFor(const ScenerySetting& setting, const SceneSettingId& sceneId) const;
    void Report(const std::string& what) const;

    ISceneService& Scenes;
    SceneryStack& Stack;
    RuntimeDataDelivery Data;

private:
    ICrashService& m_CrashService;
    bool m_LowLevelDevice;
    SceneryData m_Records; // what `Data` finds
};

/// Opens a scenery, in this scene or another one.
class ShowOperation final : public SceneryOperation {
public:
    ShowOperation(
        const SceneryTools& tools, const ScenerySettingId& sceneryId, SceneryStack::At at, SceneryData data);
    eng::Task<> Process() override;

private:
    eng::Task<std::shared_ptr<ScreenItem>> ShowHere(ScreenHolder& holder);
    eng::Task<std::shared_ptr<ScreenItem>> ShowInScene(SceneSettingId sceneId);
    void ForgetOldVisits();
    void AddStackPath();

    ScenerySettingId m_SceneryId;
    const ScenerySetting& m_Setting;
    SceneryStack::At m_At;
};

/// Closes one scenery; on top, the one before it comes back, with its scene.
class CloseOperation final : public SceneryOperation {
public:
    CloseOperation(const SceneryTools& tools, const ScenerySettingId& sceneryId, SceneryData data);
    eng::Task<> Process() override;

private:
    eng::Task<> CloseCovered(SceneryStackObject closed);
    eng::Task<> CloseTop(SceneryStackObject closed, SceneryStackObject revealed);
    eng::Task<> GoBackToScene(SceneryStackObject closed, SceneryStackObject revealed);
    eng::Task<> RevealHere(SceneryStackObject closed, SceneryStackObject revealed);

    ScenerySettingId m_SceneryId;
};

/// Closes everything above a scenery.
class CloseUntilOperation final : public SceneryOperation {
public:
    CloseUntilOperation(const SceneryTools& tools, const ScenerySettingId& sceneryId,
        ISceneryService::Included included, SceneryData data);
    eng::Task<> Process() override;

private:
    eng::Task<> CloseAcrossScenes(std::vector<SceneryStackObject> closed, SceneryStackObject newTop);

    ScenerySettingId m_SceneryId;
    ISceneryService::Included m_Included;
};

} // namespace Corvane
