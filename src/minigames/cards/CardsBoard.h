#pragma once

#include "minigames/cards/MiniGameCardsSettings.h"
#include "minigames/core/OpenedPlacesData.h"

namespace Corvane {

struct MiniGameCardValue {
    ECardType CardType = ECardType::None;
    RaritySettingId Rarity;
    InventoryItemCreateData Reward;
    bool IsTurned = false;
};

/// The rules of the cards. Turning the best one wins, and ends the game as the last move does; then all are
/// dealt anew. Whoever makes the board anew from the saved data sees the same.
class CardsBoard {
public:
    CardsBoard(const MiniGameCardsSettings& settings, OpenedPlacesData& data, std::vector<HeroCard> heroes);

    const std::vector<MiniGameCardValue>& Cards() const { return m_Cards; }
    bool IsWinning(const MiniGameCardValue& card) const
    {
        return card.CardType == ECardType::Reward && card.Rarity == m_Settings.m_WinningRarity;
    }
    // Of this board, or of one that was on the table before.
    static bool IsMapFound(const std::vector<MiniGameCardValue>& cards); // players see where the best lies
    static int GetMovesUsed(const std::vector<MiniGameCardValue>& cards);

    enum class Game { GoesOn, Won, Lost };
    struct Flip {
        MiniGameCardValue Card;
        Game Ends = Game::GoesOn;
        std::vector<MiniGameCardValue> Cards; // as they lay then, before the next deal
    };
    Flip FlipCard(size_t position); // one that is still face down

private:
    void Deal();

    const MiniGameCardsSettings& m_Settings;
    OpenedPlacesData& m_Data;
    const std::vector<HeroCard> m_Heroes;
    std::vector<MiniGameCardValue> m_Cards;
};

} // namespace Corvane
