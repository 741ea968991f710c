#pragma once

#include "engine/base/Maths.h"
#include "engine/types/Described.h"

namespace Corvane {

/// Saved games hold it as a vector.
struct MiniGameNumbers {
    DESCRIBED(MiniGameNumbers)
    FIELD(int, TakenChests, eng::storedAs("x")) = 0; // bits
    FIELD(int, RoundsWon, eng::storedAs("y")) = -1; // -1: the screen wasn't opened yet
};

/// What every minigame remembers of one run of its event.
class MiniGameDataBase {
    DESCRIBED(MiniGameDataBase)
    FIELD(MiniGameNumbers, m_Numbers, eng::storedAs("m_BaseGameData"));
    FIELD(int, m_TicketSpend) = 0;

public:
    virtual ~MiniGameDataBase() = default;

    bool IsNewEvent() const { return m_Numbers.RoundsWon < 0; }
    void SetScreenOpened() { m_Numbers.RoundsWon = std::max(m_Numbers.RoundsWon, 0); }

    int GetChestBarProgress() const { return std::max(m_Numbers.RoundsWon, 0); }
    void AddBigRewardProgress(int wins) { m_Numbers.RoundsWon = GetChestBarProgress() + wins; }
    bool WasChestClaimed(size_t chest) const
    {
        return static_cast<uint32_t>(m_Numbers.TakenChests) >> chest & 1;
    }
    void SetChestOpened(size_t chest)
    {
        m_Numbers.TakenChests = static_cast<int>(static_cast<uint32_t>(m_Numbers.TakenChests) | 1u << chest);
    }

    int GetTicketSpend() const { return m_TicketSpend; }
    void AddTicketSpend(int tickets) { m_TicketSpend += tickets; }
};

} // namespace Corvane
