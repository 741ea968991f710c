#include "quests/StatisticsData.h"

namespace Corvane {

int* StatisticsData::Find(StatisticsCategory category)
{
    switch (category) {
    case StatisticsCategory::BATTLE_WIN:
        return &INT_DATA_0.x;
    case StatisticsCategory::ENEMY_KILLED:
        return &INT_DATA_0.y;
    case StatisticsCategory::CASTLES_DEFENDED:
        return &INT_DATA_0.z;
    case StatisticsCategory::COINS_EARNED:
        return &INT_DATA_0.w;
    case StatisticsCategory::BASIC_CHEST:
        return &INT_DATA_1.x;
    case StatisticsCategory::SILVER_CHEST:
        return &INT_DATA_1.y;
    case StatisticsCategory::GOLDEN_CHEST:
        return &INT_DATA_1.z;
    case StatisticsCategory::EXPERIENCES:
        return &INT_DATA_1.w;
    case StatisticsCategory::QUESTS_FINISHED:
        return &INT_DATA_2.x;
    case StatisticsCategory::EVENTS_FINISHED:
        return &INT_DATA_2.w;
    case StatisticsCategory::PLAY_TIME:
        break;
    }
    return nullptr;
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
