#pragma once

#include "minigames/core/MiniGameBaseSettings.h"

namespace Corvane {

ENUMERATION(ECardType, None, Reward, Map)

/// So many cards of one kind are dealt.
struct CardTypeSettings {
    DESCRIBED(CardTypeSettings)
    FIELD(ECardType, CardType) = ECardType::Reward;
    FIELD(RaritySettingId, Rarity); // of rewards
    FIELD(int, CardCount) = 1;
};

/// Cards that lie face down. For a ticket one is turned; the best one wins the game.
class MiniGameCardsSettings final : public MiniGameBaseSettings {
    DESCRIBED(MiniGameCardsSettings, MiniGameBaseSettings)
public:
    FIELD(std::vector<MiniGameRewards>, m_PossibleRewards); // one entry for each rarity
    FIELD(std::vector<CardTypeSettings>, m_CardTypeSettings);
    FIELD(int, m_MaxMoves) = 3; // of a game; maps don't count
    FIELD(RaritySettingId, m_WinningRarity);

    static constexpr int CardCount = 12; // of those that players see

    const MiniGameRewards& GetRewards(const RaritySettingId& rarity) const
    {
        return FindRewards(m_PossibleRewards, rarity);
    }

    std::unique_ptr<BaseEventeryEventBehaviour> CreateEventBehaviour() const override;
    std::vector<std::string> GetMistakes() const override
    {
        std::vector<std::string> mistakes = MiniGameBaseSettings::GetMistakes();
        int cards = 0, winning = 0, maps = 0;
        for (const CardTypeSettings& type : m_CardTypeSettings) {
            cards += type.CardCount;
            maps += type.CardType == ECardType::Map ? type.CardCount : 0;
            if (type.CardType != ECardType::Reward)
                continue;
            winning += type.Rarity == m_WinningRarity ? type.CardCount : 0;
            if (std::ranges::count(m_PossibleRewards, type.Rarity, &MiniGameRewards::Rarity) != 1)
                mistakes.push_back("must tell the rewards of " + type.Rarity.ToString() + " once");
        }
        if (cards != CardCount || winning != 1)
            mistakes.emplace_back("must deal 12 cards, one of which wins");
        if (m_MaxMoves < 1 || m_MaxMoves + maps >= cards)
            mistakes.emplace_back("must leave a card face down when a game ends");
        return mistakes;
    }
};

} // namespace Corvane
