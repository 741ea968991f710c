#pragma once

#include "battle/run/BetweenRuns.h"
#include "engine/objects/Callback.h"
#include "events/leagues/Opponents.h"

#include <memory>

namespace Corvane {

/// The boards that the player is on. One whose time is over pays the player's place at once, and begins anew
/// with other opponents, in the same save.
class LeaderboardsService final : public BetweenRuns {
public:
    void OnStart(IContext& context) override;

    const LeaderboardUserData& GetBoard(const LeaderboardSettingId& id) const;
    std::vector<LeagueParticipantData> GetStandings(
        const LeaderboardSettingId& id) const; // the first one first
    void MarkPlacesSeen( // from now on it tells who has risen since
        const LeaderboardSettingId& id, const std::vector<LeagueParticipantData>& standings);
    void AddBattle(const LeaderboardSettingId& id, bool isWon, int trophies);
    void MarkSeen(const LeaderboardSettingId& id); // the last result
    eng::Notice<> PeriodBegan; // of a board: the old one was paid

private:
    struct Race {
        LeaderboardSettingId Id;
        std::unique_ptr<Corvane::Opponents> Opponents;
    };
    void UpdateBetweenRuns() override;
    LeaderboardUserData& Find(const LeaderboardSettingId& id) const;
    void Advance(const Race& race, eng::DateTime utc) const;
    void End(Race& race);

    LeaderboardsUserData* m_Data = nullptr;
    std::vector<Race> m_Races;
};

} // namespace Corvane
