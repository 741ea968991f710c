/*
 * A condition on the player's level, read from the user data each time it is asked.
 */
#pragma once

#include "framework/Condition.h"
#include "framework/ConditionCompare.h"
#include "quests/IUserLevelData.h"

namespace Corvane {

class ConditionUserLevel final : public Condition {
    DESCRIBED(ConditionUserLevel, Condition)
    FIELD(ConditionCompare, m_Compare, eng::storedAs("C")) = ConditionCompare::Equal;
    FIELD(int, m_Level, eng::storedAs("L")) = 0;

public:
    bool Holds(const IContext& context) const override
    {
        return HoldsAt(context.UserData<IUserLevelData>().GetLevel());
    }
    // The given level goes first and the stored one second; the order matters for comparisons
    // other than Equal.
    bool HoldsAt(int level) const { return Compare(m_Compare, level, m_Level); }
};

} // namespace Corvane
