#pragma once

#include "quests/StatisticsSetting.h"
#include "userdata/DataModule.h"

namespace Corvane {

/// What the player has done in all this time, one number for each StatisticsCategory.
class StatisticsData final : public DataModule {
    DESCRIBED(StatisticsData, DataModule)
    FIELD(eng::Int4, INT_DATA_0) { 0 }; // battles won, enemies killed, castles defended, coins earned
    FIELD(eng::Int4, INT_DATA_1) { 0 }; // basic, silver and golden chests, experience
    FIELD(eng::Int4, INT_DATA_2) { 0 }; // quests, two spare ones, events
    FIELD(eng::Vec4, FLOAT_DATA_0) { 0 }; // seconds played

public:
    SavedSlot Slot() const override { return {"Statistics", 1}; }

    void AddData(StatisticsCategory category, int amount);
    void AddPlayTime(float seconds);
    float GetData(StatisticsCategory category) const; // -1 for one that there isn't

private:
    int* Find(StatisticsCategory category); // none for the play time
};

} // namespace Corvane
