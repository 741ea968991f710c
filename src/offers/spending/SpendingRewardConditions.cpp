#include "framework/ConditionCompare.h"
#include "offers/spending/SpendingRewardsService.h"
#include "userdata/time/ITimeService.h"

namespace Corvane {

namespace {

eng::DateTime Now(const IContext& context)
{
    return context.Service<ITimeService>().Now();
}

const SpendingRewardsService& Rewards(const IContext& context)
{
    return context.Service<SpendingRewardsService>();
}

} // namespace

class ConditionSpendingRewardRunning final : public Condition {
    DESCRIBED(ConditionSpendingRewardRunning, Condition)
    FIELD(UniqueOffersTypeSettingId, m_SpendingRewardSettingId);
    FIELD(bool, m_IsRunning) = true;

    bool Holds(const IContext& context) const override
    {
        const UniqueOfferData* offer = Rewards(context).GetOfferData(m_SpendingRewardSettingId);
        return (offer && !m_SpendingRewardSettingId->CheckEnd(*offer, Now(context))) == m_IsRunning;
    }
};

class ConditionSpendingRewardWaits final : public Condition {
    DESCRIBED(ConditionSpendingRewardWaits, Condition)
    bool Holds(const IContext& context) const override { return Rewards(context).HasAnyNotification(); }
};

/// Compares the time since the player last saw one; since the next midnight, if asked.
class ConditionSpendingRewardLastSeen final : public Condition {
    DESCRIBED(ConditionSpendingRewardLastSeen, Condition)
    FIELD(UniqueOffersTypeSettingId, m_SpendingRewardId);
    FIELD(ConditionCompare, m_Compare) = ConditionCompare::BiggerEqual;
    FIELD(bool, m_NextDay) = false; // not for "smaller"
    FIELD(eng::TimeSpan, m_Time) { 300 * eng::TimeSpan::TicksPerSecond };

    bool Holds(const IContext& context) const override
    {
        const UniqueOfferData* offer = Rewards(context).GetOfferData(m_SpendingRewardId);
        eng::DateTime from = offer ? offer->m_LastSeenTime : eng::DateTime::min();
        const bool isSmaller
            = m_Compare == ConditionCompare::Smaller || m_Compare == ConditionCompare::SmallerEqual;
        if (m_NextDay && !isSmaller)
            from = from.date() + eng::TimeSpan::ofDays(1);
        return Compare(m_Compare, Now(context) - from, m_Time);
    }
};

/// The same for whichever was seen last.
class ConditionSpendingRewardLastSeenGlobal final : public Condition {
    DESCRIBED(ConditionSpendingRewardLastSeenGlobal, Condition)
    FIELD(ConditionCompare, m_Compare) = ConditionCompare::BiggerEqual;
    FIELD(eng::TimeSpan, m_Time) { 300 * eng::TimeSpan::TicksPerSecond };

    bool Holds(const IContext& context) const override
    {
        return Compare(
            m_Compare, Now(context) - context.UserData<UniqueOfferUserData>().m_LastSeenTimeGlobal, m_Time);
    }
};

} // namespace Corvane
