#include "quests/screens/SimpleQuestWidget.h"

#include "core/ui/ImageExtensions.h"
#include "ui/screens/ScreenHelpers.h"

namespace Corvane {

void SimpleQuestWidget::created()
{
    m_ClaimRewardButton->SetListener({this, &SimpleQuestWidget::OnClaim});
    m_GoButton->SetListener({this, &SimpleQuestWidget::OnGo});
}

void SimpleQuestWidget::SetQuest(const Quest& quest, Way way)
{
    m_QuestId = quest.Id();
    m_SettingsId = quest.SettingsId();
    const QuestSettings& settings = *quest.SettingsId().operator->();
    m_IconFrame->setHue(settings.Hue);
    eng::detach(LoadSprite(m_Icon, settings.Icon));
    if (!quest.Goals().empty()) {
        const GoalData& goal = quest.Goals().front();
        m_Description->SetText(quest.SettingsOf(goal)->GetDescription(goal.Target()));
        m_ProgressText->SetText(goal.ProgressText());
    }
    m_Progress->SetProgress(quest.Progress());
    m_ProgressFill->setHue(quest.Status() == QuestStatus::Ready ? "sky" : "leaf");

    const auto rewards = PopulateChildWidgets(
        *m_RewardContent, *m_RewardSlot, settings.Rewards.size(), Widgets(), Surplus::Hide);
    for (size_t i = 0; i < rewards.size(); ++i)
        rewards[i]->SetItem(settings.Rewards[i]);

    const bool isFinished = quest.Status() == QuestStatus::Claimed;
    m_Group->setAlpha(isFinished ? m_FinishedAlpha : 1);
    m_Finished->setActive(isFinished);
    m_Claim->setActive(quest.Status() == QuestStatus::Done);
    m_ClaimRewardButton->object().setActive(quest.Status() == QuestStatus::Done);
    m_GoButton->object().setActive(quest.Status() == QuestStatus::Ready && way == Way::Known);
}

eng::Vec3 SimpleQuestWidget::RewardPosition() const
{
    return m_RewardContent->position();
}

} // namespace Corvane
