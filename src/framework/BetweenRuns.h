#pragma once

#include "core/Lifecycle.h"
#include "framework/IGameState.h"
#include "framework/UsesContext.h"

namespace Corvane {

/// A service that looks about once a second whether something begins or ends, but never during a run.
class BetweenRuns : public IStarteableWithContext,
                    public ISlowUpdate,
                    public IGameplayState,
                    public UsesContext {
public:
    void ChangeGameplayState(bool gameplayRunning) override { m_GameplayRunning = gameplayRunning; }

protected:
    virtual void UpdateBetweenRuns() = 0;

private:
    void OnSlowUpdate(float) final
    {
        if (!m_GameplayRunning)
            UpdateBetweenRuns();
    }

    bool m_GameplayRunning = false;
};

} // namespace Corvane
