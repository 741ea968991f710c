#pragma once

#include "core/Lifecycle.h"
#include "ui/sceneries/ISceneryService.h"
#include "ui/sceneries/SceneryOperation.h"

#include <deque>
#include <unordered_map>

namespace Corvane {

class IInputBlockingService;
class ITimeService;

class SceneryManager final : public ISceneryService,
                             public IInitializeWithContext,
                             public IStarteableWithContext,
                             public IUpdateable {
public:
    void Initialize(IContext& context) override;
    void OnStart(IContext& context) override;
    void OnUpdate(float time) override; // the back key

    ShowSceneryOperation Show(const ScenerySettingId& sceneryId, SceneryData data) override;
    ShowSceneryOperation ShowUnder(const ScenerySettingId& sceneryId, SceneryData data) override;
    eng::Task<> Close(const ScenerySettingId& sceneryId, SceneryData data) override;
    eng::Task<> CloseTopScenery(SceneryData data) override;
    eng::Task<> CloseUntil(const ScenerySettingId& sceneryId, Included included, SceneryData data) override;
    bool TryRequestBack() override;

    ScenerySettingId GetTopScenery() const override { return m_Stack.TopId(); }
    ScreenView* GetTopScreen() const override;
    std::vector<ScenerySettingId> GetSceneryStack() const override;
    bool IsTopSceneryReady() const override { return !m_Stack.IsEmpty() && m_Stack.FromTop(0)->IsReady; }
    bool IsProcessRunning() const override { return m_ProcessIsRunning; }
    eng::DateTime GetLastSeenUtc(const ScenerySettingId& sceneryId) const override;

    void RegisterStateListener(ISceneryState& listener) override { m_StateListeners.push_back(&listener); }
    void UnregisterStateListener(ISceneryState& listener) override
    {
        std::erase(m_StateListeners, &listener);
    }

private:
    ShowSceneryOperation ShowAt(const ScenerySettingId& sceneryId, SceneryStack::At at, SceneryData data);
    bool HasCloseScenery(const ScenerySettingId& sceneryId) const;
    SceneryTools Tools();
    struct Answers {
        eng::Task<ShownScreen> Shown;
        eng::Task<> Finished;
    };
    Answers Add(std::unique_ptr<SceneryOperation> operation);
    eng::Task<> Run();
    void TellChange(const ScenerySettingId& oldTop, const SceneryVisit& oldVisit);

    ISceneService* m_SceneService = nullptr;
    IInputBlockingService* m_InputBlocking = nullptr;
    ITimeService* m_TimeService = nullptr;
    ICrashService* m_CrashService = nullptr;
    bool m_LowLevelDevice = false;

    SceneryStack m_Stack;
    std::deque<std::unique_ptr<SceneryOperation>> m_Operations;
    bool m_ProcessIsRunning = false;
    std::vector<ISceneryState*> m_StateListeners;
    std::unordered_map<ScenerySettingId, eng::DateTime> m_LastSeenScenery;
};

} // namespace Corvane
