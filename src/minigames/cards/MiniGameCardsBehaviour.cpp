#include "minigames/cards/MiniGameCardsBehaviour.h"

#include "settings/CheckedClass.h"

namespace Corvane {

namespace {

const CheckedClass<MiniGameCardsSettings> Checked([](const MiniGameCardsSettings& game) {
    Mistakes mistakes;
    int cards = 0, winning = 0, maps = 0;
    for (const CardTypeSettings& type : game.m_CardTypeSettings) {
        cards += type.CardCount;
        maps += type.CardType == ECardType::Map ? type.CardCount : 0;
        if (type.CardType != ECardType::Reward)
            continue;
        winning += type.Rarity == game.m_WinningRarity ? type.CardCount : 0;
        if (std::ranges::count(game.m_PossibleRewards, type.Rarity, &MiniGameRewards::Rarity) != 1)
            mistakes.push_back("must tell the rewards of " + type.Rarity.ToString() + " once");
    }
    if (cards != game.CardCount || winning != 1)
        mistakes.emplace_back("must deal 12 cards, one of which wins");
    if (game.m_MaxMoves > game.MostMoves)
        mistakes.emplace_back("may have 3 turns at most: its page has no more marks");
    if (game.m_MaxMoves < 1 || game.m_MaxMoves + maps >= cards)
        mistakes.emplace_back("must leave a card face down when a game ends");
    return mistakes;
});

} // namespace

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
