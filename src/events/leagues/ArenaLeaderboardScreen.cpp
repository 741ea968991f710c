#include "engine/motion/Tweens.h"
#include "engine/ui/Canvases.h"
#include "engine/ui/Group.h"
#include "engine/ui/ScrollView.h"
#include "events/leagues/LeaderboardParticipantWidget.h"
#include "events/leagues/LeaderboardsService.h"
#include "ui/sceneries/ISceneryService.h"
#include "ui/screens/ScreenHelpers.h"
#include "ui/screens/SimpleScreen.h"
#include "ui/widgets/TimerWidget.h"

namespace Corvane {

/// All who are on the board of this week. It opens where the player stands. His own row never leaves the
/// view, and comes from the place where he last saw it.
class ArenaLeaderboardScreen final : public SimpleScreen {
    DESCRIBED(ArenaLeaderboardScreen, SimpleScreen)
    FIELD(LeaderboardSettingId, m_Board);
    FIELD(eng::Handle<TextHandler>, m_Title);
    FIELD(eng::Handle<TimerWidget>, m_Left);
    FIELD(eng::Handle<eng::ScrollView>, m_Scroll);
    FIELD(eng::Handle<eng::Object>, m_Content);
    FIELD(eng::Handle<LeaderboardParticipantWidget>, m_Row); // the first child of the content

    FIELD(eng::Handle<LeaderboardParticipantWidget>, m_OwnRow); // above the list, in place of the one in it

    eng::DateTime m_End; // of the week that is shown
    eng::Handle<const eng::Rectangle> m_OwnPlace; // in the list
    float m_Way = 0; // that the own row still has to go

    /// When the week ends: the arena tells how.
    void OnUpdate(float, bool isTopScreen) override
    {
        PlaceOwnRow();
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
            rows[i]->object().getOrAdd<eng::Group>().setAlpha(all[i].IsPlayer() ? 0 : 1);
            if (!all[i].IsPlayer())
                continue;
            m_OwnRow->Show(all[i], place, m_Board->GetRewards(place));
            m_OwnPlace = &eng::Rectangle::require(rows[i]->object());
            const size_t seen
                = static_cast<size_t>(std::clamp(all[i].SeenPlace, 0, static_cast<int>(all.size())));
            if (seen > 0)
                SlideFrom(eng::Rectangle::require(rows[seen - 1]->object()));
            m_Scroll->setNormalisedPosition(eng::Axis::Vertical,
                1 - static_cast<float>(i) / static_cast<float>(std::max<size_t>(all.size() - 1, 1)));
        }
        PlaceOwnRow();
    }

    void SlideFrom(const eng::Rectangle& lastPlace)
    {
        constexpr double Seconds = 1;
        eng::tween::kill(*this);
        m_Way = lastPlace.position().y - m_OwnPlace->position().y;
        if (m_Way != 0)
            eng::tween::value(m_Way, 0.f, Seconds, [this](float way) { m_Way = way; })
                .ease(eng::Ease::OutCubic)
                .on(eng::Clock::Real)
                .bindTo(*this);
    }
    void PlaceOwnRow()
    {
        if (!m_OwnPlace)
            return;
        constexpr float Margin = 12;
        auto& row = eng::Rectangle::require(m_OwnRow->object());
        const eng::Rectangle& view = m_Scroll->viewport();
        const float reach = std::max((view.size().y - row.size().y) / 2 - Margin, 0.f);
        const float place = view.object().toLocal(m_OwnPlace->object().position()).y - view.area().centre().y;
        row.setPosition({0, std::clamp(place + m_Way, -reach, reach)});
    }
};

} // namespace Corvane
