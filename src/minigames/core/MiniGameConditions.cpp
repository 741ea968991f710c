#include "events/eventery/EventeryEventSetting.h"
#include "events/eventery/EventeryUserData.h"
#include "framework/Condition.h"
#include "minigames/core/MiniGamesService.h"

namespace Corvane {

/// Whether the usual minigame runs, whichever it is.
class AnyMiniGameIsRunning final : public Condition {
    DESCRIBED(AnyMiniGameIsRunning, Condition)
    const MiniGamesService* m_MiniGames = nullptr;

    void OnGameContexts(IContext& context) override { m_MiniGames = &context.Service<MiniGamesService>(); }
    bool OnIsTrue() const override { return m_MiniGames->GetRunning(false) != nullptr; }
};

/// Whether a holiday has brought a minigame that the player hasn't seen yet.
class SeasonalMinigameUpAndNew final : public Condition {
    DESCRIBED(SeasonalMinigameUpAndNew, Condition)
    const MiniGamesService* m_MiniGames = nullptr;

    void OnGameContexts(IContext& context) override { m_MiniGames = &context.Service<MiniGamesService>(); }
    bool OnIsTrue() const override
    {
        const BaseMiniGameBehaviour* game = m_MiniGames->GetRunning(true);
        return game && game->BaseData().IsNewEvent();
    }
};

/// Whether a run of the event is on. It also knows while the game starts and no event runs yet: quests that
/// belong to the event mustn't be taken back then.
class ConditionEventHasRun final : public Condition {
    DESCRIBED(ConditionEventHasRun, Condition)
    FIELD(EventeryEventSettingId, m_EventId);
    EventeryUserData* m_Events = nullptr;
    const ITimeService* m_Time = nullptr;

    void OnGameContexts(IContext& context) override
    {
        m_Events = &context.UserData<EventeryUserData>();
        m_Time = &context.Service<ITimeService>();
    }
    bool OnIsTrue() const override
    {
        const EventeryEventUserData* run = m_Events->Find(m_EventId);
        return run && !run->GetEnded() && m_Time->GetTime(m_EventId->TimeType) < run->GetEndTime();
    }
};

} // namespace Corvane
