#include "framework/Condition.h"
#include "ui/sceneries/ISceneryService.h"
#include "ui/sceneries/ScenerySetting.h"
#include "userdata/time/ITimeService.h"

namespace Corvane {

/// Whether the player was at a scenery a short while ago, or wasn't. The memory begins with the program.
class ConditionLastSeenScenery final : public Condition {
    DESCRIBED(ConditionLastSeenScenery, Condition)
    FIELD(ScenerySettingId, m_SceneryId);
    FIELD(bool, m_Seen) = false;
    FIELD(eng::TimeSpan, m_InTime) = eng::TimeSpan::ofSeconds(60);
    ISceneryService* m_SceneryService = nullptr;
    ITimeService* m_TimeService = nullptr;

    void OnGameContexts(IContext& context) override
    {
        m_SceneryService = context.Services().Require<ISceneryService>();
        m_TimeService = context.Services().Require<ITimeService>();
    }
    bool OnIsTrue() const override
    {
        const bool seen = m_SceneryService->GetLastSeenUtc(m_SceneryId) + m_InTime >= m_TimeService->UtcNow();
        return seen == m_Seen;
    }
};

class ConditionSceneryTopAndReady final : public Condition {
    DESCRIBED(ConditionSceneryTopAndReady, Condition)
    FIELD(ScenerySettingId, m_SceneryId);
    ISceneryService* m_SceneryService = nullptr;

    void OnGameContexts(IContext& context) override
    {
        m_SceneryService = context.Services().Require<ISceneryService>();
    }
    bool OnIsTrue() const override { return m_SceneryService->IsSceneryTopAndReady(m_SceneryId); }
};

} // namespace Corvane
