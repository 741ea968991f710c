#pragma once

#include "core/Deadline.h"
#include "engine/types/Described.h"

namespace Corvane {

// Vectors in saved games. Floors count from 0.

struct DungeonFloors {
    DESCRIBED(DungeonFloors)
    FIELD(int, Next, eng::storedAs("x")) = 0; // to play
    FIELD(int, HighestWon, eng::storedAs("z")) = -1;
    FIELD(int, HighestPaid, eng::storedAs("w")) = -1; // whose first victory was
};

struct DungeonPower {
    DESCRIBED(DungeonPower)
    FIELD(float, Version, eng::storedAs("x")) = 0; // of its formula
    FIELD(float, Value, eng::storedAs("y")) = 0;
};

struct DungeonRun {
    DESCRIBED(DungeonRun)
    FIELD(int, FirstFloor, eng::storedAs("x")) = -1; // of the run that isn't paid yet; -1: there is none
    FIELD(int, HasKilledBoss, eng::storedAs("y")) = 0;
};

/// How far the player has come in a dungeon, also while it is closed.
class DungeonEventUserData {
    DESCRIBED(DungeonEventUserData)
    static constexpr int HighestFloor = 1'000'000; // nobody comes there
    FIELD(Deadline, m_NextReset, eng::storedAs("NRC")); // on the event's clock
    FIELD(int, m_TicketsOfDay, eng::storedAs("T")) = 0; // that the day began with
    FIELD(DungeonFloors, m_Floors, eng::storedAs("F"));
    FIELD(DungeonPower, m_Power, eng::storedAs("P"));
    FIELD(DungeonRun, m_Run, eng::storedAs("R"));

public:
    void afterReading()
    {
        m_Floors.Next = std::clamp(m_Floors.Next, 0, HighestFloor);
        m_Floors.HighestWon = std::clamp(m_Floors.HighestWon, -1, HighestFloor);
        m_Floors.HighestPaid = std::clamp(m_Floors.HighestPaid, -1, HighestFloor);
    }

    int GetFloorIndex() const { return m_Floors.Next; }
    int GetHighestWinFloorIndex() const { return m_Floors.HighestWon; } // -1: none
    void BeginSeason(); // back at the last tenth floor
    void GoToFloor(int index); // as if all before it had been won
    void WinFloor();
    void LoseFloor() { m_Floors.Next = std::max(m_Floors.Next - 1, 0); }
    /// So many floors were won for the first time since they were last taken.
    int CountNewFloors() const { return std::max(m_Floors.HighestWon - m_Floors.HighestPaid, 0); }
    int TakeNewFloors();

    // --- the run
    void BeginRun(int floorIndex);
    bool IsInRun() const { return m_Run.FirstFloor >= 0; }
    int GetFirstFloor() const { return m_Run.FirstFloor; }
    int GetWonFloors() const { return IsInRun() ? m_Floors.Next - m_Run.FirstFloor : 0; }
    bool HasKilledBoss() const { return m_Run.HasKilledBoss == 1; }
    void SetBossKilled() { m_Run.HasKilledBoss = 1; }
    void EndRun() { m_Run = {}; }

    // --- the power of its enemies
    bool HasPower(int version) const { return m_Power.Version == static_cast<float>(version); }
    float GetPower() const { return m_Power.Value; }
    void SetPower(int version, float power) { m_Power = {static_cast<float>(version), power}; }

    // --- tickets
    eng::DateTime GetNextReset() const { return m_NextReset; }
    /// How many the player gets, who holds so many and should have that many a day.
    int Refill(eng::DateTime now, int held, int perDay);
};

} // namespace Corvane
