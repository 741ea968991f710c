#include "quests/ConditionUserLevel.h"
#include "quests/UserLevelSettings.h"
#include "settings/CheckedClass.h"
#include "settings/SettingsManager.h"

// What settings can ask of the player's level.
namespace Corvane {

class ConditionHasUserLevelToAnnounce final : public Condition {
    DESCRIBED(ConditionHasUserLevelToAnnounce, Condition)
    FIELD(bool, m_Active) = true;

    bool Holds(const IContext& context) const override
    {
        return context.UserData<IUserLevelData>().HasLevelToAnnounce() == m_Active;
    }
};

/// A level, and every so many after it.
class ConditionUserLevelRepeatable final : public Condition {
    DESCRIBED(ConditionUserLevelRepeatable, Condition)
    FIELD(int, m_Step, eng::storedAs("D")) = 1; // 0: only the first
    FIELD(int, m_First, eng::storedAs("M")) = 0;

    bool Holds(const IContext& context) const override
    {
        const int level = context.UserData<IUserLevelData>().GetLevel();
        return (m_Step == 0 ? level : level % m_Step) == m_First;
    }
};

namespace {

const CheckedClass<ConditionUserLevel> Checked([](const ConditionUserLevel& condition) {
    const auto* levels = SettingsManager::Get<UserLevelSettings>();
    for (int level = levels ? levels->m_InitLevel : 1; levels && level <= levels->GetMaxLevel(); ++level)
        if (condition.HoldsAt(level))
            return Mistakes();
    return levels ? Mistakes{"never holds: players rise to level " + std::to_string(levels->GetMaxLevel())}
                  : Mistakes();
});

} // namespace

} // namespace Corvane
