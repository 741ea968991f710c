#pragma once

#include "core/Lifecycle.h"
#include "framework/IGameState.h"

#include <optional>
#include <string>

namespace Corvane {

/// Remembers with which live data the game doesn't start: after two such starts they rest for a day.
class LiveDataTrial final : public IInitializeWithContext, public IStarteableWithContext, public IGameState {
public:
    /// False when the game has failed with these layers. Else this start counts as failed until it has ended
    /// well.
    bool Begin(const std::string& layers);

private:
    void DeInitialize() override;
    void OnStart(IContext&) override;
    void OnAppGamePause(bool isPaused) override;
    void GameStartFailed() override { m_HasFailed = true; }
    void GameStarted() override;
    bool IsGettingOn() const;

    std::optional<int64_t> m_FailedBefore; // starts with the same data, while this one goes on
    std::optional<double> m_ServicesStarted;
    bool m_HasFailed = false;
};

} // namespace Corvane
