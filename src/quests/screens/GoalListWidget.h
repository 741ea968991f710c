#pragma once

#include "engine/ui/ScrollView.h"
#include "quests/screens/GoalRowWidget.h"

#include <map>

namespace Corvane {

/// A list of quests or awards: those that can be claimed come first, finished ones last.
class GoalListWidget final : public ScreenWidget {
    DESCRIBED(GoalListWidget, ScreenWidget)
    FIELD(eng::Handle<eng::ScrollView>, m_ScrollRect);
    FIELD(eng::Handle<eng::Object>, m_Content);
    FIELD(eng::Handle<GoalRowWidget>, m_RowTemplate); // what each row is a copy of
    FIELD(float, m_SlideSeconds) = 0.35f; // for rows that change places

public:
    void Show(const std::vector<GoalRow>& rows);
    void ScrollToTop();

    eng::Notice<GoalRowWidget&> ClaimClicked, GoClicked;

private:
    using Places = std::map<eng::Guid, float>; // the heights of rows
    Places GetPlaces() const;
    void SlideFrom(const Places& before) const;
    void OnClaim(GoalRowWidget& row) { ClaimClicked.tell(row); }
    void OnGo(GoalRowWidget& row) { GoClicked.tell(row); }

    std::vector<GoalRowWidget*> m_Rows; // those that are shown
};

} // namespace Corvane
