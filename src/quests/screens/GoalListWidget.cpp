#include "quests/screens/GoalListWidget.h"

#include "engine/motion/Tweens.h"
#include "engine/ui/Canvases.h"
#include "ui/screens/ScreenHelpers.h"

namespace Corvane {

void GoalListWidget::Show(const std::vector<GoalRow>& rows)
{
    using State = GoalRow::State;
    const Places before = GetPlaces();
    m_Rows = PopulateChildWidgets(*m_Content, *m_RowTemplate, rows.size(), Widgets(), Surplus::Hide);
    auto next = m_Rows.begin();
    for (const State state : {State::Ready, State::Open, State::Finished})
        for (const GoalRow& row : rows) {
            if (row.Status != state)
                continue;
            GoalRowWidget& widget = **next++;
            widget.Show(row);
            widget.ClaimClicked.clear();
            widget.ClaimClicked.add({this, &GoalListWidget::OnClaim});
            widget.GoClicked.clear();
            widget.GoClicked.add({this, &GoalListWidget::OnGo});
        }
    SlideFrom(before);
}

GoalListWidget::Places GoalListWidget::GetPlaces() const
{
    Places places;
    for (const GoalRowWidget* row : m_Rows)
        places[row->Id()] = eng::Rectangle::require(row->object()).position().y;
    return places;
}

void GoalListWidget::SlideFrom(const Places& before) const
{
    eng::Canvases::current().layoutNow(m_ScrollRect->content());
    for (const GoalRowWidget* row : m_Rows) {
        auto& place = eng::Rectangle::require(row->object());
        const auto old = before.find(row->Id());
        const float way = old == before.end() ? 0 : old->second - place.position().y;
        if (std::abs(way) < 1)
            continue;
        eng::tween::kill(place);
        eng::tween::value(way, 0.f, static_cast<double>(m_SlideSeconds),
            [&place](float offset) { place.setSunk({0, offset}); })
            .on(eng::Clock::Real)
            .bindTo(place);
    }
}

void GoalListWidget::ScrollToTop()
{
    eng::Canvases::current().layoutNow(m_ScrollRect->content()); // the top depends on the rows
    m_ScrollRect->setNormalisedPosition({0, 1});
}

} // namespace Corvane
