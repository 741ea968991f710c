#pragma once

#include "engine/base/Maths.h"
#include "engine/types/Described.h"

namespace Corvane {

/// What every minigame remembers of one run of its event.
class MiniGameDataBase {
    DESCRIBED(MiniGameDataBase)
    FIELD(eng::Int2, m_BaseGameData) { 0, -1 }; // bits of the chests taken; rounds won, -1: never seen
    FIELD(int, m_TicketSpend) = 0;

public:
    virtual ~MiniGameDataBase() = default;

    bool IsNewEvent() const { return m_BaseGameData.y < 0; }
    void SetScreenOpened() { m_BaseGameData.y = std::max(m_BaseGameData.y, 0); }

    int GetChestBarProgress() const { return std::max(m_BaseGameData.y, 0); }
    void AddBigRewardProgress(int wins) { m_BaseGameData.y = GetChestBarProgress() + wins; }
    bool WasChestClaimed(size_t chest) const { return static_cast<uint32_t>(m_BaseGameData.x) >> chest & 1; }
    void SetChestOpened(size_t chest)
    {
        m_BaseGameData.x = static_cast<int>(static_cast<uint32_t>(m_BaseGameData.x) | 1u << chest);
    }

    int GetTicketSpend() const { return m_TicketSpend; }
    void AddTicketSpend(int tickets) { m_TicketSpend += tickets; }
};

} // namespace Corvane
