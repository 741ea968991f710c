#include "quests/goals/GoalSettings.h"

#include "settings/CheckedClass.h"

namespace Corvane {

namespace {

const CheckedClass<GoalSettings> Checked([](const GoalSettings& goal) {
    Mistakes mistakes;
    if (goal.Target() < 1)
        mistakes.push_back("asks for " + std::to_string(goal.Target()) + ": it is done at once");
    try {
        eng::formatValues(eng::playerFormat(), goal.Description.GetTranslation(),
            std::array<eng::FormatValue, 2>{"3", "Grunts"});
    } catch (const eng::Error& error) {
        mistakes.push_back("can't fill its Description: " + std::string(error.what()));
    }
    return mistakes;
});

} // namespace

} // namespace Corvane
