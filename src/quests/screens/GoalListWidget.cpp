#include "quests/screens/GoalListWidget.h"

#include "engine/ui/Canvases.h"
#include "ui/screens/ScreenHelpers.h"

namespace Corvane {

void GoalListWidget::Show(const std::vector<GoalRow>& rows)
{
    const bool isNew = m_Order.empty();
    const auto isKnown = [this](const GoalRow& row) { return std::ranges::count(m_Order, row.Id) > 0; };
    if (rows.size() != m_Order.size() || !std::ranges::all_of(rows, isKnown))
        Sort(rows);
    const auto widgets
        = PopulateChildWidgets(*m_Content, *m_RowTemplate, rows.size(), Widgets(), Surplus::Hide);
    for (size_t i = 0; i < widgets.size(); ++i) {
        GoalRowWidget& widget = *widgets[i];
        widget.Show(*std::ranges::find(rows, m_Order[i], &GoalRow::Id));
        widget.ClaimClicked.clear();
        widget.ClaimClicked.add({this, &GoalListWidget::OnClaim});
        widget.GoClicked.clear();
        widget.GoClicked.add({this, &GoalListWidget::OnGo});
    }
    if (isNew)
        ScrollToTop();
}

void GoalListWidget::Sort(const std::vector<GoalRow>& rows)
{
    using State = GoalRow::State;
    m_Order.clear();
    for (const State state : {State::Ready, State::Open, State::Finished})
        for (const GoalRow& row : rows)
            if (row.Status == state)
                m_Order.push_back(row.Id);
}

eng::Task<> GoalListWidget::OnSetupBeforeShow(const DependencyLocator&)
{
    BeginAnew();
    return eng::finished();
}

void GoalListWidget::ScrollToTop()
{
    eng::Canvases::current().layoutNow(m_ScrollRect->content()); // the top depends on the rows
    m_ScrollRect->setNormalisedPosition({0, 1});
}

} // namespace Corvane
