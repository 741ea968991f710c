#include "quests/screens/GoalRowWidget.h"

#include "core/ui/ImageExtensions.h"
#include "quests/goals/GoalSettings.h"
#include "ui/screens/ScreenHelpers.h"

namespace Corvane {

void GoalRowWidget::created()
{
    m_ClaimRewardButton->SetListener({this, &GoalRowWidget::OnClaim});
    m_GoButton->SetListener({this, &GoalRowWidget::OnGo});
}

void GoalRowWidget::Show(const GoalRow& row)
{
    using State = GoalRow::State;
    m_Id = row.Id;
    m_IconFrame->setHue(row.Hue);
    eng::detach(LoadSprite(m_Icon, row.Icon));
    if (m_Name)
        m_Name->SetText(row.Name);
    m_Description->SetText(row.Description);
    m_Progress->object().setActive(row.Count.y > 0);
    m_ProgressText->SetText(FormatCount(row.Count.x) + "/" + FormatCount(row.Count.y));
    m_Progress->SetProgress(row.Progress);
    m_ProgressFill->setHue(row.Status == State::Open ? "sky" : "leaf");
    const auto rewards
        = PopulateChildWidgets(*m_RewardContent, *m_RewardSlot, row.Rewards.size(), Widgets(), Surplus::Hide);
    for (size_t i = 0; i < rewards.size(); ++i)
        rewards[i]->SetItem(row.Rewards[i]);

    m_Group->setAlpha(row.Status == State::Finished ? m_FinishedAlpha : 1);
    m_Finished->setActive(row.Status == State::Finished);
    m_Claim->setActive(row.Status == State::Ready);
    m_ClaimRewardButton->object().setActive(row.Status == State::Ready);
    m_GoButton->object().setActive(row.Status == State::Open && row.HasWay);
}

} // namespace Corvane
