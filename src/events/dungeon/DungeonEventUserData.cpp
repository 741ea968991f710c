/*
 * Moves a player's saved place in a dungeon: the next floor, the highest won and the highest paid.
 * A win raises the first two, and TakeNewFloors lets the third catch up, so a floor counts as new
 * only once.
 */
#include "events/dungeon/DungeonEventUserData.h"

#include <algorithm>
#include <utility>

namespace Corvane {

void DungeonEventUserData::BeginSeason()
{
    constexpr int Step = 10;
    // Index 25 is floor 26 and falls back to index 19, floor 20; an index below 9 becomes 0.
    m_Floors.Next = std::max((m_Floors.Next + 1) / Step * Step - 1, 0);
    m_Power = {};
}

void DungeonEventUserData::GoToFloor(int index)
{
    m_Floors.Next = std::clamp(index, 0, HighestFloor);
    m_Floors.HighestWon = std::max(m_Floors.HighestWon, m_Floors.Next - 1);
}

void DungeonEventUserData::WinFloor()
{
    m_Floors.HighestWon = std::max(m_Floors.HighestWon, m_Floors.Next);
    ++m_Floors.Next;
}

int DungeonEventUserData::TakeNewFloors()
{
    const int count = CountNewFloors();
    m_Floors.HighestPaid += count;
    return count;
}

void DungeonEventUserData::BeginRun(int floorIndex)
{
    m_Floors.Next = floorIndex;
    m_Run = {floorIndex, 0};
}

// Holding 2 of 5 on a new day brings 3; a raise to 7 later that day brings 2 more, once.
int DungeonEventUserData::Refill(eng::DateTime now, int held, int perDay)
{
    if (m_NextReset.IsDayOver(now)) {
        m_NextReset = now.date() + eng::TimeSpan::ofDays(1);
        m_TicketsOfDay = perDay;
        return std::max(perDay - held, 0);
    }
    // A new pass brings its tickets at once.
    return std::max(perDay - std::exchange(m_TicketsOfDay, std::max(m_TicketsOfDay, perDay)), 0);
}

} // namespace Corvane
