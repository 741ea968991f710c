#include "quests/goals/GoalSettings.h"

#include "settings/CheckedClass.h"

namespace Corvane {

namespace {

const CheckedClass<GoalSettings> Checked([](const GoalSettings& goal) {
    Mistakes mistakes;
    if (goal.Target() < 1)
        mistakes.push_back("asks for " + std::to_string(goal.Target()) + ": it is done at once");
    return mistakes;
});

} // namespace

} // namespace Corvane
