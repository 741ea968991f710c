#include "events/eventery/EventeryEventSetting.h"
#include "events/eventery/EventeryUserData.h"
#include "framework/Condition.h"
#include "minigames/core/MiniGamesService.h"

namespace Corvane {

/// Whether the usual minigame runs, whichever it is.
class AnyMiniGameIsRunning final : public Condition {
    DESCRIBED(AnyMiniGameIsRunning, Condition)

    bool Holds(const IContext& context) const override
    {
        return context.Service<MiniGamesService>().GetRunning(false) != nullptr;
    }
};

/// Whether any minigame runs, the usual one or that of a holiday.
class ConditionMiniGameRuns final : public Condition {
    DESCRIBED(ConditionMiniGameRuns, Condition)
    bool Holds(const IContext& context) const override
    {
        return !context.Service<MiniGamesService>().GetRunning().empty();
    }
};

/// Whether a holiday has brought a minigame that the player hasn't seen yet.
class SeasonalMinigameUpAndNew final : public Condition {
    DESCRIBED(SeasonalMinigameUpAndNew, Condition)

    bool Holds(const IContext& context) const override
    {
        const BaseMiniGameBehaviour* game = context.Service<MiniGamesService>().GetRunning(true);
        return game && game->BaseData().IsNewEvent();
    }
};

/// Whether a run of the event is on. It also knows while the game starts and no event runs yet: quests that
/// belong to the event mustn't be taken back then.
class ConditionEventHasRun final : public Condition {
    DESCRIBED(ConditionEventHasRun, Condition)
    FIELD(EventeryEventSettingId, m_EventId);

    bool Holds(const IContext& context) const override
    {
        const EventeryEventUserData* run = context.UserData<EventeryUserData>().Find(m_EventId);
        return run && !run->GetEnded()
            && context.Service<ITimeService>().GetTime(m_EventId->TimeType) < run->GetEndTime();
    }
};

} // namespace Corvane
