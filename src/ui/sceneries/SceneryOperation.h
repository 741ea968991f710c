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

/// What shows an entry of the way back.
ShownScreen GetShown(const ISceneService& scenes, const SceneryStackObject& entry);

/// One request to the scenery service. It runs alone: it changes the way back, and the screens of all scenes
/// follow that.
class SceneryOperation {
public:
    explicit SceneryOperation(const SceneryTools& tools);
    virtual ~SceneryOperation() = default;

    virtual eng::Task<> Process() = 0;
    void Fail(const std::exception_ptr& failure); // ends all waits

    const eng::Promise<ShownScreen> Shown;
    const eng::Promise<> Finished;

protected:
    using Entries = std::vector<SceneryStackObject>;

    ScreenHolder* CurrentHolder() const { return Scenes.GetScreenHolder(Scenes.GetCurrentSceneId()); }
    void TellThatItWillChange() const;
    /// Shows what is on top now. When that fails, the player is back at `before`, and hears of it.
    eng::Task<> Follow(Entries before);
    void Report(const std::string& what) const;

    ISceneService& Scenes;
    SceneryStack& Stack;

private:
    eng::Task<> ShowTop(Entries before);
    eng::Task<> EnterSceneOf(SceneryStackObject top);
    ScreenHolder& RequireHolder(const SceneSettingId& sceneId) const;

    ICrashService& m_CrashService;
    bool m_LowLevelDevice;
};

/// Opens a scenery, in this scene or another one.
class ShowOperation final : public SceneryOperation {
public:
    ShowOperation(
        const SceneryTools& tools, const ScenerySettingId& sceneryId, SceneryStack::At at, SceneryData data);
    eng::Task<> Process() override;

private:
    void AddStackPath(const SceneSettingId& scene); // that of the shown page

    ScenerySettingId m_SceneryId;
    const ScenerySetting& m_Setting;
    SceneryStack::At m_At;
    SceneryData m_Data;
};

/// Closes one scenery; on top, the one before it comes back, with its scene.
class CloseOperation final : public SceneryOperation {
public:
    CloseOperation(const SceneryTools& tools, const ScenerySettingId& sceneryId, SceneryData data);
    eng::Task<> Process() override;

private:
    ScenerySettingId m_SceneryId;
    SceneryData m_Data;
};

/// Closes everything above a scenery.
class CloseUntilOperation final : public SceneryOperation {
public:
    CloseUntilOperation(const SceneryTools& tools, const ScenerySettingId& sceneryId,
        ISceneryService::Included included, SceneryData data);
    eng::Task<> Process() override;

private:
    ScenerySettingId m_SceneryId;
    ISceneryService::Included m_Included;
    SceneryData m_Data;
};

} // namespace Corvane
