#include "framework/ConditionCompare.h"
#include "offers/special/SpecialOfferService.h"
#include "userdata/time/ITimeService.h"

namespace Corvane {

/// Asks the special offers.
class SpecialOfferCondition : public Condition {
    DESCRIBED(SpecialOfferCondition, Condition)
protected:
    void OnGameContexts(IContext& context) override { m_Context = &context; }
    const ITimeService& Time() const { return m_Context->Service<ITimeService>(); }
    const SpecialOfferService& Offers() const { return m_Context->Service<SpecialOfferService>(); }
    const SpecialOfferUserData& Saved() const { return m_Context->UserData<SpecialOfferUserData>(); }

private:
    IContext* m_Context = nullptr;
};

class ConditionSpecialOfferRunning final : public SpecialOfferCondition {
    DESCRIBED(ConditionSpecialOfferRunning, SpecialOfferCondition)
    FIELD(SpecialOfferSettingID, m_OfferId);
    FIELD(bool, m_SpecialOfferRunning) = true;

    bool OnIsTrue() const override { return Offers().IsOfferRunning(m_OfferId) == m_SpecialOfferRunning; }
};

/// Whether anything is on offer now, or only something that the player hasn't seen.
class ConditionAnySpecialOffer final : public SpecialOfferCondition {
    DESCRIBED(ConditionAnySpecialOffer, SpecialOfferCondition)
    FIELD(bool, m_IsNew) = false;

    bool OnIsTrue() const override
    {
        return std::ranges::any_of(Offers().GetRunningOffers(),
            [this](const SpecialOfferData& offer) { return !m_IsNew || offer.HasNotification(); });
    }
};

/// Compares the time since the player last saw an offer; one that was never seen was seen ages ago.
class ConditionOfferLastSeen final : public SpecialOfferCondition {
    DESCRIBED(ConditionOfferLastSeen, SpecialOfferCondition)
    FIELD(SpecialOfferSettingID, m_OfferId);
    FIELD(ConditionCompare, m_Compare) = ConditionCompare::BiggerEqual;
    FIELD(eng::TimeSpan, m_Time) { 300 * eng::TimeSpan::TicksPerSecond };

    bool OnIsTrue() const override
    {
        return Compare(m_Compare, Time().UtcNow() - Saved().GetLastSeenTime(m_OfferId), m_Time);
    }
};

/// The same for so many offers, whichever they are: it keeps them from coming one after the other.
class ConditionOfferSeenByCount final : public SpecialOfferCondition {
    DESCRIBED(ConditionOfferSeenByCount, SpecialOfferCondition)
    FIELD(int, m_OfferCount) = 2;
    FIELD(ConditionCompare, m_Compare) = ConditionCompare::BiggerEqual;
    FIELD(eng::TimeSpan, m_Time) { 300 * eng::TimeSpan::TicksPerSecond };

    bool OnIsTrue() const override
    {
        return Compare(m_Compare, Time().UtcNow() - Saved().GetTimeSeenByCount(m_OfferCount), m_Time);
    }
};

/// How long an offer has run; false while it doesn't.
class ConditionOfferTimeSinceStartup final : public SpecialOfferCondition {
    DESCRIBED(ConditionOfferTimeSinceStartup, SpecialOfferCondition)
    FIELD(SpecialOfferSettingID, m_OfferId);
    FIELD(ConditionCompare, m_Compare) = ConditionCompare::BiggerEqual;
    FIELD(eng::TimeSpan, m_Time) { 300 * eng::TimeSpan::TicksPerSecond };

    bool OnIsTrue() const override
    {
        const auto offer = Offers().FindRunningOffer(m_OfferId);
        return offer && Compare(m_Compare, Time().Now() - offer->Start(), m_Time);
    }
};

} // namespace Corvane
