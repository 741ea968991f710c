#include "minigames/cards/MiniGameCardsBehaviour.h"

namespace Corvane {

std::unique_ptr<BaseEventeryEventBehaviour> MiniGameCardsSettings::CreateEventBehaviour() const
{
    return std::make_unique<MiniGameCardsBehaviour>();
}

std::optional<CardsBoard::Flip> MiniGameCardsBehaviour::TryFlip(size_t position)
{
    if (GetBoard().Cards().at(position).IsTurned || !PayTickets(1))
        return {};
    CardsBoard::Flip flip = GetBoard().FlipCard(position);
    Grant(flip.Card.CardType == ECardType::Reward ? ItemList{flip.Card.Reward} : ItemList());
    return flip;
}

} // namespace Corvane
