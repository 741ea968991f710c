/*
 * Runs the game's ads through one provider and an offer wall. OnStart hooks up the provider's
 * events and calls Begin, which launches RunStart; once that succeeds, m_IsReady lets loading, the
 * banner, videos and queued events through. OnSlowUpdate drives the rest: it retries a failed
 * start, refreshes the banner and updates the loaders. Show and ShowOfferWall hold a Curtain while
 * they wait, and m_Curtain, which watches it, keeps a second one from opening. What the provider
 * reports of a video comes in through OnStep, which hands it to the AdShow that Play waits for.
 */
#include "ads/AdJournal.h"
#include "ads/AdLoader.h"
#include "ads/AdShow.h"
#include "ads/AdvertisementSettings.h"
#include "ads/IAdvertisementService.h"
#include "ads/offerwall/OfferWall.h"
#include "ads/offerwall/OfferWallSettings.h"
#include "cloud/connectivity/IConnectivity.h"
#include "core/ICrashService.h"
#include "core/Lifecycle.h"
#include "device/BuilderData.h"
#include "device/IDebugService.h"
#include "device/IPerformanceService.h"
#include "device/ISoundService.h"
#include "engine/app/App.h"
#include "engine/data/Format.h"
#include "engine/tasks/Wait.h"
#include "framework/IGameState.h"
#include "framework/RegisterService.h"
#include "platform/IPlatformUtilities.h"
#include "platform/IPrivacyService.h"
#include "ui/sceneries/IInputBlockingService.h"
#include "ui/viewport/ICameraBanner.h"
#include "userdata/time/ITimeService.h"

#include <set>
#include <unordered_set>

namespace Corvane {
namespace {

/// One thing at a time, and only what the player allows. Whatever the provider does, sound and input come
/// back, and what was earned counts once. A provider that hangs is left alone until the next start.
class GameAdvertisementService final : public IAdvertisementService,
                                       public IStarteableWithContext,
                                       public ISlowUpdate,
                                       public IGameState,
                                       public UsesContext {
public:
    void OnStart(IContext& context) override
    {
        m_OfferWall.SetContext(context);
        m_Provider = &Service<IAdsProvider>();
        // The handlers are in place before Begin, so what the provider reports while it starts
        // isn't missed.
        m_Provider->Happened.add({this, &GameAdvertisementService::OnStep});
        m_Provider->Loaded.add({this, &GameAdvertisementService::OnLoaded});
        m_Provider->Paid.add({this, &GameAdvertisementService::OnPaid});
        m_Provider->Clicked.add({this, &GameAdvertisementService::OnClicked});
        m_Provider->BannerChanged.add({&Service<ICameraBanner>(), &ICameraBanner::SetBannerBottomSize});
        Service<IPrivacyService>().Changed.add({this, &GameAdvertisementService::Begin});
        Messages::Subscribe(ONLINE_STATUS_CHANGED, {this, &GameAdvertisementService::OnOnlineStatusChanged});
        // Needed before Begin: a start that succeeds goes straight on to RefreshBanner, which
        // reads it.
        m_Banner = Settings<AdvertisementCommonSetting>().DefaultBanner;
        Service<IDebugService>().AddCommand(
            {"ads", "writes down what ads do; \"ads mail\" sends it", [this](const std::string& rest) {
                 if (rest == "mail")
                     Service<IPlatformUtilities>().SendToMail("Ads", Describe() + m_Journal.Export());
                 else
                     m_Journal.Start();
             }});
        Begin();
    }
    void OnSlowUpdate(float time) override
    {
        // Comes before the early returns, so the offer wall is kept up even while the provider
        // starts or rests.
        Try("keeping offers at hand", [this] { m_OfferWall.Update(); });
        if (m_IsStarting)
            return CountSilence(time);
        // Asking at each tick does no harm: StartProvider returns until m_NextStart has passed.
        if (!m_IsReady)
            return StartProvider();
        // The right to show a banner can change without an event, as when the time without ads
        // runs out, so it's looked at again here.
        RefreshBanner();
        if (IsCovered())
            return; // some providers refuse to load while one is shown
        // A type is loaded if it's usable now and at least one place in the settings shows it.
        // Without places for interstitials, none are fetched.
        for (AdLoader& loader : m_Loaders)
            if (IsUsable(loader.Type()) && std::ranges::count(m_Places, loader.Type(), TypeOf) > 0)
                Try(loader.Type() == AdsImpressionType::RewardedVideo ? "loading RewardedVideo"
                                                                      : "loading Interstitial",
                    [&] { loader.Update(*m_Provider); });
    }
    void OnAppGamePause(bool isPaused) override
    {
        m_IsPaused = isPaused;
        TellWhetherSeen();
    }
    void OnAppGameFocus(bool hasFocus) override
    {
        m_HasFocus = hasFocus;
        TellWhetherSeen();
    }

    // --- what fills the screen

    bool IsVideoAvailable(const AdvertisementActionSettingId& action) const override
    {
        // The order matters: the later checks read through action, so it must be valid, and the
        // provider is asked last, once IsUsable has found it started. If it throws, the answer is
        // no.
        return action.IsValid() && IsTrue(action->Condition.get(), Context()) && !IsCovered()
            && IsUsable(action->Type)
            && Try("telling whether one is ready", [&] { return m_Provider->IsReady(action->Type); });
    }
    void TellOpportunity(const AdvertisementActionSettingId& action) override
    {
        m_Offered.insert(action);
        TrackAnalyticsEvent({AdEventType::RewardedAdOpportunity});
    }
    AdOnScreen GetAdOnScreen() const override
    {
        // The type turns to None when the curtain is gone, but the placement remains that of the
        // last ad.
        return {IsCovered() ? m_OnScreen.Type : AdsImpressionType::None, m_OnScreen.Placement};
    }
    eng::Task<bool> Show(AdvertisementActionSettingId action) override
    {
        if (!IsVideoAvailable(action))
            co_return false;
        // A rewarded video may be started without having been announced; then the opportunity is
        // told now, so that it comes before the view.
        if (action->Type == AdsImpressionType::RewardedVideo && !m_Offered.contains(action))
            TellOpportunity(action);
        // If the provider throws here, the show goes on with false.
        const bool leavesGame
            = Try("telling where it shows them", [this] { return m_Provider->LeavesGame(); });
        const auto show
            = std::make_shared<AdShow>(++m_LastNumber, action->Type, action->PlacementId, leavesGame);
        // Set before Play asks the provider, so a step reported from within that very call already
        // finds its show.
        m_Show = show;
        auto& data = UserData<AdvertisementUserData>();
        // Read before Cover, which counts an impression at the present time. Afterwards the old
        // time would be gone.
        const eng::DateTime lastSeen = data.GetImpressionTimeUTC(action->Type);
        // Lives as long as this coroutine, so it's lifted on each way out, be it a return or a
        // cancellation. It still lies there while ADS_SEEN_ACTION is published.
        const Curtain curtain = Cover({action->Type, action->PlacementId});
        try {
            co_await Play(show, action);
        } catch (...) { // what was earned before counts
            // A cancelled show skips everything below: no time is put back and no message goes
            // out.
            if (eng::isCancelled(std::current_exception()))
                throw;
            ReportFailure("showing " + action->PlacementId, show->Ad(), std::current_exception());
        }
        // The offer is used up, even if the show failed. The next one for this action counts as a
        // new opportunity.
        m_Offered.erase(action);
        if (!show->IsDisplayed() && !show->IsEarned())
            data.SetImpressionTime(action->Type, lastSeen); // the player can try again at once
        m_OfferWall.CheckRewards(); // some offers pay later
        // What counts is whether the reward was earned, not how the ad ended: a failure after the
        // reward still gives true.
        if (!show->IsEarned())
            co_return false;
        Messages::Publish(AdvertisementMessages::ADS_SEEN_ACTION, action);
        co_return true;
    }

    bool IsOfferWallAvailable(const OfferWallActionSettingId& action) const override
    {
        // IsUsable isn't asked: the wall depends neither on the provider's start nor on the time
        // without ads.
        return action.IsValid() && !IsCovered() && Try("telling whether there are offers", [&] {
            return m_OfferWall.IsReady(action->PlacementId);
        });
    }
    eng::Task<bool> ShowOfferWall(OfferWallActionSettingId action) override
    {
        if (!IsOfferWallAvailable(action))
            co_return false;
        // An exception from the wall goes on to the caller, and the curtain is lifted on the way.
        const Curtain curtain = Cover({AdsImpressionType::OfferWall, action->PlacementId});
        if (!co_await m_OfferWall.Show(action->PlacementId))
            co_return false;
        Messages::Publish(AdvertisementMessages::OFFERWALL_SEEN_ACTION, action);
        co_return true;
    }
    void OfferWallCheckRewards() override { m_OfferWall.CheckRewards(); }
    void RefreshOfferWallUserTags() override
    {
        Try("telling what the player is like", [this] { m_OfferWall.RefreshUserTags(); });
    }

    void ShowBanner(const AdvertisementActionSettingId& action) override
    {
        m_Banner = action;
        RefreshBanner();
    }

    // --- the time without ads

    void SetNoAds(eng::TimeSpan duration) override
    {
        auto& data = UserData<AdvertisementUserData>();
        // Adds to what is left, or to now if nothing is. With 2 hours left, 1 more hour makes 3;
        // if the time ended yesterday, it makes 1.
        data.SetTimeToNoAds(std::max(data.GetEndTimeNoAdsUTC(), UtcNow()) + duration);
        RefreshBanner();
    }
    void KeepNoAds(eng::TimeSpan duration) override
    {
        auto& data = UserData<AdvertisementUserData>();
        // Makes sure of at least this long and doesn't add up. With 2 hours left, keeping 1 hour
        // changes nothing; with 30 minutes left, it makes 1 hour.
        data.SetTimeToNoAds(std::max(data.GetEndTimeNoAdsUTC(), UtcNow() + duration));
        RefreshBanner();
    }
    void ReduceNoAds(eng::TimeSpan duration) override
    {
        if (!IsNoAdsActive())
            return;
        auto& data = UserData<AdvertisementUserData>();
        const eng::DateTime end = data.GetEndTimeNoAdsUTC() - duration;
        // An end that has been passed is stored as the earliest time. With 2 hours left, taking
        // away 3 ends the time without ads at once.
        data.SetTimeToNoAds(end > UtcNow() ? end : eng::DateTime::min());
        RefreshBanner();
    }

    // --- what advertisers hear

    void TrackAnalyticsEvent(const AdEvent& event) override
    {
        constexpr size_t MostWaiting = 128;
        // Without consent the event is dropped, not queued, so consent given later doesn't bring
        // it back.
        if (!Service<IPrivacyService>().Allows().CanSendAdvertisingAnalytics())
            return;
        // Until the provider is ready, events wait for RunStart to hand them over. When 128 wait,
        // newer ones are left out and the older ones stay.
        if (m_IsReady)
            Track(event);
        else if (m_WaitingEvents.size() < MostWaiting)
            m_WaitingEvents.push_back(event);
        else
            ReportOnce("starting before its events are too many");
    }

private:
    /// Lies over the game while others' software does: no input, no sound, and nobody else's.
    struct Curtain {
        // m_Curtain watches this pointer. A copy of the curtain that is kept somewhere would hold
        // the screen covered for as long as it lives.
        std::shared_ptr<int> Only;
        eng::Subscription Input, Silence;
    };
    Curtain Cover(AdOnScreen ad)
    {
        // Comes first because the next line moves ad away.
        CountImpression(ad.Type);
        m_OnScreen = std::move(ad);
        Curtain curtain{std::make_shared<int>(), Service<IInputBlockingService>().Block(),
            Service<ISoundService>().Silence()};
        m_Curtain = curtain.Only;
        eng::detach(Service<IPerformanceService>().CleanUpMemory(PerformanceDetails::High)); // it needs much
        return curtain;
    }
    // Nobody has to reset a flag: when the holder of the curtain ends, in whatever way, this turns
    // false by itself.
    bool IsCovered() const { return !m_Curtain.expired(); }
    std::string Describe() const // for whoever reads the journal
    {
        // The hang is asked about first, since m_IsReady stays true after one.
        return eng::format("{0}, {1} MB, of {2}\nprovider: {3}\n",
            Service<IPlatformUtilities>().GetPlatformName(), eng::App::current().memory(),
            BuilderData::GetInstance().DescribeSource(),
            m_HasHung       ? "left alone until the next start, as it hung"
                : m_IsReady ? "ready"
                            : "not ready");
    }

    eng::DateTime UtcNow() const { return Service<ITimeService>().UtcNow(); }
    bool IsNoAdsActive() const { return UserData<AdvertisementUserData>().GetEndTimeNoAdsUTC() > UtcNow(); }
    void CountImpression(AdsImpressionType type) const
    {
        // Saved at once, so the impression is on record before the ad takes over the screen.
        auto& data = UserData<AdvertisementUserData>();
        data.AddImpression(type, UtcNow(), Service<ITimeService>().Now().date());
        data.Save();
    }

    // --- the provider

    /// At the start, and whenever the player allows something else.
    void Begin()
    {
        m_Places = Context().Settings().GetAll<AdvertisementActionSetting>();
        // Outdates a RunStart that still waits: it compares its own number with this one and then
        // leaves the state alone.
        ++m_Start;
        // m_HasHung is deliberately not among these: a new answer from the player doesn't bring
        // back a provider that hung.
        m_IsReady = m_IsStarting = m_HasReportedStart = false;
        m_Reported.clear();
        m_SilentSeconds = 0;
        m_NextStart = 0;
        m_StartRest = ShortestRest;
        // As m_IsReady is false now, this hides a banner from before the new answer. On the first
        // call none is shown, so the provider isn't touched before its start.
        RefreshBanner();
        m_OfferWall.Reconnect();
        // Events gathered under an earlier consent mustn't reach the provider once that consent is
        // withdrawn.
        if (!Service<IPrivacyService>().Allows().CanSendAdvertisingAnalytics())
            m_WaitingEvents.clear();
        StartProvider();
    }
    void StartProvider()
    {
        if (!Service<IPrivacyService>().Allows().CanRequestAds() || m_HasHung || m_IsStarting
            || eng::sinceStart() < m_NextStart)
            return;
        // Set before the task is launched, because RunStart clears it and could finish before
        // detach returns.
        m_IsStarting = true;
        eng::detach(RunStart(m_Start));
    }
    AdsAudience GetAudience() const
    {
        const auto& privacy = Service<IPrivacyService>();
        // Being a child outweighs consent: a child for whom consent is given still counts as
        // Children.
        return privacy.IsChild()            ? AdsAudience::Children
            : privacy.Allows().HasConsent() ? AdsAudience::KnownPlayer
                                            : AdsAudience::Anybody;
    }
    eng::Task<> RunStart(int start)
    {
        constexpr double LongestRest = 3600;
        m_Journal.Write("start " + std::to_string(start));
        bool isReady = false;
        std::exception_ptr failure;
        try {
            isReady = co_await m_Provider->Start(GetAudience());
        } catch (...) {
            failure = std::current_exception();
            if (eng::isCancelled(failure))
                throw;
        }
        m_Journal.Write("start " + std::to_string(start) + (isReady ? " succeeds" : " fails"));
        // If the player answers while start 1 is pending, m_Start becomes 2. The result of start 1
        // is then written to the journal and otherwise ignored, as start 2 owns the flags.
        if (start != m_Start)
            co_return; // the player has answered anew
        m_IsStarting = false;
        if (!isReady) {
            // The rest doubles with each failure: 30 seconds, 60, 120 and so on to 1920, then
            // 3600, as 3840 is over the limit. Begin and a returning connection set it back to 30.
            m_NextStart = eng::sinceStart() + m_StartRest;
            m_StartRest = std::min(2 * m_StartRest, LongestRest);
            co_return ReportStart("starting ads", failure);
        }
        // Must be true before the lines below: the loaders are usable only then, and new events go
        // straight to the provider instead of into the queue being emptied.
        m_IsReady = true;
        for (AdLoader& loader : m_Loaders)
            loader.Reset();
        for (const AdEvent& event : std::exchange(m_WaitingEvents, {}))
            Track(event);
        // Loading and the banner begin now and not at the next tick. No time has passed, hence 0.
        OnSlowUpdate(0);
    }
    /// Its answer counts whenever it comes. But somebody should know that it takes so long.
    void CountSilence(float time)
    {
        constexpr float Patience = 120; // seconds that the player sees
        // Time in the background isn't held against the provider, which may be suspended along
        // with the game.
        if (IsSeen())
            m_SilentSeconds += time;
        if (m_SilentSeconds >= Patience)
            ReportStart("answering whether ads can start");
    }
    void ReportStart(const std::string& what, const std::exception_ptr& cause = nullptr)
    {
        // One report for each Begin, whichever comes first: a long silence or a failure. Retries
        // that fail later add none.
        if (!std::exchange(m_HasReportedStart, true))
            ReportFailure(what, {}, cause);
    }
    void Track(const AdEvent& event) const
    {
        Try("hearing of " + eng::nameOf(event.Type), [&] { m_Provider->Track(event); });
    }

    bool IsUsable(AdsImpressionType type) const
    {
        // Everything but rewarded videos also stops while the time without ads runs. Both loading
        // and showing ask here, so the rules hold for both.
        return m_IsReady && !m_HasHung && Service<IPrivacyService>().Allows().CanRequestAds()
            && Settings<AdvertisementCommonSetting>().IsEnabled(type)
            && (type == AdsImpressionType::RewardedVideo || !IsNoAdsActive()); // players choose those
    }
    static AdsImpressionType TypeOf(const AdvertisementActionSetting* place) { return place->Type; }
    void OnLoaded(AdsImpressionType type, AdsLoad result, const AdInfo& ad)
    {
        m_Journal.Write("load of " + eng::nameOf(type) + ": " + eng::nameOf(result));
        // The index must match the order in which m_Loaders is built: interstitials first,
        // rewarded videos second.
        m_Loaders[type == AdsImpressionType::RewardedVideo ? 1 : 0].TakeResult(result);
        // Failing to load without a connection is expected. It's reported only if the device
        // itself is online.
        if (result == AdsLoad::Broken || (result == AdsLoad::Offline && Service<IConnectivity>().IsOnline()))
            ReportFailure("loading " + eng::nameOf(type), ad);
    }
    /// Others' software may throw: that means no, and the game goes on.
    template <class Call> bool Try(std::string_view what, const Call& call) const
    {
        try {
            // A call that returns nothing counts as a yes if it doesn't throw; otherwise its own
            // answer is passed on.
            if constexpr (std::is_void_v<std::invoke_result_t<Call>>) {
                call();
                return true;
            } else {
                return call();
            }
        } catch (...) {
            ReportOnce(std::string(what), std::current_exception());
            return false;
        }
    }
    /// Each time that the provider starts: some things are asked every second.
    void ReportOnce(const std::string& what, const std::exception_ptr& cause = nullptr) const
    {
        // The text itself is the key, so it should stay the same from call to call. With a
        // changing number in it, each call would be reported.
        if (m_Reported.insert(what).second)
            ReportFailure(what, {}, cause);
    }
    void ReportFailure(
        std::string what, const AdInfo& ad = {}, const std::exception_ptr& cause = nullptr) const
    {
        // With network N and reason "timeout", "showing shop" becomes "showing shop, network N:
        // timeout". Empty parts are left out, and a long reason is cut.
        constexpr size_t LongestReason = 256; // characters
        if (!ad.Network.empty())
            what += ", network " + ad.Network;
        if (!ad.Unit.empty())
            what += ", unit " + ad.Unit;
        if (!ad.Creative.empty())
            what += ", creative " + ad.Creative;
        if (!ad.Reason.empty())
            what += ": " + ad.Reason.substr(0, LongestReason);
        m_Journal.Write("failure of " + what);
        m_Journal.KeepFailure();
        Service<ICrashService>().LogException(FailureOf("the provider of ads failed at " + what, cause));
    }

    void OnOnlineStatusChanged(OnlineStatus status)
    {
        if (status != OnlineStatus::Online)
            return;
        for (AdLoader& loader : m_Loaders)
            loader.EndRest();
        // A start under way is left to finish; a second one would only compete with it.
        if (m_IsReady || m_IsStarting)
            return;
        m_NextStart = 0; // it failed for want of a net
        m_StartRest = ShortestRest;
        StartProvider();
    }

    // --- one ad

    eng::Task<> Play(std::shared_ptr<AdShow> show, AdvertisementActionSettingId action)
    {
        const eng::CancelToken life = eng::life(lifeMark());
        m_Journal.Write("show " + std::to_string(show->Number()) + ": asked for at " + action->PlacementId);
        m_Provider->Show(show->Number(), action->Type, action->PlacementId);
        // Also ends if the show is over without having been displayed. Then ad_display is skipped
        // and the second wait returns with ad_display_failed to tell.
        co_await eng::until([&] { return show->IsDisplayed() || show->IsOver(); }, life);
        if (show->IsDisplayed())
            Tell(show->Describe("ad_display"));
        co_await eng::until([&] { return show->IsOver(); }, life);
        Tell(show->IsHidden() ? show->DescribeEnd() : show->Describe("ad_display_failed"));
        if (show->HasFailed())
            ReportFailure("showing " + action->PlacementId, show->Ad());
        if (!show->HasHung())
            co_return;
        // Set before Close, which may throw: Show would catch that, and the provider must be out
        // of use by then.
        m_HasHung = true;
        m_Provider->Close();
        ReportFailure("ending " + action->PlacementId, show->Ad());
    }
    void Tell(const AnalyticEvent& event) const
    {
        Service<IAnalyticService>().LogEvent(AnalyticModuleType::Game, event);
    }
    void OnStep(int number, AdsStep step, const AdInfo& ad)
    {
        m_Journal.Write(
            "show " + std::to_string(number) + ": " + eng::nameOf(step) + " " + ad.Network + " " + ad.Reason);
        // A late step of an earlier show carries another number, and m_Show is empty once nobody
        // waits. Either way the step is written down but changes nothing.
        if (const std::shared_ptr<AdShow> show = m_Show.lock(); show && show->Number() == number)
            show->Take(step, ad); // else it's long over
    }
    bool IsSeen() const { return m_HasFocus && !m_IsPaused; } // the game, by the player
    void TellWhetherSeen()
    {
        // Pause and focus arrive separately, so both handlers come here and the show hears the
        // combined answer: a game that regains focus while still paused isn't seen.
        const std::shared_ptr<AdShow> show = m_Show.lock();
        if (!show)
            return;
        m_Journal.Write("show " + std::to_string(show->Number()) + ": the player "
            + (IsSeen() ? "looks at the game" : "is elsewhere"));
        show->SetForeground(IsSeen());
    }
    void OnClicked() { TrackAnalyticsEvent({AdEventType::AdClicked}); }
    void OnPaid(const AdRevenue& revenue)
    {
        TrackAnalyticsEvent({AdEventType::AdView});
        // A negative amount stands for an unknown one. It's sent as 0 with the precision "error",
        // so it doesn't lower the sums.
        const bool isKnown = revenue.Dollars >= 0;
        const auto named
            = [](const std::string& text, const char* without) { return text.empty() ? without : text; };
        Service<IAnalyticService>().LogEvent(AnalyticModuleType::GameAndMMP,
            {"ad_impression",
                {{"ad_platform", revenue.Platform}, {"ad_source", named(revenue.Ad.Network, "No ad_network")},
                    {"ad_format", eng::nameOf(revenue.Type)}, {"ad_unit_name", revenue.Ad.Unit},
                    {"currency", "USD"}, {"value", isKnown ? revenue.Dollars : 0},
                    {"ad_revenue_precision", isKnown ? revenue.Precision : "error"},
                    {"ad_placement", named(revenue.Placement, "No placement")}}});
    }

    // --- the banner

    void RefreshBanner()
    {
        const bool isWanted = m_Banner.IsValid(Report::Silent) && IsUsable(AdsImpressionType::Banner);
        const std::string placement = isWanted ? m_Banner->PlacementId : "";
        // Lets only changes through, so calling this at each tick neither counts an impression
        // again nor bothers the provider. The new placement is remembered before the provider is
        // called; if that throws, the call isn't repeated until the wanted placement changes.
        if (std::exchange(m_ShownBanner, placement) == placement)
            return;
        if (isWanted)
            CountImpression(AdsImpressionType::Banner);
        Try("showing or hiding the banner", [&] {
            if (isWanted)
                m_Provider->ShowBanner(placement);
            else
                m_Provider->HideBanner();
        });
    }

    IAdsProvider* m_Provider = nullptr;
    OfferWall m_OfferWall;
    mutable AdJournal m_Journal;
    mutable std::set<std::string> m_Reported; // what has failed since the provider was to start

    std::vector<AdvertisementActionSetting*> m_Places; // where the game shows something
    int m_Start = 0; // counts what the player has answered; only the last answer matters
    static constexpr double ShortestRest = 30; // real seconds after a failed start
    double m_NextStart = 0, m_StartRest = ShortestRest;
    // Goes on adding up over retries; Begin sets it back to 0.
    float m_SilentSeconds = 0; // since the provider was asked to start
    bool m_IsStarting = false, m_HasReportedStart = false, m_IsReady = false, m_HasHung = false;
    AdLoader m_Loaders[2]{
        AdLoader(AdsImpressionType::Interstitial), AdLoader(AdsImpressionType::RewardedVideo)};
    std::vector<AdEvent> m_WaitingEvents; // for the provider

    std::weak_ptr<int> m_Curtain;
    AdOnScreen m_OnScreen; // the last one
    std::weak_ptr<AdShow> m_Show; // lives with the wait for its end
    // Raised before use, so the first show is number 1.
    int m_LastNumber = 0;
    std::unordered_set<AdvertisementActionSettingId>
        m_Offered; // that the player was told of, and not taken up
    bool m_IsPaused = false, m_HasFocus = true;

    AdvertisementActionSettingId m_Banner; // may be empty
    std::string m_ShownBanner; // its placement
};

// The class can't be named outside its unnamed namespace; others reach it through its interfaces
// and this registration.
const RegisterService<GameAdvertisementService> Registered;

} // namespace
} // namespace Corvane
