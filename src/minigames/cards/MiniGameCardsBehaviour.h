#pragma once

#include "minigames/cards/CardsBoard.h"
#include "minigames/core/BaseMiniGameBehaviour.h"

namespace Corvane {

class MiniGameCardsBehaviour final
    : public MiniGameBehaviour<MiniGameCardsSettings, OpenedPlacesData, CardsBoard> {
public:
    /// None: no ticket, or it's turned already.
    std::optional<CardsBoard::Flip> TryFlip(size_t position);
};

} // namespace Corvane
