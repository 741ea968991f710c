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

    bool Holds(const IContext& context) const override
    {
        const bool seen = context.Service<ISceneryService>().GetLastSeenUtc(m_SceneryId) + m_InTime
            >= context.Service<ITimeService>().UtcNow();
        return seen == m_Seen;
    }
};

class ConditionSceneryTopAndReady final : public Condition {
    DESCRIBED(ConditionSceneryTopAndReady, Condition)
    FIELD(ScenerySettingId, m_SceneryId);

    bool Holds(const IContext& context) const override
    {
        return context.Service<ISceneryService>().IsSceneryTopAndReady(m_SceneryId);
    }
};

} // namespace Corvane
