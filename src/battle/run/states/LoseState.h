#pragma once

#include "battle/run/states/EndState.h"
#include "engine/objects/Callback.h"

namespace Corvane {

/// The wall has fallen, or the player leaves. Who buys a second chance goes on against the same enemies.
class LoseState final : public BaseLoseState {
    eng::Task<> End(Show show) override;
    eng::Task<bool> OfferRevive();
    void Revive();

    eng::Subscription m_Pause; // while the chance is offered
};

} // namespace Corvane
