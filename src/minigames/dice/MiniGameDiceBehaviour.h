#pragma once

#include "minigames/core/BaseMiniGameBehaviour.h"
#include "minigames/dice/DiceBoard.h"

namespace Corvane {

class MiniGameDiceBehaviour final
    : public MiniGameBehaviour<MiniGameDiceSettings, MiniGameDiceData, DiceBoard> {
public:
    /// None: too few tickets for the bet, or a bonus game waits.
    std::optional<DiceBoard::Throw> TryThrow();
    std::optional<DiceBoard::BonusSpin> TrySpinBonus(); // none waits
    void ChangeBet();

    int GetProgress() const override; // points

private:
    void OnStart(Run run) override;
    void OnEnded() override;
};

} // namespace Corvane
