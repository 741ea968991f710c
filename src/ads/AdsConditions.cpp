#include "ads/AdvertisementUserData.h"
#include "ads/IAdvertisementService.h"
#include "framework/Condition.h"
#include "framework/ConditionCompare.h"
#include "userdata/time/ITimeService.h"

namespace Corvane {
namespace {

class ConditionAdsImpressions : public Condition {
    DESCRIBED(ConditionAdsImpressions, Condition)
    FIELD(std::vector<AdsImpressionType>, m_Types, eng::storedAs("It")); // counted together
    FIELD(ConditionCompare, m_Compare, eng::storedAs("Co")) = ConditionCompare::BiggerEqual;
    FIELD(int, m_Count, eng::storedAs("C")) = 1;

    bool Holds(const IContext& context) const override
    {
        int sum = 0;
        for (const AdsImpressionType type : m_Types)
            sum += Count(type, context);
        return Compare(m_Compare, sum, m_Count);
    }
    virtual int Count(AdsImpressionType type, const IContext& context) const
    {
        return context.UserData<AdvertisementUserData>().GetImpression(type);
    }
};

/// Since the game was started, and midnight.
class ConditionAdsImpressionsDaily final : public ConditionAdsImpressions {
    DESCRIBED(ConditionAdsImpressionsDaily, ConditionAdsImpressions)
    int Count(AdsImpressionType type, const IContext& context) const override
    {
        return context.UserData<AdvertisementUserData>().GetTodayImpression(
            type, context.Service<ITimeService>().Now().date());
    }
};

class ConditionAdsLastSeen final : public Condition {
    DESCRIBED(ConditionAdsLastSeen, Condition)
    FIELD(AdsImpressionType, m_Type, eng::storedAs("It")) = AdsImpressionType::None;
    FIELD(ConditionCompare, m_Compare, eng::storedAs("Co")) = ConditionCompare::BiggerEqual;
    FIELD(eng::TimeSpan, m_Time, eng::storedAs("TS")) = eng::TimeSpan::ofMinutes(1);

    bool Holds(const IContext& context) const override
    {
        const eng::DateTime now = context.Service<ITimeService>().UtcNow();
        const eng::DateTime last = context.UserData<AdvertisementUserData>().GetImpressionTimeUTC(m_Type);
        const eng::DateTime seen = last > now ? eng::DateTime::min() : last; // the clock ran ahead then
        return Compare(m_Compare, (now - seen).ticks(), m_Time.ticks());
    }
};

class ConditionIsNoAds final : public Condition {
    DESCRIBED(ConditionIsNoAds, Condition)
    FIELD(bool, m_Active) = true;

    bool Holds(const IContext& context) const override
    {
        return (context.UserData<AdvertisementUserData>().GetEndTimeNoAdsUTC()
                   > context.Service<ITimeService>().UtcNow())
            == m_Active;
    }
};

/// The player has earned something with offers.
class ConditionIsOfferWallRewardReady final : public Condition {
    DESCRIBED(ConditionIsOfferWallRewardReady, Condition)
    FIELD(bool, m_Active) = true;

    bool Holds(const IContext& context) const override
    {
        return (context.UserData<AdvertisementUserData>().GetOfferWallOwed() > 0) == m_Active;
    }
};

class ConditionIsOfferWallReady final : public Condition {
    DESCRIBED(ConditionIsOfferWallReady, Condition)
    FIELD(OfferWallActionSettingId, m_Action);
    FIELD(bool, m_Active) = true;

    bool Holds(const IContext& context) const override
    {
        return context.Service<IAdvertisementService>().IsOfferWallAvailable(m_Action) == m_Active;
    }
};

} // namespace
} // namespace Corvane
