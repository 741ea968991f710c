#pragma once

#include "minigames/core/MiniGameDataBase.h"
#include "minigames/core/MiniGameRewards.h"

namespace Corvane {

/// Bits of places. Saved games hold them as a vector.
struct PlaceBits {
    DESCRIBED(PlaceBits)
    FIELD(int, Opened, eng::storedAs("x")) = 0;
    FIELD(int, LockedHeroes, eng::storedAs("y")) = 0; // where one was still locked
};

/// What is saved of a board whose places open one by one, until all are closed again with new rewards.
class OpenedPlacesData final : public MiniGameDataBase {
    DESCRIBED(OpenedPlacesData, MiniGameDataBase)
    FIELD(int, m_RewardsSeed) = 0;
    FIELD(PlaceBits, m_Places, eng::storedAs("m_OrbGameData"));

public:
    bool IsNewBoard() const { return m_RewardsSeed == 0; }
    void CloseAll()
    {
        m_RewardsSeed = NewBoardSeed();
        m_Places = {};
    }
    int GetSeed() const { return m_RewardsSeed; }

    bool IsOpened(size_t place) const { return static_cast<uint32_t>(m_Places.Opened) >> place & 1; }
    void Open(size_t place)
    {
        m_Places.Opened = static_cast<int>(static_cast<uint32_t>(m_Places.Opened) | 1u << place);
    }
    InventoryItemCreateData DrawReward(
        const MiniGameRewards& rewards, size_t place, const std::vector<HeroCard>& heroes)
    {
        return Corvane::DrawReward(
            rewards, m_RewardsSeed, place, heroes, SkippedHeroes(m_Places.LockedHeroes));
    }
};

} // namespace Corvane
