#pragma once

#include "battle/run/BetweenRuns.h"
#include "engine/objects/Callback.h"
#include "events/leagues/LeagueSetting.h"
#include "events/leagues/LeaguesUserData.h"

namespace Corvane {

/// Where the player's trophies put him on the ladder. A season that is over pays at once, and the next one
/// begins in the same save: nothing is paid twice or lost, whenever the game was closed.
class LeaguesService final : public BetweenRuns {
public:
    void OnStart(IContext& context) override;

    int GetScore() const { return m_Data->PlayerScore; }
    LeagueSetting::Place GetPlace() const { return m_Ladder->GetPlace(GetScore()); }
    const LeagueSetting& Ladder() const { return *m_Ladder; }
    const LeaguesUserData& Data() const { return *m_Data; }

    /// After a battle. Answers the chests of the tiers that are reached for the first time this season; who
    /// calls gives them, into the same save.
    std::vector<ChestSettingId> AddTrophies(int trophies);

    int GetSeason() const; // from 1
    eng::DateTime GetSeasonEnd() const { return m_Data->LeagueEndTime; } // UTC
    void MarkResultSeen(); // of the last season
    void MarkSeasonSeen(); // that a new one runs
    /// Where the player last saw himself on the ladder: that is now where he stands.
    int TakeSeenRank();
    eng::Notice<> SeasonBegan; // the old one was paid

private:
    void UpdateBetweenRuns() override;
    void EndSeason();
    void RemindOfSeasonEnd() const;
    void CancelReminder() const;

    const LeagueSetting* m_Ladder = nullptr;
    LeaguesUserData* m_Data = nullptr;
};

} // namespace Corvane
