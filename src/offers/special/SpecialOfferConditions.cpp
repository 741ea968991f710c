#include "framework/ConditionCompare.h"
#include "offers/special/SpecialOfferService.h"
#include "userdata/time/ITimeService.h"

namespace Corvane {

namespace {

const SpecialOfferService& Offers(const IContext& context)
{
    return context.Service<SpecialOfferService>();
}

eng::DateTime UtcNow(const IContext& context)
{
    return context.Service<ITimeService>().UtcNow();
}

} // namespace

class ConditionSpecialOfferRunning final : public Condition {
    DESCRIBED(ConditionSpecialOfferRunning, Condition)
    FIELD(SpecialOfferSettingID, m_OfferId);
    FIELD(bool, m_SpecialOfferRunning) = true;

    bool Holds(const IContext& context) const override
    {
        return Offers(context).IsOfferRunning(m_OfferId) == m_SpecialOfferRunning;
    }
};

/// The player has paid his way to something free of an offer that runs, and hasn't taken it.
class ConditionOfferGiftWaits final : public Condition {
    DESCRIBED(ConditionOfferGiftWaits, Condition)
    FIELD(SpecialOfferSettingID, m_OfferId);

    bool Holds(const IContext& context) const override
    {
        auto offer = Offers(context).FindRunningOffer(m_OfferId); // a copy
        return offer && !offer->TakeFreeRest().empty();
    }
};

/// Whether anything is on offer now, or only something that the player hasn't seen, or that the merchant
/// sells.
class ConditionAnySpecialOffer final : public Condition {
    DESCRIBED(ConditionAnySpecialOffer, Condition)
    FIELD(bool, m_IsNew) = false;
    FIELD(bool, m_IsOnMainScreen) = false;

    bool Holds(const IContext& context) const override
    {
        return std::ranges::any_of(Offers(context).GetRunningOffers(), [this](const SpecialOfferData& offer) {
            return (!m_IsNew || offer.HasNotification())
                && (!m_IsOnMainScreen || offer.SpecialOffer()->ShowMiniWidget);
        });
    }
};

/// Compares the time since the player last saw an offer; one that was never seen was seen ages ago.
class ConditionOfferLastSeen final : public Condition {
    DESCRIBED(ConditionOfferLastSeen, Condition)
    FIELD(SpecialOfferSettingID, m_OfferId);
    FIELD(ConditionCompare, m_Compare) = ConditionCompare::BiggerEqual;
    FIELD(eng::TimeSpan, m_Time) { 300 * eng::TimeSpan::TicksPerSecond };

    bool Holds(const IContext& context) const override
    {
        const eng::DateTime now = UtcNow(context);
        const eng::DateTime last = context.UserData<SpecialOfferUserData>().GetLastSeenTime(m_OfferId);
        return Compare(m_Compare, now - (last > now ? eng::DateTime::min() : last), m_Time); // it ran ahead
    }
};

/// The same for so many offers, whichever they are: it keeps them from coming one after the other.
class ConditionOfferSeenByCount final : public Condition {
    DESCRIBED(ConditionOfferSeenByCount, Condition)
    FIELD(int, m_OfferCount) = 2;
    FIELD(ConditionCompare, m_Compare) = ConditionCompare::BiggerEqual;
    FIELD(eng::TimeSpan, m_Time) { 300 * eng::TimeSpan::TicksPerSecond };

    bool Holds(const IContext& context) const override
    {
        return Compare(m_Compare,
            UtcNow(context) - context.UserData<SpecialOfferUserData>().GetTimeSeenByCount(m_OfferCount),
            m_Time);
    }
};

/// How long an offer has run; false while it doesn't.
class ConditionOfferTimeSinceStartup final : public Condition {
    DESCRIBED(ConditionOfferTimeSinceStartup, Condition)
    FIELD(SpecialOfferSettingID, m_OfferId);
    FIELD(ConditionCompare, m_Compare) = ConditionCompare::BiggerEqual;
    FIELD(eng::TimeSpan, m_Time) { 300 * eng::TimeSpan::TicksPerSecond };

    bool Holds(const IContext& context) const override
    {
        const auto offer = Offers(context).FindRunningOffer(m_OfferId);
        return offer && Compare(m_Compare, context.Service<ITimeService>().Now() - offer->Start(), m_Time);
    }
};

} // namespace Corvane
