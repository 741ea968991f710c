#pragma once

#include "quests/screens/GoalRowWidget.h"

namespace Corvane {

class IQuestNavigationService;
class Quest;

/// How lists show a quest: by its first goal, if it has several.
GoalRow DescribeQuest(const Quest& quest, const IQuestNavigationService& navigation);

} // namespace Corvane
