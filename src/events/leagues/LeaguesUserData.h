#pragma once

#include "core/Count.h"
#include "core/Deadline.h"
#include "inventory/InventoryItemCreateData.h"
#include "userdata/DataModule.h"

namespace Corvane {

/// What became of a season.
struct SeasonResult {
    DESCRIBED(SeasonResult)
    FIELD(int, Season) = 0; // from 1; 0: there is none to show
    FIELD(int, Score) = 0;
    FIELD(Count, Rank) = 0;
    FIELD(Count, Battles) = 0;
    FIELD(Count, Wins) = 0;
    FIELD(ItemList, Rewards); // the player has them
};

class LeaguesUserData final : public DataModule {
    DESCRIBED(LeaguesUserData, DataModule)
public:
    FIELD(Count, PlayerScore) = 0; // trophies
    FIELD(Count, BestScore) = 0; // of this season: the chests of all tiers up to it were given
    FIELD(Count, PlayerRank) = 0; // that it led to
    FIELD(Count, MaxRankReached) = 0; // ever
    FIELD(Count, SeenRank) = 0; // when the player last looked at the ladder
    FIELD(Count, Battles) = 0; // in this season
    FIELD(Count, Wins) = 0; // of them
    FIELD(Deadline, LeagueEndTime); // UTC; the smallest before the first season
    FIELD(SeasonResult, LastSeason); // until the player has seen it
    FIELD(bool, IsNewSeason) = false; // the same

    SavedSlot Slot() const override { return {"Leagues", 1}; }
};

} // namespace Corvane
