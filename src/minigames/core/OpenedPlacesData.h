#pragma once

#include "minigames/core/MiniGameDataBase.h"
#include "minigames/core/MiniGameRewards.h"

namespace Corvane {

/// What is saved of a board whose places open one by one, until all are closed again with new rewards.
class OpenedPlacesData final : public MiniGameDataBase {
    DESCRIBED(OpenedPlacesData, MiniGameDataBase)
    FIELD(int, m_RewardsSeed) = 0;
    FIELD(eng::Int2, m_OrbGameData) { 0 }; // bits: the places opened; those where a hero was still locked

public:
    bool IsNewBoard() const { return m_RewardsSeed == 0; }
    void CloseAll()
    {
        m_RewardsSeed = NewBoardSeed();
        m_OrbGameData = eng::Int2(0);
    }
    int GetSeed() const { return m_RewardsSeed; }

    bool IsOpened(size_t place) const { return static_cast<uint32_t>(m_OrbGameData.x) >> place & 1; }
    void Open(size_t place)
    {
        m_OrbGameData.x = static_cast<int>(static_cast<uint32_t>(m_OrbGameData.x) | 1u << place);
    }
    InventoryItemCreateData DrawReward(
        const MiniGameRewards& rewards, size_t place, const std::vector<HeroCard>& heroes)
    {
        return Corvane::DrawReward(rewards, m_RewardsSeed, place, heroes, SkippedHeroes(m_OrbGameData.y));
    }
};

} // namespace Corvane
