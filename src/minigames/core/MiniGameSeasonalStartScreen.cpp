/*
 * Announces the running holiday minigame and leads to it. The setup finds the game, keeps its
 * event in m_Event and fills the texts, the timer and the icon. The start button closes this
 * screen and then opens the game of that event.
 */
#include "core/Lifecycle.h"
#include "core/ui/ImageExtensions.h"
#include "core/ui/TextHandler.h"
#include "minigames/core/MiniGamesService.h"
#include "ui/sceneries/ISceneryService.h"
#include "ui/screens/SimpleScreen.h"
#include "ui/widgets/GuiButton.h"
#include "ui/widgets/TimerWidget.h"

namespace Corvane {

/// Tells of the game that a holiday has brought.
class MiniGameSeasonalStartScreen final : public SimpleScreen, public IInitializeWithContext {
    DESCRIBED(MiniGameSeasonalStartScreen, SimpleScreen)
    FIELD(eng::Handle<TextHandler>, m_SeasonalEventTitle);
    FIELD(eng::Handle<TextHandler>, m_Description);
    FIELD(eng::Handle<eng::Image>, m_SeasonalEventIcon);
    FIELD(eng::Handle<TimerWidget>, m_TimerWidget);
    FIELD(eng::Handle<GuiButton>, m_StartButton);
    EventeryEventSettingId m_Event;

    void Initialize(IContext&) override
    {
        m_StartButton->SetListener({this, &MiniGameSeasonalStartScreen::OnStart});
    }
    eng::Task<> OnSetupBeforeShow(const DependencyLocator&) override
    {
        BaseMiniGameBehaviour* game = Service<MiniGamesService>().GetRunning(true);
        if (!game)
            co_return;
        m_Event = game->EventId();
        game->SetScreenOpenData();
        m_SeasonalEventTitle->SetText(m_Event->m_EventName.GetTranslation());
        // The empty text also clears a description left from an earlier setup.
        m_Description->SetText(game->HasCastleToWin() ? m_Event->m_CalendarDescription.GetTranslation() : "");
        m_TimerWidget->SetEndTime(game->GetEndDateLocal());
        co_await LoadSprite(m_SeasonalEventIcon, m_Event->m_EventCalendarIcon);
    }
    void OnStart() { eng::detach(Start(Service<ISceneryService>(), Service<MiniGamesService>(), m_Event)); }
    // Static, with the event passed by value: the screen may be gone once its scenery has closed,
    // so the coroutine must not touch its members.
    static eng::Task<> Start(
        ISceneryService& sceneries, const MiniGamesService& games, EventeryEventSettingId event)
    {
        co_await sceneries.CloseTopScenery();
        // The close is awaited first, so that it meets this screen's scenery and not the game's,
        // which would be on top by then.
        co_await games.Open(event);
    }
};

} // namespace Corvane
