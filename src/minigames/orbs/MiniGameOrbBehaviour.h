#pragma once

#include "minigames/core/BaseMiniGameBehaviour.h"
#include "minigames/orbs/OrbBoard.h"

namespace Corvane {

class MiniGameOrbBehaviour final : public MiniGameBehaviour<MiniGameOrbSettings, MiniGameOrbData, OrbBoard> {
public:
    std::optional<OrbBoard::Roll> TryRoll(); // none: no ticket
};

} // namespace Corvane
