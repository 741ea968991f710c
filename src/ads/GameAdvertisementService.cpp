#include "ads/AdvertisementSettings.h"
#include "ads/IAdsProvider.h"
#include "ads/IAdvertisementService.h"
#include "ads/OfferWallActionSetting.h"
#include "core/ICrashService.h"
#include "core/Lifecycle.h"
#include "device/ISoundService.h"
#include "engine/tasks/Wait.h"
#include "framework/RegisterService.h"
#include "framework/UsesContext.h"
#include "platform/IAnalyticService.h"
#include "platform/IPrivacyService.h"
#include "ui/sceneries/IInputBlockingService.h"
#include "userdata/time/ITimeService.h"

namespace Corvane {
namespace {

// Real seconds that a provider gets.
constexpr double DisplayPatience = 10;
constexpr double LongestAd = 300;
constexpr double RewardPatience = 0.5; // after the end

double Now()
{
    return eng::Time::current().seconds(eng::Clock::Real);
}

/// One thing at a time, and only what the player allows. Whatever the provider does, sound and input come
/// back, and what was earned counts once.
class GameAdvertisementService final : public IAdvertisementService,
                                       public IStarteableWithContext,
                                       public UsesContext {
public:
    void OnStart(IContext& context) override
    {
        SetContext(context);
        m_Provider = &Service<IAdsProvider>();
        m_Steps = m_Provider->Happened.subscribe({this, &GameAdvertisementService::OnStep});
        m_Answers = Service<IPrivacyService>().Changed.subscribe({this, &GameAdvertisementService::Begin});
        Begin();
    }

    bool IsVideoAvailable(const AdvertisementActionSettingId& action) override
    {
        return action.IsValid() && IsTrue(action->Condition.get(), Context()) && IsAvailable(action->Type);
    }
    eng::Task<bool> Show(AdvertisementActionSettingId action) override
    {
        if (!IsVideoAvailable(action) || !co_await Play(action->Type, action->PlacementId))
            co_return false;
        Messages::Publish(AdvertisementMessages::ADS_SEEN_ACTION, action);
        co_return true;
    }

    bool IsOfferWallAvailable(const OfferWallActionSettingId& action) override
    {
        return action.IsValid() && IsAvailable(AdsImpressionType::OfferWall);
    }
    eng::Task<bool> ShowOfferWall(OfferWallActionSettingId action) override
    {
        co_return IsOfferWallAvailable(action)
            && co_await Play(AdsImpressionType::OfferWall, action->PlacementId);
    }

    void SetNoAds(eng::TimeSpan duration) override
    {
        auto& data = UserData<AdvertisementUserData>();
        data.SetTimeToNoAds(std::max(data.GetEndTimeNoAdsUTC(), UtcNow()) + duration);
    }
    void ReduceNoAds(eng::TimeSpan duration) override
    {
        if (!IsNoAdsActive())
            return;
        auto& data = UserData<AdvertisementUserData>();
        const eng::DateTime end = data.GetEndTimeNoAdsUTC() - duration;
        data.SetTimeToNoAds(end > UtcNow() ? end : eng::DateTime::min());
    }

private:
    struct Ad {
        int Number = 0;
        bool IsDisplayed = false, IsRewarded = false, IsHidden = false, HasFailed = false;
        bool IsOver() const { return IsHidden || HasFailed; }
    };

    eng::DateTime UtcNow() const { return Service<ITimeService>().UtcNow(); }
    bool IsNoAdsActive() const { return UserData<AdvertisementUserData>().GetEndTimeNoAdsUTC() > UtcNow(); }

    void Begin()
    {
        const Permissions& allows = Service<IPrivacyService>().Allows();
        if (!allows.CanRequestAds())
            return;
        m_Provider->Start(allows.HasConsent());
        m_Provider->Load(AdsImpressionType::RewardedVideo); // it takes its time
    }

    bool IsAvailable(AdsImpressionType type)
    {
        const Permissions& allows = Service<IPrivacyService>().Allows();
        const bool isOfferWall = type == AdsImpressionType::OfferWall;
        if (!m_Ad.expired() || !(isOfferWall ? allows.CanRequestOfferWall() : allows.CanRequestAds())
            || (type == AdsImpressionType::Interstitial && IsNoAdsActive()))
            return false;
        if (m_Provider->IsReady(type))
            return true;
        m_Provider->Load(type);
        return false;
    }

    void OnStep(int number, AdsStep step)
    {
        const std::shared_ptr<Ad> ad = m_Ad.lock();
        if (!ad || ad->Number != number)
            return; // of one that is long over
        bool* const steps[] = {&ad->IsDisplayed, &ad->IsRewarded, &ad->IsHidden, &ad->HasFailed};
        *steps[static_cast<size_t>(step)] = true;
    }

    /// Whether the player has seen what there was to see.
    eng::Task<bool> Play(AdsImpressionType type, std::string placement)
    {
        const auto ad = std::make_shared<Ad>(++m_LastNumber);
        m_Ad = ad;
        const eng::Subscription input = Service<IInputBlockingService>().Block();
        const eng::Subscription silence = Service<ISoundService>().Silence();
        auto& data = UserData<AdvertisementUserData>();
        data.AddImpression(type, UtcNow(), Service<ITimeService>().Now().date());
        data.Save();
        try {
            m_Provider->Show(ad->Number, type, placement);
            co_await Watch(ad, type, placement);
            if (!ad->IsOver())
                m_Provider->Close();
            m_Provider->Load(type);
        } catch (...) {
            if (eng::isCancelled(std::current_exception()))
                throw;
            Service<ICrashService>().LogException(std::current_exception(),
                ExceptionBehaviour::ThrowExceptionInEditorOthersJustSendLog, "showing " + placement);
        }
        co_return ad->IsRewarded || (type == AdsImpressionType::Interstitial && ad->IsHidden);
    }

    eng::Task<> Watch(std::shared_ptr<Ad> ad, AdsImpressionType type, std::string placement)
    {
        const eng::CancelToken life = eng::life(lifeMark());
        const double start = Now();
        co_await eng::until(
            [&] { return ad->IsDisplayed || ad->IsOver() || Now() > start + DisplayPatience; }, life);
        if (!ad->IsDisplayed) {
            Report("ad_display_failed", type, placement);
            co_return;
        }
        Report("ad_display", type, placement);
        co_await eng::until([&] { return ad->IsOver() || Now() > start + LongestAd; }, life);
        const double end = Now();
        co_await eng::until(
            [&] {
                return ad->IsRewarded || type == AdsImpressionType::Interstitial || !ad->IsHidden
                    || Now() > end + RewardPatience;
            },
            life);
        Report("ad_hidden", type, placement,
            {{"ad_duration_ms", static_cast<int64_t>((end - start) * 1000)},
                {"rewarded", int64_t(ad->IsRewarded)}});
    }

    void Report(std::string name, AdsImpressionType type, const std::string& placement,
        decltype(AnalyticEvent::Parameters) more = {}) const
    {
        AnalyticEvent event{
            std::move(name), {{"ad_format", std::string(eng::nameOf(type))}, {"ad_placement", placement}}};
        event.Parameters.insert(event.Parameters.end(), more.begin(), more.end());
        Service<IAnalyticService>().LogEvent(AnalyticModuleType::Game, event);
    }

    IAdsProvider* m_Provider = nullptr;
    eng::Subscription m_Steps, m_Answers;
    std::weak_ptr<Ad> m_Ad; // what is shown now; it lives with the wait for its end
    int m_LastNumber = 0;
};

const RegisterService<GameAdvertisementService> Registered;

} // namespace
} // namespace Corvane
