#include "framework/Condition.h"
#include "framework/ConditionCompare.h"
#include "quests/IUserLevelData.h"
#include "quests/system/QuestUserData.h"
#include "userdata/time/ITimeService.h"

// What designers ask about the quests of one vendor.
namespace Corvane {

class QuestVendorCondition : public Condition {
    DESCRIBED(QuestVendorCondition, Condition)
    FIELD(QuestSystemVendorSettingId, m_VendorId);

protected:
    VendorData Vendor(const IContext& context) const
    {
        return context.UserData<QuestUserData>().GetVendor(m_VendorId);
    }
};

/// Whether the player has claimed all that the vendor has to give in its period.
class ConditionAllVendorQuestsFinished final : public QuestVendorCondition {
    DESCRIBED(ConditionAllVendorQuestsFinished, QuestVendorCondition)
    FIELD(bool, m_IsFinished) = true;

    bool Holds(const IContext& context) const override
    {
        return Vendor(context).IsAllFinished == m_IsFinished;
    }
};

/// The period is so old; also true before the first one.
class ConditionQuestVendorTimeFromStart final : public QuestVendorCondition {
    DESCRIBED(ConditionQuestVendorTimeFromStart, QuestVendorCondition)
    FIELD(eng::TimeSpan, m_TimePart) = eng::TimeSpan::ofDays(1);
    FIELD(int, m_PartCount) = 1;

    bool Holds(const IContext& context) const override
    {
        const eng::TimeSpan age = context.Service<ITimeService>().Now() - Vendor(context).StartTime;
        return age.totalSeconds() >= m_TimePart.totalSeconds() * m_PartCount;
    }
};

/// The player has played on so many days of the period.
class ConditionQuestVendorUniqueDays final : public QuestVendorCondition {
    DESCRIBED(ConditionQuestVendorUniqueDays, QuestVendorCondition)
    FIELD(int, m_Days) = 1;

    bool Holds(const IContext& context) const override { return Vendor(context).UniqueDays >= m_Days; }
};

/// Opens a vendor at a level of the player. It stays open from then on, until all was claimed.
class ConditionQuestVendorLevelGate final : public QuestVendorCondition {
    DESCRIBED(ConditionQuestVendorLevelGate, QuestVendorCondition)
    FIELD(ConditionCompare, m_Compare) = ConditionCompare::Equal;
    FIELD(int, m_Level) = 0;

    bool Holds(const IContext& context) const override
    {
        const VendorData vendor = Vendor(context);
        const bool hasBegun = vendor.UniqueDays > 0;
        return !vendor.IsAllFinished
            && (hasBegun || Compare(m_Compare, context.UserData<IUserLevelData>().GetLevel(), m_Level));
    }
};

} // namespace Corvane
