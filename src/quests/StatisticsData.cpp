#include "quests/StatisticsData.h"

namespace Corvane {

int* StatisticsData::Find(StatisticsCategory category)
{
    const std::array counters{&m_Battles.Won, &m_Battles.EnemiesKilled, &m_Battles.CastlesDefended,
        &m_Battles.CoinsEarned, &m_Chests.Basic, &m_Chests.Silver, &m_Chests.Golden, &m_Chests.Experience,
        &m_Others.Quests, &m_Others.Events};
    const auto index = static_cast<size_t>(category);
    return index < counters.size() ? counters[index] : nullptr;
}

void StatisticsData::AddData(StatisticsCategory category, int amount)
{
    if (int* counter = Find(category)) {
        *counter = static_cast<int>(std::clamp<int64_t>(int64_t(*counter) + amount, INT32_MIN, INT32_MAX));
        MarkAsDirty();
    }
}

void StatisticsData::AddPlayTime(float seconds)
{
    m_Time.Played += seconds;
    MarkAsDirty();
}

float StatisticsData::GetData(StatisticsCategory category) const
{
    constexpr float AllDays = 1e9f; // seconds, thirty years
    if (category == StatisticsCategory::PLAY_TIME)
        return std::clamp(m_Time.Played, 0.f, AllDays);
    const int* counter = const_cast<StatisticsData*>(this)->Find(category);
    return counter ? static_cast<float>(*counter) : -1;
}

} // namespace Corvane
