#pragma once

#include "battle/run/states/RunState.h"

namespace Corvane {

/// Handed to the last phase when the player leaves: the result is shown at once.
struct EndStateSetup final : Locatable {
    bool InstantShow = false;
};

/// The last phase of a run. It ends when the player leaves the screen with the result.
class EndState : public RunState {
public:
    void Enter(const DependencyLocator& dataDelivery) override;

protected:
    enum class Show { AfterSlowMotion, AtOnce };
    virtual eng::Task<> End(Show show) = 0;

    /// Records the result, pays the reward, lets the battle come to rest and shows what came of it.
    eng::Task<> EndRun(bool win, Show show);
    /// That of this kind of run, if it has one. It comes once, also when a second chance is refused after it.
    eng::Task<> ShowInterstitial(bool win);

private:
    bool m_HadInterstitial = false;
};

class BaseWinState : public EndState { };
class BaseLoseState : public EndState { };

} // namespace Corvane
