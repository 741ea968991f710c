#pragma once

#include "core/Lifecycle.h"
#include "framework/IGameState.h"
#include "framework/UsesContext.h"

namespace Corvane {

/// A service whose times run out between battles only: not while one loads, stands still for a choice of
/// cards, or shows its result.
class BetweenBattles : public ISlowUpdate, public IGameplayState, public UsesContext {
protected:
    virtual void UpdateBetweenBattles() = 0; // about once a second

private:
    void OnSlowUpdate(float time) final;
    void ChangeGameplayState(bool gameplayRunning) final { m_GameplayRunning = gameplayRunning; }

    bool m_GameplayRunning = false; // also in battles that no match making has begun
};

} // namespace Corvane
