#pragma once

#include "core/Count.h"
#include "core/Deadline.h"
#include "events/leagues/LeaderboardSetting.h"
#include "userdata/DataModule.h"

namespace Corvane {

/// What became of a board.
struct LeaderboardResult {
    DESCRIBED(LeaderboardResult)
    FIELD(int, PlayerPlace) = 0; // from 1; 0: there is none to show
    FIELD(int, PlayerScore) = 0;
    FIELD(std::string, WinnerName); // the player's own when he has won
    FIELD(ItemSettingsID, WinnerIcon);
    FIELD(ItemSettingsID, WinnerFrame);
    FIELD(int, WinnerScore) = 0;
    FIELD(ItemList, Rewards); // the player has them
};

/// One board, as far as its seed doesn't tell it.
struct LeaderboardUserData {
    DESCRIBED(LeaderboardUserData)
    FIELD(LeaderboardSettingId, m_LeaderboardId);
    FIELD(uint32_t, m_Seed) = 0;
    FIELD(eng::DateTime, m_LeaderboardStartTime); // UTC
    FIELD(Deadline, m_LeaderboardEndTime); // UTC; the smallest before the first period
    FIELD(std::vector<eng::DateTime>, m_LastUpdateTimes); // when each opponent last won
    FIELD(std::vector<Count>, m_OpponentScores);
    FIELD(std::vector<int>, m_SeenPlaces); // of the player and all opponents when he last looked
    FIELD(Count, m_PlayerScore) = 0;
    FIELD(Count, m_TrophiesPerWin) = 0; // of the player's last win; 0: he has none yet
    FIELD(Count, WinCount) = 0; // of the player, in this period
    FIELD(Count, LevelIndex) = 0; // grows with each win and each period: the next battle's stage
    FIELD(LeaderboardResult, LastResult); // until the player has seen it
};

class LeaderboardsUserData final : public DataModule {
    DESCRIBED(LeaderboardsUserData, DataModule)
public:
    FIELD(std::vector<LeaderboardUserData>, LeaderboardUserDataList);

    SavedSlot Slot() const override { return {"Leaderboards", 1}; }
};

} // namespace Corvane
