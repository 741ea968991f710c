#include "framework/Condition.h"
#include "framework/ConditionCompare.h"
#include "quests/IUserLevelData.h"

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

class ConditionUserLevel final : public Condition {
    DESCRIBED(ConditionUserLevel, Condition)
    FIELD(ConditionCompare, C) = ConditionCompare::Equal;
    FIELD(int, L) = 0;

    bool Holds(const IContext& context) const override
    {
        return Compare(C, context.UserData<IUserLevelData>().GetLevel(), L);
    }
};

/// Every D-th level, from M on.
class ConditionUserLevelRepeatable final : public Condition {
    DESCRIBED(ConditionUserLevelRepeatable, Condition)
    FIELD(int, D) = 1; // 0: only level M
    FIELD(int, M) = 0;

    bool Holds(const IContext& context) const override
    {
        const int level = context.UserData<IUserLevelData>().GetLevel();
        return (D == 0 ? level : level % D) == M;
    }
};

} // namespace Corvane
