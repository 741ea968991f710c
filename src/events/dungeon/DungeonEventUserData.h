#pragma once

#include "engine/base/Maths.h"
#include "engine/data/DateTime.h"
#include "engine/types/Described.h"

namespace Corvane {

/// How far the player has come in a dungeon, also while it is closed. Floors count from 0.
class DungeonEventUserData {
    DESCRIBED(DungeonEventUserData)
    FIELD(eng::DateTime, m_NextReset, eng::storedAs("NRC")); // on the event's clock
    FIELD(int, m_TicketsOfDay, eng::storedAs("T")) = 0; // that the day began with
    // x: the next floor to play; z: the deepest that was won; w: the deepest whose first victory was paid.
    FIELD(eng::Int4, m_Floors, eng::storedAs("F")) { 0, 0, -1, -1 };
    FIELD(eng::Vec2, m_Power, eng::storedAs("P")) { 0 }; // x: the version of its formula; y: the power
    // x: where the run began that isn't paid yet, or -1; y: 1 once its boss has fallen.
    FIELD(eng::Int2, m_Run, eng::storedAs("R")) { -1, 0 };

public:
    int GetFloorIndex() const { return m_Floors.x; }
    int GetHighestWinFloorIndex() const { return m_Floors.z; } // -1: none
    void BeginSeason(); // the way down has filled up, to the last tenth floor
    void WinFloor();
    void LoseFloor() { m_Floors.x = std::max(m_Floors.x - 1, 0); }
    bool HasNewFloors() const { return m_Floors.z > m_Floors.w; }
    int TakeNewFloors(); // so many floors were won for the first time since it was last asked

    // --- the run
    void BeginRun(int floorIndex);
    bool IsInRun() const { return m_Run.x >= 0; }
    int GetFirstFloor() const { return m_Run.x; }
    int GetWonFloors() const { return IsInRun() ? m_Floors.x - m_Run.x : 0; }
    bool HasKilledBoss() const { return m_Run.y == 1; }
    void SetBossKilled() { m_Run.y = 1; }
    void EndRun() { m_Run = {-1, 0}; }

    // --- the power of its enemies
    bool HasPower(int version) const { return m_Power.x == static_cast<float>(version); }
    float GetPower() const { return m_Power.y; }
    void SetPower(int version, float power) { m_Power = {version, power}; }

    // --- tickets
    eng::DateTime GetNextReset() const { return m_NextReset; }
    /// How many the player gets, who holds so many and should have that many a day.
    int Refill(eng::DateTime now, int held, int perDay);
};

} // namespace Corvane
