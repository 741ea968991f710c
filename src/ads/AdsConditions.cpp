#include "ads/AdvertisementUserData.h"
#include "ads/IAdvertisementService.h"
#include "framework/Condition.h"
#include "framework/ConditionCompare.h"
#include "userdata/time/ITimeService.h"

namespace Corvane {
namespace {

/// Asks what the player has seen.
class AdsCondition : public Condition {
    DESCRIBED(AdsCondition, Condition)
protected:
    void OnGameContexts(IContext& context) override
    {
        m_Data = &context.UserData<AdvertisementUserData>();
        m_Time = &context.Service<ITimeService>();
    }
    const AdvertisementUserData* m_Data = nullptr;
    const ITimeService* m_Time = nullptr;
};

class ConditionAdsImpressions : public AdsCondition {
    DESCRIBED(ConditionAdsImpressions, AdsCondition)
    FIELD(std::vector<AdsImpressionType>, It); // counted together
    FIELD(ConditionCompare, Co) = ConditionCompare::BiggerEqual;
    FIELD(int, C) = 1;

    bool OnIsTrue() const override
    {
        int sum = 0;
        for (const AdsImpressionType type : It)
            sum += Count(type);
        return Compare(Co, sum, C);
    }
    virtual int Count(AdsImpressionType type) const { return m_Data->GetImpression(type); }
};

/// Since the game was started, and midnight.
class ConditionAdsImpressionsDaily final : public ConditionAdsImpressions {
    DESCRIBED(ConditionAdsImpressionsDaily, ConditionAdsImpressions)
    int Count(AdsImpressionType type) const override
    {
        return m_Data->GetTodayImpression(type, m_Time->Now().date());
    }
};

class ConditionAdsLastSeen final : public AdsCondition {
    DESCRIBED(ConditionAdsLastSeen, AdsCondition)
    FIELD(AdsImpressionType, It) = AdsImpressionType::None;
    FIELD(ConditionCompare, Co) = ConditionCompare::BiggerEqual;
    FIELD(eng::TimeSpan, TS) = eng::TimeSpan::ofMinutes(1);

    bool OnIsTrue() const override
    {
        return Compare(Co, (m_Time->UtcNow() - m_Data->GetImpressionTimeUTC(It)).ticks(), TS.ticks());
    }
};

class ConditionIsNoAds final : public AdsCondition {
    DESCRIBED(ConditionIsNoAds, AdsCondition)
    FIELD(bool, m_Active) = true;

    bool OnIsTrue() const override { return (m_Data->GetEndTimeNoAdsUTC() > m_Time->UtcNow()) == m_Active; }
};

/// The player has earned something with offers.
class ConditionIsOfferWallRewardReady final : public AdsCondition {
    DESCRIBED(ConditionIsOfferWallRewardReady, AdsCondition)
    FIELD(bool, m_Active) = true;

    bool OnIsTrue() const override { return (m_Data->GetOfferWallOwed() > 0) == m_Active; }
};

/// While there is none, asking lets it load.
class ConditionIsOfferWallReady final : public Condition {
    DESCRIBED(ConditionIsOfferWallReady, Condition)
    FIELD(OfferWallActionSettingId, m_Action);
    FIELD(bool, m_Active) = true;
    IAdvertisementService* m_Ads = nullptr;

    void OnGameContexts(IContext& context) override { m_Ads = &context.Service<IAdvertisementService>(); }
    bool OnIsTrue() const override { return m_Ads->IsOfferWallAvailable(m_Action) == m_Active; }
};

} // namespace
} // namespace Corvane
