/*
 * Joins the lantern settings, the saved opened places and the board into a game that takes
 * tickets.
 */
#pragma once

#include "minigames/core/BaseMiniGameBehaviour.h"
#include "minigames/orbs/OrbBoard.h"

namespace Corvane {

class MiniGameOrbBehaviour final : public MiniGameBehaviour<MiniGameOrbSettings, OpenedPlacesData, OrbBoard> {
public:
    std::optional<OrbBoard::Roll> TryRoll(); // none: no ticket
};

} // namespace Corvane
