#pragma once

#include "engine/data/Random.h"
#include "events/leagues/LeaderboardsUserData.h"

namespace Corvane {

class IContext;

/// Who is on a board: an opponent, or the player.
struct LeagueParticipantData {
    std::string Name;
    ItemSettingsID Icon, Frame;
    int Score = 0;
    int LastPosition = 0; // where he last stood, from 1; in the order of the seed before
    int SeenPlace = 0; // when the player last looked at the board; 0: never
    int Index = -1; // in the order of the seed; -1: the player
    float Activity = 0, Motivation = 0; // how often he plays, how much he wants to win

    bool IsPlayer() const { return Index < 0; }
};

/// The opponents of one board. Who they are follows from its seed; they win as time goes by, whether or not
/// the game runs.
class Opponents {
public:
    Opponents(IContext& context, const LeaderboardSetting& setting, LeaderboardUserData& board);

    /// Lets them win what they have won up to now. False: nobody has, and the board's data are as before.
    bool Update(eng::DateTime utc);
    std::vector<LeagueParticipantData>& All() { return m_All; }

    static double GetWins(
        const OpponentSettings& settings, float multiplier, double from, double to, double periodSeconds);
    static float GetMotivation(const OpponentSettings& settings, int lead, int position);

private:
    const LeaderboardSetting& m_Setting;
    LeaderboardUserData& m_Board;
    std::vector<LeagueParticipantData> m_All;
};

} // namespace Corvane
