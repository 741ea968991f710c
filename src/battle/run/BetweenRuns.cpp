/*
 * Takes the first look during setup without asking for a run; slow updates look only while neither
 * gameplay nor a match runs.
 */
#include "battle/run/BetweenRuns.h"

#include "battle/run/MatchMakingService.h"

namespace Corvane {

eng::Task<> BetweenRuns::SetupBeforeActivate(const DependencyLocator&)
{
    BeginBetweenRuns();
    return eng::finished();
}

void BetweenRuns::OnSlowUpdate(float)
{
    if (!m_GameplayRunning && !Service<MatchMakingService>().IsMatchRunning())
        UpdateBetweenRuns();
}

} // namespace Corvane
