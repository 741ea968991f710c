#pragma once

#include "core/Count.h"
#include "engine/base/Maths.h"
#include "inventory/ClaimedSteps.h"

namespace Corvane {

/// Saved games hold it as a vector.
struct MiniGameNumbers {
    DESCRIBED(MiniGameNumbers)
    FIELD(ClaimedSteps<StepBits>, Chests, eng::storedAs("x"));
    FIELD(int, RoundsWon, eng::storedAs("y")) = -1; // -1: the screen wasn't opened yet
};

/// What every minigame remembers of one run of its event.
class MiniGameDataBase {
    DESCRIBED(MiniGameDataBase)
    FIELD(MiniGameNumbers, m_Numbers, eng::storedAs("m_BaseGameData"));
    FIELD(Count, m_TicketSpend) = 0;

public:
    virtual ~MiniGameDataBase() = default;

    bool IsNewEvent() const { return m_Numbers.RoundsWon < 0; }
    void SetScreenOpened() { m_Numbers.RoundsWon = std::max(m_Numbers.RoundsWon, 0); }

    int GetChestBarProgress() const { return std::clamp(m_Numbers.RoundsWon, 0, Count::Limit); }
    void AddBigRewardProgress(int wins) { m_Numbers.RoundsWon = GetChestBarProgress() + wins; }
    ClaimedSteps<StepBits>& Chests() { return m_Numbers.Chests; }

    int GetTicketSpend() const { return m_TicketSpend; }
    void AddTicketSpend(int tickets) { m_TicketSpend += tickets; }
};

} // namespace Corvane
