#include "quests/screens/GoalListWidget.h"

#include "engine/ui/Canvases.h"
#include "ui/screens/ScreenHelpers.h"

namespace Corvane {

void GoalListWidget::Show(const std::vector<GoalRow>& rows)
{
    using State = GoalRow::State;
    const auto widgets
        = PopulateChildWidgets(*m_Content, *m_RowTemplate, rows.size(), Widgets(), Surplus::Hide);
    auto next = widgets.begin();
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
}

void GoalListWidget::ScrollToTop()
{
    eng::Canvases::current().layoutNow(m_ScrollRect->content()); // the top depends on the rows
    m_ScrollRect->setNormalisedPosition({0, 1});
}

} // namespace Corvane
