#include "core/ui/ImageExtensions.h"
#include "events/arena/ArenaService.h"
#include "events/arena/ArenaSettings.h"
#include "events/leagues/LeaderboardParticipantWidget.h"
#include "events/leagues/LeaderboardsService.h"
#include "events/leagues/LeaguesService.h"
#include "ui/screens/ScreenHelpers.h"
#include "ui/widgets/TimerWidget.h"

namespace Corvane {

/// The arena among the other events: the player and those next to him on the board. Hidden until the arena
/// opens.
class ArenaPanelWidget final : public ScreenWidget {
    DESCRIBED(ArenaPanelWidget, ScreenWidget)
    FIELD(eng::Handle<eng::Object>, m_Panel);
    FIELD(eng::Handle<eng::Image>, m_LeagueIcon);
    FIELD(eng::Handle<TextHandler>, m_LeagueName);
    FIELD(eng::Handle<TimerWidget>, m_SeasonLeft);
    FIELD(eng::Handle<eng::Object>, m_Content);
    FIELD(eng::Handle<LeaderboardParticipantWidget>, m_Row); // the first child of the content
    FIELD(eng::Handle<TextHandler>, m_Tickets);
    FIELD(eng::Handle<eng::Block>, m_FightFace); // dark without a ticket

    void OnShow(bool) override
    {
        Follow(Service<ArenaService>().Changed, {this, &ArenaPanelWidget::Refresh});
    }

    void Refresh()
    {
        constexpr size_t Rows = 5;
        const auto& arena = Service<ArenaService>();
        m_Panel->setActive(arena.IsUnlocked());
        if (!arena.IsUnlocked())
            return;
        const auto& leagues = Service<LeaguesService>();
        if (const LeaderboardLeague* league = leagues.GetPlace().League)
            eng::detach(LoadSprite(m_LeagueIcon, league->Icon));
        m_LeagueName->SetText(leagues.GetPlace().GetName());
        m_SeasonLeft->SetEndTime(leagues.GetSeasonEnd());
        m_Tickets->SetText(eng::format("{0}/{1}", arena.GetTicketCount(), arena.GetCurrentCapacity()));
        m_FightFace->setHue(arena.HasTicket() ? "gold" : "night");

        const auto all
            = Service<LeaderboardsService>().GetStandings(Settings<ArenaSettings>().m_LeaderboardSettingId);
        const auto player
            = static_cast<size_t>(std::ranges::find_if(all, &LeagueParticipantData::IsPlayer) - all.begin());
        const size_t count = std::min(Rows, all.size());
        const size_t first = std::min(player < count / 2 ? 0 : player - count / 2, all.size() - count);
        const auto rows = PopulateChildWidgets(*m_Content, *m_Row, count, Widgets(), Surplus::Hide);
        for (size_t i = 0; i < count; ++i)
            rows[i]->Show(all[first + i], static_cast<int>(first + i) + 1);
    }
};

} // namespace Corvane
