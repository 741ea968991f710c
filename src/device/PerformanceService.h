#pragma once

#include "core/Lifecycle.h"
#include "device/IPerformanceService.h"
#include "engine/objects/Scene.h"
#include "framework/IGameState.h"
#include "framework/scenes/SceneSetting.h"

namespace Corvane {

/// Rates the device by its memory, unless the player has chosen, and keeps it tidy.
class PerformanceService final : public IPerformanceService,
                                 public IInitializeWithContext,
                                 public ISceneState {
public:
    ~PerformanceService() override;
    void Initialize(IContext& context) override;

    PerformanceDetails Details() const override { return m_Details; }
    PerformanceDetails ChosenDetails() const override;
    void ChooseDetails(PerformanceDetails details) override;
    eng::Task<> CleanUpMemory(PerformanceDetails onlyForDetailsOrLower) override;
    void Register(IPerformanceChangeListener& listener) override;
    void UnRegister(IPerformanceChangeListener& listener) override;

    void SceneActivated(IScene& scene, const DependencyLocator& dataDelivery) override;

private:
    void SetDetails(PerformanceDetails details);
    void LightScene();

    const SceneSetting* m_Scene = nullptr; // the one that is shown; none before the first
    struct Light {
        eng::Handle<eng::Scene> Scene;
        eng::Colour Ambient, Shadow;
    };
    std::vector<Light> m_OwnLights; // of scenes that have another one for some devices
    PerformanceDetails m_Details = PerformanceDetails::NotSet;
    std::vector<IPerformanceChangeListener*> m_Listeners;
    bool m_MemoryCleanUpRunning = false;
};

} // namespace Corvane
