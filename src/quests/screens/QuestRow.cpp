#include "quests/screens/QuestRow.h"

#include "quests/navigation/IQuestNavigationService.h"
#include "quests/system/QuestUserData.h"

namespace Corvane {

GoalRow DescribeQuest(const Quest& quest, const IQuestNavigationService& navigation)
{
    const QuestSettings& settings = *quest.SettingsId();
    GoalRow row;
    row.Id = settings.GetGuid();
    row.Icon = settings.Icon;
    row.Hue = settings.Hue;
    row.Progress = quest.Progress();
    row.Rewards = settings.Rewards;
    row.HasWay = navigation.CanNavigate(settings.Navigation);
    if (!quest.Goals().empty()) {
        const GoalData& goal = quest.Goals().front();
        row.Description = quest.SettingsOf(goal)->GetDescription(goal.Target);
        row.Count = {goal.Count, goal.Target};
    }
    if (quest.Status() != QuestStatus::Ready)
        row.Status = quest.Status() == QuestStatus::Done ? GoalRow::State::Ready : GoalRow::State::Finished;
    return row;
}

} // namespace Corvane
