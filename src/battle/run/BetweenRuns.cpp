#include "battle/run/BetweenRuns.h"

#include "battle/run/MatchMakingService.h"

namespace Corvane {

void BetweenRuns::OnSlowUpdate(float)
{
    if (!m_GameplayRunning && !Service<MatchMakingService>().IsMatchRunning())
        UpdateBetweenRuns();
}

} // namespace Corvane
