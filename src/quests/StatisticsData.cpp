#include "quests/StatisticsData.h"

namespace Corvane {

int* StatisticsData::Find(StatisticsCategory category)
{
    const std::array counters{&INT_DATA_0.x, &INT_DATA_0.y, &INT_DATA_0.z, &INT_DATA_0.w, &INT_DATA_1.x,
        &INT_DATA_1.y, &INT_DATA_1.z, &INT_DATA_1.w, &INT_DATA_2.x, &INT_DATA_2.w};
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
    FLOAT_DATA_0.x += seconds;
    MarkAsDirty();
}

float StatisticsData::GetData(StatisticsCategory category) const
{
    if (category == StatisticsCategory::PLAY_TIME)
        return FLOAT_DATA_0.x;
    const int* counter = const_cast<StatisticsData*>(this)->Find(category);
    return counter ? static_cast<float>(*counter) : -1;
}

} // namespace Corvane
