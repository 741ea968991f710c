#include "engine/ui/Canvases.h"
#include "engine/ui/ScrollView.h"
#include "events/leagues/LeaderboardParticipantWidget.h"
#include "events/leagues/LeaderboardsService.h"
#include "ui/sceneries/ISceneryService.h"
#include "ui/screens/ScreenHelpers.h"
#include "ui/screens/SimpleScreen.h"
#include "ui/widgets/TimerWidget.h"

namespace Corvane {

/// All who are on the board of this week. It opens where the player stands.
class ArenaLeaderboardScreen final : public SimpleScreen {
    DESCRIBED(ArenaLeaderboardScreen, SimpleScreen)
    FIELD(LeaderboardSettingId, m_Board);
    FIELD(eng::Handle<TextHandler>, m_Title);
    FIELD(eng::Handle<TimerWidget>, m_Left);
    FIELD(eng::Handle<eng::ScrollView>, m_Scroll);
    FIELD(eng::Handle<eng::Object>, m_Content);
    FIELD(eng::Handle<LeaderboardParticipantWidget>, m_Row); // the first child of the content

    eng::DateTime m_End; // of the week that is shown

    /// When the week ends: the arena tells how.
    void OnUpdate(float, bool isTopScreen) override
    {
        const eng::DateTime end = Service<LeaderboardsService>().GetBoard(m_Board).m_LeaderboardEndTime;
        if (isTopScreen && std::exchange(m_End, end) != end)
            eng::detach(Service<ISceneryService>().CloseTopScenery());
    }
    void OnShow(bool isOnTop) override
    {
        SimpleScreen::OnShow(isOnTop);
        m_Title->SetText(m_Board->LeaderboardName.GetTranslation());
        auto& boards = Service<LeaderboardsService>();
        m_End = boards.GetBoard(m_Board).m_LeaderboardEndTime;
        m_Left->SetEndTime(m_End);
        const std::vector<LeagueParticipantData> all = boards.GetStandings(m_Board);
        boards.MarkPlacesSeen(m_Board, all);
        const auto rows = PopulateChildWidgets(*m_Content, *m_Row, all.size(), Widgets(), Surplus::Hide);
        eng::Canvases::current().layoutNow(m_Scroll->content());
        for (size_t i = 0; i < all.size(); ++i) {
            const int place = static_cast<int>(i) + 1;
            rows[i]->Show(all[i], place, m_Board->GetRewards(place));
            if (all[i].IsPlayer())
                m_Scroll->setNormalisedPosition(eng::Axis::Vertical,
                    1 - static_cast<float>(i) / static_cast<float>(std::max<size_t>(all.size() - 1, 1)));
        }
    }
};

} // namespace Corvane
