#include "framework/Condition.h"
#include "framework/ConditionCompare.h"
#include "quests/IUserLevelData.h"

// What settings can ask of the player's level.
namespace Corvane {

class UserLevelCondition : public Condition {
    DESCRIBED(UserLevelCondition, Condition)
protected:
    const IUserLevelData* m_UserData = nullptr;

private:
    void OnGameContexts(IContext& context) final
    {
        m_UserData = context.UserData().Require<IUserLevelData>();
    }
};

class ConditionHasUserLevelToAnnounce final : public UserLevelCondition {
    DESCRIBED(ConditionHasUserLevelToAnnounce, UserLevelCondition)
    FIELD(bool, m_Active) = true;

    bool OnIsTrue() const override { return m_UserData->HasLevelToAnnounce() == m_Active; }
};

class ConditionUserLevel final : public UserLevelCondition {
    DESCRIBED(ConditionUserLevel, UserLevelCondition)
    FIELD(ConditionCompare, C) = ConditionCompare::Equal;
    FIELD(int, L) = 0;

    bool OnIsTrue() const override { return Compare(C, m_UserData->GetLevel(), L); }
};

/// Every D-th level, from M on.
class ConditionUserLevelRepeatable final : public UserLevelCondition {
    DESCRIBED(ConditionUserLevelRepeatable, UserLevelCondition)
    FIELD(int, D) = 1; // 0: only level M
    FIELD(int, M) = 0;

    bool OnIsTrue() const override
    {
        return (D == 0 ? m_UserData->GetLevel() : m_UserData->GetLevel() % D) == M;
    }
};

} // namespace Corvane
