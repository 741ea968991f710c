#include "minigames/cards/CardsBoard.h"

namespace Corvane {

CardsBoard::CardsBoard(
    const MiniGameCardsSettings& settings, OpenedPlacesData& data, std::vector<HeroCard> heroes)
    : m_Settings(settings)
    , m_Data(data)
    , m_Heroes(std::move(heroes))
{
    if (m_Data.IsNewBoard())
        m_Data.CloseAll();
    Deal();
    const bool isBestTurned = std::ranges::any_of(
        m_Cards, [&](const MiniGameCardValue& card) { return card.IsTurned && IsWinning(card); });
    if (!isBestTurned)
        return;
    m_Data.CloseAll(); // other settings have dealt it where another one was turned
    Deal();
}

void CardsBoard::Deal()
{
    m_Cards.clear();
    for (const CardTypeSettings& type : m_Settings.m_CardTypeSettings)
        m_Cards.resize(
            m_Cards.size() + static_cast<size_t>(type.CardCount), {type.CardType, type.Rarity, {}, false});
    eng::Generator order(static_cast<uint32_t>(m_Data.GetSeed()));
    order.shuffle(m_Cards);
    for (size_t place = 0; place < m_Cards.size(); ++place) {
        MiniGameCardValue& card = m_Cards[place];
        card.IsTurned = m_Data.IsOpened(place);
        if (card.CardType == ECardType::Reward)
            card.Reward = m_Data.DrawReward(m_Settings.GetRewards(card.Rarity), place, m_Heroes);
    }
}

bool CardsBoard::IsMapFound(const std::vector<MiniGameCardValue>& cards)
{
    return std::ranges::any_of(cards,
        [](const MiniGameCardValue& card) { return card.IsTurned && card.CardType == ECardType::Map; });
}

int CardsBoard::GetMovesUsed(const std::vector<MiniGameCardValue>& cards)
{
    return static_cast<int>(std::ranges::count_if(cards,
        [](const MiniGameCardValue& card) { return card.IsTurned && card.CardType != ECardType::Map; }));
}

CardsBoard::Flip CardsBoard::FlipCard(size_t position)
{
    MiniGameCardValue& card = m_Cards.at(position);
    card.IsTurned = true;
    m_Data.Open(position);
    Flip flip{card, Game::GoesOn, m_Cards};
    if (IsWinning(card)) {
        flip.Ends = Game::Won;
        m_Data.AddBigRewardProgress(1);
    } else if (GetMovesUsed(m_Cards) >= m_Settings.m_MaxMoves) {
        flip.Ends = Game::Lost;
    }
    if (flip.Ends != Game::GoesOn) {
        m_Data.CloseAll();
        Deal();
    }
    return flip;
}

} // namespace Corvane
