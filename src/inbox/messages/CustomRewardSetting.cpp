#include "inbox/messages/CustomRewardSetting.h"

#include "events/leagues/LeagueSetting.h"
#include "events/leagues/LeaguesUserData.h"

#include <algorithm>

namespace Corvane {

/// What the arena's last season paid at most to players who are where this one is now. A new season has put
/// them one league back.
class CustomRewardArenaSeasonSetting final : public CustomRewardSetting {
    DESCRIBED(CustomRewardArenaSeasonSetting, CustomRewardSetting)
    FIELD(SettingsID<LeagueSetting>, m_LeagueSettingId);

    ItemList GetRewards(const IContext& context) const override
    {
        const std::vector<LeaderboardLeague>& leagues = m_LeagueSettingId->m_Leagues;
        const int score = context.UserData<LeaguesUserData>().PlayerScore;
        const auto isReached = [score](const LeaderboardLeague& league) {
            return !league.Tiers.empty() && league.Tiers.front().MinScore <= score;
        };
        const auto own = std::ranges::find_if(leagues.rbegin(), leagues.rend(), isReached);
        if (own == leagues.rend())
            return {};
        const LeaderboardLeague& last = own == leagues.rbegin() ? *own : *std::prev(own);
        return last.Tiers.empty() ? ItemList() : last.Tiers.back().SeasonalRewards;
    }
};

} // namespace Corvane
