/*
 * Passes the slow update on only while neither gameplay nor a match is running.
 */
#include "events/BetweenBattles.h"

#include "battle/run/MatchMakingService.h"

namespace Corvane {

void BetweenBattles::OnSlowUpdate(float)
{
    if (!m_GameplayRunning && !Service<MatchMakingService>().IsMatchRunning())
        UpdateBetweenBattles();
}

} // namespace Corvane
