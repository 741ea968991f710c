/*
 * Joins the wheel settings, its saved data and the board into a game that takes tickets.
 */
#pragma once

#include "minigames/core/BaseMiniGameBehaviour.h"
#include "minigames/wheel/WheelBoard.h"

namespace Corvane {

class MiniGameWheelBehaviour final
    : public MiniGameBehaviour<MiniGameWheelSettings, MiniGameWheelData, WheelBoard> {
public:
    std::optional<WheelBoard::Landing> TrySpin(); // none: no ticket
};

} // namespace Corvane
