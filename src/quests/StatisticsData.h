#pragma once

#include "quests/StatisticsSetting.h"
#include "userdata/DataModule.h"

namespace Corvane {

// Saved games hold these records as vectors.

struct BattleStatistics {
    DESCRIBED(BattleStatistics)
    FIELD(int, Won, eng::storedAs("x")) = 0;
    FIELD(int, EnemiesKilled, eng::storedAs("y")) = 0;
    FIELD(int, CastlesDefended, eng::storedAs("z")) = 0;
    FIELD(int, CoinsEarned, eng::storedAs("w")) = 0;
};

struct ChestStatistics {
    DESCRIBED(ChestStatistics)
    FIELD(int, Basic, eng::storedAs("x")) = 0;
    FIELD(int, Silver, eng::storedAs("y")) = 0;
    FIELD(int, Golden, eng::storedAs("z")) = 0;
    FIELD(int, Experience, eng::storedAs("w")) = 0;
};

struct OtherStatistics {
    DESCRIBED(OtherStatistics)
    FIELD(int, Quests, eng::storedAs("x")) = 0;
    FIELD(int, Events, eng::storedAs("w")) = 0;
};

struct TimeStatistics {
    DESCRIBED(TimeStatistics)
    FIELD(float, Played, eng::storedAs("x")) = 0; // seconds
};

/// What the player has done in all this time, one number for each StatisticsCategory.
class StatisticsData final : public DataModule {
    DESCRIBED(StatisticsData, DataModule)
    FIELD(BattleStatistics, m_Battles, eng::storedAs("INT_DATA_0"));
    FIELD(ChestStatistics, m_Chests, eng::storedAs("INT_DATA_1"));
    FIELD(OtherStatistics, m_Others, eng::storedAs("INT_DATA_2"));
    FIELD(TimeStatistics, m_Time, eng::storedAs("FLOAT_DATA_0"));

public:
    SavedSlot Slot() const override { return {"Statistics", 1}; }

    void AddData(StatisticsCategory category, int amount);
    void AddPlayTime(float seconds);
    float GetData(StatisticsCategory category) const; // -1 for one that there isn't

private:
    int* Find(StatisticsCategory category); // none for the play time
};

} // namespace Corvane
