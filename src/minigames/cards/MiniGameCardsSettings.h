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
    static constexpr int MostMoves = 3; // that the page has marks for

    const MiniGameRewards& GetRewards(const RaritySettingId& rarity) const
    {
        return FindRewards(m_PossibleRewards, rarity);
    }

    std::unique_ptr<BaseEventeryEventBehaviour> CreateEventBehaviour() const override;
};

} // namespace Corvane
