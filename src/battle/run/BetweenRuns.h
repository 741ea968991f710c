#pragma once

#include "core/Lifecycle.h"
#include "framework/IActivate.h"
#include "framework/IGameState.h"
#include "framework/UsesContext.h"

namespace Corvane {

/// A service that looks about once a second whether something begins or ends, but never during a run: not
/// while one loads, stands still for a choice of cards, or shows its result. It looks for the first time once
/// all services have started, since conditions in the data may ask any of them.
class BetweenRuns : public IStarteableWithContext,
                    public IActivate,
                    public ISlowUpdate,
                    public IGameplayState,
                    public UsesContext {
public:
    void ChangeGameplayState(bool gameplayRunning) override { m_GameplayRunning = gameplayRunning; }

protected:
    virtual void BeginBetweenRuns() { UpdateBetweenRuns(); } // the first look
    virtual void UpdateBetweenRuns() = 0;

private:
    eng::Task<> SetupBeforeActivate(const DependencyLocator& dataDelivery) final;
    void Activate() final { }
    void OnSlowUpdate(float time) final;

    bool m_GameplayRunning = false; // also in runs that no match making has begun
};

} // namespace Corvane
