#include "framework/ConditionCompare.h"
#include "offers/spending/SpendingRewardsService.h"
#include "userdata/time/ITimeService.h"

namespace Corvane {

/// Asks the rewards for purchases.
class SpendingRewardCondition : public Condition {
    DESCRIBED(SpendingRewardCondition, Condition)
protected:
    void OnGameContexts(IContext& context) override { m_Context = &context; }
    eng::DateTime Now() const { return m_Context->Service<ITimeService>().Now(); }
    const SpendingRewardsService& Rewards() const { return m_Context->Service<SpendingRewardsService>(); }
    IContext& GameContext() const { return *m_Context; }

private:
    IContext* m_Context = nullptr;
};

class ConditionSpendingRewardRunning final : public SpendingRewardCondition {
    DESCRIBED(ConditionSpendingRewardRunning, SpendingRewardCondition)
    FIELD(UniqueOffersTypeSettingId, m_SpendingRewardSettingId);
    FIELD(bool, m_IsRunning) = true;

    bool OnIsTrue() const override
    {
        const UniqueOfferData* offer = Rewards().GetOfferData(m_SpendingRewardSettingId);
        return (offer && !m_SpendingRewardSettingId->CheckEnd(*offer, Now())) == m_IsRunning;
    }
};

class ConditionSpendingRewardWaits final : public SpendingRewardCondition {
    DESCRIBED(ConditionSpendingRewardWaits, SpendingRewardCondition)
    bool OnIsTrue() const override { return Rewards().HasAnyNotification(); }
};

/// Compares the time since the player last saw one; since the next midnight, if asked.
class ConditionSpendingRewardLastSeen final : public SpendingRewardCondition {
    DESCRIBED(ConditionSpendingRewardLastSeen, SpendingRewardCondition)
    FIELD(UniqueOffersTypeSettingId, m_SpendingRewardId);
    FIELD(ConditionCompare, m_Compare) = ConditionCompare::BiggerEqual;
    FIELD(bool, m_NextDay) = false; // not for "smaller"
    FIELD(eng::TimeSpan, m_Time) { 300 * eng::TimeSpan::TicksPerSecond };

    bool OnIsTrue() const override
    {
        const UniqueOfferData* offer = Rewards().GetOfferData(m_SpendingRewardId);
        eng::DateTime from = offer ? offer->m_LastSeenTime : eng::DateTime::min();
        const bool isSmaller
            = m_Compare == ConditionCompare::Smaller || m_Compare == ConditionCompare::SmallerEqual;
        if (m_NextDay && !isSmaller)
            from = from.date() + eng::TimeSpan::ofDays(1);
        return Compare(m_Compare, Now() - from, m_Time);
    }
};

/// The same for whichever was seen last.
class ConditionSpendingRewardLastSeenGlobal final : public SpendingRewardCondition {
    DESCRIBED(ConditionSpendingRewardLastSeenGlobal, SpendingRewardCondition)
    FIELD(ConditionCompare, m_Compare) = ConditionCompare::BiggerEqual;
    FIELD(eng::TimeSpan, m_Time) { 300 * eng::TimeSpan::TicksPerSecond };

    bool OnIsTrue() const override
    {
        return Compare(
            m_Compare, Now() - GameContext().UserData<UniqueOfferUserData>().m_LastSeenTimeGlobal, m_Time);
    }
};

} // namespace Corvane
