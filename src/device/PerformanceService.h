#pragma once

#include "core/Lifecycle.h"
#include "device/IPerformanceService.h"
#include "framework/IGameState.h"

namespace Corvane {

/// Rates the device by its memory, and keeps it tidy.
class PerformanceService final : public IPerformanceService,
                                 public IInitializeWithContext,
                                 public ISceneState {
public:
    ~PerformanceService() override;
    void Initialize(IContext& context) override;

    PerformanceDetails Details() const override { return m_Details; }
    eng::Task<> CleanUpMemory(PerformanceDetails onlyForDetailsOrLower) override;
    void Register(IPerformanceChangeListener& listener) override;
    void UnRegister(IPerformanceChangeListener& listener) override;

    void SceneActivated(IScene& scene, const DependencyLocator& dataDelivery) override;

private:
    PerformanceDetails m_Details = PerformanceDetails::NotSet;
    std::vector<IPerformanceChangeListener*> m_Listeners;
    bool m_MemoryCleanUpRunning = false;
};

} // namespace Corvane
