#pragma once

#include "engine/ui/ScrollView.h"
#include "quests/screens/GoalRowWidget.h"

namespace Corvane {

/// A list of quests or awards: those that can be claimed come first, finished ones last. While it is open,
/// each stays where it is: the next tap would hit another one.
class GoalListWidget final : public ScreenWidget {
    DESCRIBED(GoalListWidget, ScreenWidget)
    FIELD(eng::Handle<eng::ScrollView>, m_ScrollRect);
    FIELD(eng::Handle<eng::Object>, m_Content);
    FIELD(eng::Handle<GoalRowWidget>, m_RowTemplate); // what each row is a copy of

public:
    void Show(const std::vector<GoalRow>& rows);
    void ScrollToTop();
    void BeginAnew() { m_Order.clear(); } // from the top, with what is left to do

    eng::Notice<GoalRowWidget&> ClaimClicked, GoClicked;

private:
    eng::Task<> OnSetupBeforeShow(const DependencyLocator& dataDelivery) override;
    void Sort(const std::vector<GoalRow>& rows);
    void OnClaim(GoalRowWidget& row) { ClaimClicked.tell(row); }
    void OnGo(GoalRowWidget& row) { GoClicked.tell(row); }

    std::vector<eng::Guid> m_Order; // of the rows; none until it is filled
};

} // namespace Corvane
