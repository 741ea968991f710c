#include "events/dungeon/DungeonEventUserData.h"

#include "core/RanAhead.h"
#include <algorithm>
#include <utility>

namespace Corvane {

void DungeonEventUserData::BeginSeason()
{
    constexpr int Step = 10;
    m_Floors.x = std::max((m_Floors.x + 1) / Step * Step - 1, 0);
    m_Power = {0, 0};
}

void DungeonEventUserData::WinFloor()
{
    m_Floors.z = std::max(m_Floors.z, m_Floors.x);
    ++m_Floors.x;
}

int DungeonEventUserData::TakeNewFloors()
{
    const int paid = std::exchange(m_Floors.w, std::max(m_Floors.w, m_Floors.z));
    return m_Floors.w - paid;
}

void DungeonEventUserData::BeginRun(int floorIndex)
{
    m_Floors.x = floorIndex;
    m_Run = {floorIndex, 0};
}

int DungeonEventUserData::Refill(eng::DateTime now, int held, int perDay)
{
    if (IsDayOver(m_NextReset, now)) {
        m_NextReset = now.date() + eng::TimeSpan::ofDays(1);
        m_TicketsOfDay = perDay;
        return std::max(perDay - held, 0);
    }
    // A new pass brings its tickets at once.
    return std::max(perDay - std::exchange(m_TicketsOfDay, std::max(m_TicketsOfDay, perDay)), 0);
}

} // namespace Corvane
