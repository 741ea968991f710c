/*
 * Tests the advertisement service against a simulated provider and offer wall, whose Fault makes
 * them fail in a chosen way. Viewer sets up a game with the player's consent and a video to load;
 * a test then picks a fault, calls Show and lets End move time on until the task is done. When the
 * fault is set decides what breaks: given to the constructor it hits starting and loading, set
 * later it hits asking and showing.
 */
#include "Reports.h"
#include "TestGame.h"
#include "ads/AdShow.h"
#include "ads/AdvertisementSettings.h"
#include "ads/IAdvertisementService.h"
#include "ads/offerwall/OfferWallSettings.h"
#include "ads/privacy/ConsentForm.h"
#include "cloud/connectivity/IConnectivity.h"
#include "desktop/ads/SimulatedAds.h"
#include "desktop/ads/SimulatedOfferWall.h"
#include "engine/audio/Audio.h"
#include "engine/data/DescribedJson.h"
#include "engine/data/Preferences.h"
#include "platform/IPrivacyService.h"
#include "ui/sceneries/IInputBlockingService.h"
#include "ui/viewport/ViewportService.h"
#include "userdata/time/ITimeService.h"

namespace Corvane {
namespace {

/// A game whose player may watch videos.
struct Viewer {
    // The fault comes before the consent, because consent is what starts the provider and its
    // loading. Members are made before this body runs, so the video is already among the settings
    // by then. The four seconds at the end let it load, so that a test can ask for it straight
    // away.
    explicit Viewer(AdsFault fault = AdsFault::None, const ConsentForm::Answer& answer = {true, true})
    {
        provider = &dynamic_cast<SimulatedAds&>(game.Service<IAdsProvider>());
        provider->Fault = fault;
        ads = &game.Service<IAdvertisementService>();
        Allow(answer);
        Messages::Subscribe(AdvertisementMessages::ADS_SEEN_ACTION, {this, &Viewer::OnSeen});
        game.Advance(4);
    }
    // The answer is kept first, then the privacy service reads it, and only then do listeners hear
    // of a change. Told earlier, they could act on the old answer.
    void Allow(const ConsentForm::Answer& answer)
    {
        ConsentForm::Keep(answer);
        game.Run(game.Service<IPrivacyService>().ResolveStartupAsync(game.Context));
        game.Service<IPrivacyService>().Changed.tell();
    }
    void Forget() // what he has answered
    {
        eng::Preferences::current().removeAll();
        game.Run(game.Service<IPrivacyService>().ResolveStartupAsync(game.Context));
        game.Service<IPrivacyService>().Changed.tell();
    }
    void OnSeen(const AdvertisementActionSettingId&) { ++Seen; }
    /// How much advertisers hear meanwhile.
    int CountEvents(const std::function<void()>& play)
    {
        int count = 0;
        // Events are counted by the lines they leave in the log. The earlier listener goes back
        // before the return, because this one refers to a local count.
        const auto before = eng::setLogListener(
            [&](eng::LogLevel, const std::string& text) { count += text.starts_with("advertisers hear: "); });
        play();
        eng::setLogListener(before);
        return count;
    }
    AdvertisementActionSettingId Make(const char* name, AdsImpressionType type)
    {
        auto& action = game.Add<AdvertisementActionSetting>(name);
        action.Type = type;
        action.PlacementId = name;
        return AdvertisementActionSettingId(action);
    }
    /// Waits as long as it takes.
    bool End(const eng::Task<bool>& watching)
    {
        // The limit ends this loop even if a task hangs. It has to stay above the time after which
        // the service gives up on a video, which AreNotGivenUpForAComputerThatSlept puts between
        // about 200 and 311 seconds.
        for (int seconds = 0; seconds < 400 && watching.pending(); ++seconds)
            game.Advance(1);
        return game.Run(watching);
    }

    // Stands before the video, whose initialiser calls Make and needs the game.
    TestGame game;
    const AdvertisementActionSettingId video = Make("Video", AdsImpressionType::RewardedVideo);
    SimulatedAds* provider;
    IAdvertisementService* ads;
    int Seen = 0;
};

TEST(Advertisements, GiveSoundAndInputBackWhateverTheProviderDoes)
{
    struct Case {
        AdsFault Fault;
        // Pays is compared with both the result of the task and the number of rewards told, so a
        // second reward for one view would show. IsAskedAgain tells whether videos are offered
        // once the fault is gone.
        bool Pays, IsAskedAgain;
    };
    // A provider that hangs, by not opening or not ending, isn't asked again, while one that fails
    // outright gets another chance. A late or doubled reward counts as one.
    const Case cases[] = {{AdsFault::None, true, true}, {AdsFault::Throws, false, true},
        {AdsFault::NeverOpens, false, false}, {AdsFault::FailsToOpen, false, true},
        {AdsFault::BreaksOff, false, true}, {AdsFault::NeverEnds, false, false},
        {AdsFault::NeverPays, false, true}, {AdsFault::PaysTwice, true, true},
        {AdsFault::PaysLate, true, true}};
    for (const Case& c : cases) {
        SCOPED_TRACE(eng::nameOf(c.Fault));
        Viewer viewer;
        ASSERT_TRUE(viewer.ads->IsVideoAvailable(viewer.video));
        viewer.provider->Fault = c.Fault;
        const eng::Task<bool> seen = viewer.ads->Show(viewer.video);
        // With Throws the show may be over by the time Show returns, so there is no hold on sound
        // and input to look for. With the other faults the hold has to be there before any time
        // passes.
        if (c.Fault != AdsFault::Throws) {
            EXPECT_TRUE(eng::Audio::current().isPaused());
            EXPECT_TRUE(viewer.game.Service<IInputBlockingService>().IsInputBlocked());
            EXPECT_FALSE(viewer.ads->IsVideoAvailable(viewer.video)) << "one at a time";
        }
        EXPECT_EQ(viewer.End(seen), c.Pays);
        EXPECT_EQ(viewer.Seen, c.Pays);
        viewer.provider->Fault = AdsFault::None;
        viewer.game.Advance(5); // the next one loads
        EXPECT_FALSE(eng::Audio::current().isPaused());
        EXPECT_FALSE(viewer.game.Service<IInputBlockingService>().IsInputBlocked());
        EXPECT_EQ(viewer.ads->IsVideoAvailable(viewer.video), c.IsAskedAgain);
    }
}

/// Some providers never tell that they show anything.
TEST(Advertisements, GoOnOnceTheyHavePaid)
{
    eng::Engine engine({});
    AdShow show(1, AdsImpressionType::RewardedVideo, "Video", false);
    // The reward arrives with no step for opening before it. It shows that the video runs, so in
    // the next 30 seconds the show must not be ended for having failed to open.
    show.Take(AdsStep::Rewarded, {});
    for (int second = 0; second < 30; ++second) {
        engine.advance(1);
        EXPECT_FALSE(show.IsOver());
    }
}

TEST(Advertisements, TellWhyTheyFail)
{
    for (const AdsFault fault : {AdsFault::FailsToOpen, AdsFault::BreaksOff, AdsFault::NeverEnds}) {
        SCOPED_TRACE(eng::nameOf(fault));
        Viewer viewer;
        const Reports reports;
        viewer.provider->Fault = fault;
        viewer.End(viewer.ads->Show(viewer.video));
        EXPECT_TRUE(
            reports.tell("Video, network nobody, unit simulated, creative countdown: " + eng::nameOf(fault)));
    }
}

/// Buttons ask each second, and others may ask more often.
TEST(Advertisements, AreNotOfferedByAProviderThatThrowsWhenAsked)
{
    Viewer viewer;
    int reports = 0;
    const auto before = eng::setLogListener([&](eng::LogLevel, const std::string& text) {
        reports += text.find("failed at telling whether one is ready") != std::string::npos;
    });
    viewer.provider->Fault = AdsFault::ThrowsWhenAsked;
    // Five questions and then a Show run into the same failure, yet just one report may come of
    // it, or buttons would flood the log.
    for (int second = 0; second < 5; ++second) {
        EXPECT_FALSE(viewer.ads->IsVideoAvailable(viewer.video));
        viewer.game.Advance(1);
    }
    EXPECT_FALSE(viewer.End(viewer.ads->Show(viewer.video)));
    eng::setLogListener(before);
    EXPECT_EQ(reports, 1);
    EXPECT_FALSE(eng::Audio::current().isPaused());
    // No time passes before the next question: the loaded video is still there, and the failures
    // didn't make the service give the provider up.
    viewer.provider->Fault = AdsFault::None;
    EXPECT_TRUE(viewer.ads->IsVideoAvailable(viewer.video));
}

/// Nobody could end it meanwhile, so nobody is to blame.
TEST(Advertisements, AreNotGivenUpForAComputerThatSlept)
{
    Viewer viewer(AdsFault::None);
    viewer.provider->Fault = AdsFault::NeverEnds;
    const eng::Task<bool> seen = viewer.ads->Show(viewer.video);
    viewer.game.Advance(1);
    EXPECT_EQ(viewer.ads->GetAdOnScreen().Placement, "Video");
    EXPECT_FALSE(viewer.game.Service<IPrivacyService>().CanShowPrivacyOptions()) << "it lies above all";
    // One step of an hour stands for the sleep. Were it counted as watching, the show would be
    // given up at once, but it is still pending 200 seconds later and ends within the next 110.
    viewer.game.Engine.advance(3600);
    viewer.game.Advance(200);
    EXPECT_TRUE(seen.pending());
    viewer.game.Advance(110);
    EXPECT_FALSE(seen.pending());
    EXPECT_EQ(viewer.ads->GetAdOnScreen().Type, AdsImpressionType::None);
}

TEST(Advertisements, TellOfEachOffer)
{
    Viewer viewer;
    EXPECT_EQ(viewer.CountEvents([&] {
        viewer.ads->TellOpportunity(viewer.video);
        viewer.ads->TellOpportunity(viewer.video); // its screen was opened again
    }),
        2);
    const int watched = viewer.CountEvents([&] { viewer.End(viewer.ads->Show(viewer.video)); });
    EXPECT_EQ(watched, 1) << "only the view: the offer is known";
}

TEST(Advertisements, TellOfAnOfferWhoseButtonNobodySaw)
{
    Viewer viewer;
    viewer.ads->TellOpportunity({}); // of another one
    // The offer told before was for another placement, so Show has to add the missing one to the
    // view: two events.
    EXPECT_EQ(viewer.CountEvents([&] { viewer.End(viewer.ads->Show(viewer.video)); }), 2);
}

TEST(Advertisements, ShowTheBannerThatTheDataName)
{
    TestGame game;
    auto& action = game.Add<AdvertisementActionSetting>("Below");
    action.Type = AdsImpressionType::Banner;
    action.PlacementId = "below";
    // Set before the consent is given, as that starts the ads. This is why the test does without
    // Viewer, which gives consent in its constructor. Nothing here calls ShowBanner, so a lower
    // viewport shows that the service did it by itself.
    game.Settings<AdvertisementCommonSetting>().DefaultBanner = AdvertisementActionSettingId(action);
    const auto& viewport = game.Service<ViewportService>();
    const float whole = viewport.State().Pixels.height;
    ConsentForm::Keep({true, true});
    game.Run(game.Service<IPrivacyService>().ResolveStartupAsync(game.Context));
    game.Service<IPrivacyService>().Changed.tell();
    game.Advance(2);
    EXPECT_LT(viewport.State().Pixels.height, whole);
}

TEST(Advertisements, WaitForAProviderThatDoesNotStartOrLoad)
{
    for (const AdsFault fault :
        {AdsFault::NeverStarts, AdsFault::RefusesToStart, AdsFault::NeverLoads, AdsFault::FailsToLoad}) {
        SCOPED_TRACE(eng::nameOf(fault));
        Viewer viewer(fault);
        viewer.game.Advance(20);
        EXPECT_FALSE(viewer.ads->IsVideoAvailable(viewer.video));
        EXPECT_FALSE(viewer.End(viewer.ads->Show(viewer.video)));
        viewer.provider->Fault = AdsFault::None;
        // 31 seconds outlast the half minute of rest between two attempts, and 3 more let the
        // video load.
        viewer.game.Advance(31);
        viewer.game.Advance(3);
        EXPECT_TRUE(viewer.ads->IsVideoAvailable(viewer.video));
    }
}

TEST(Advertisements, AreThereSoonAfterTheConnectionIsBack)
{
    Viewer viewer(AdsFault::FailsToLoad);
    viewer.game.Advance(120); // by now it rests for half a minute
    viewer.provider->Fault = AdsFault::None;
    // Going offline must not bring the video, though loading would work by now. Coming back online
    // cuts the rest short: 4 seconds are far less than half a minute.
    Messages::Publish(ONLINE_STATUS_CHANGED, OnlineStatus::Offline);
    viewer.game.Advance(4);
    EXPECT_FALSE(viewer.ads->IsVideoAvailable(viewer.video));
    Messages::Publish(ONLINE_STATUS_CHANGED, OnlineStatus::Online);
    viewer.game.Advance(4);
    EXPECT_TRUE(viewer.ads->IsVideoAvailable(viewer.video));
}

TEST(Advertisements, AskNobodyUnlessThePlayerAllowsIt)
{
    Viewer viewer(AdsFault::None, {});
    auto& settings = viewer.game.Add<OfferWallActionSetting>("Offers");
    const OfferWallActionSettingId offers(settings);
    struct Case {
        std::optional<ConsentForm::Answer> Answer;
        bool HasVideos, IsPersonal;
    };
    // Even a refusal allows videos, but only two yeses make them personal; no answer at all allows
    // none. The rows run on one viewer, so each also tests a change of mind, and the last has to
    // undo an earlier answer.
    const Case cases[]
        = {{ConsentForm::Answer{false, false}, true, false}, {ConsentForm::Answer{true, true}, true, true},
            {ConsentForm::Answer{true, false}, true, false}, {{}, false, false}};
    for (const Case& c : cases) {
        if (c.Answer)
            viewer.Allow(*c.Answer);
        else
            viewer.Forget();
        viewer.game.Advance(4);
        EXPECT_EQ(viewer.ads->IsVideoAvailable(viewer.video), c.HasVideos) << "no answer means no";
        EXPECT_EQ(viewer.game.Run(viewer.ads->Show(viewer.video)), c.HasVideos);
        // The audience counts only where videos are allowed, since without consent the provider
        // may still hold the one it had.
        EXPECT_EQ(viewer.provider->Audience() == AdsAudience::KnownPlayer && c.HasVideos, c.IsPersonal);
        viewer.game.Advance(2);
        EXPECT_EQ(viewer.ads->IsOfferWallAvailable(offers), c.IsPersonal) << "offers need to know the player";
        EXPECT_EQ(viewer.CountEvents([&] { viewer.ads->TrackAnalyticsEvent({AdEventType::UseProp}); }),
            c.IsPersonal);
    }
}

TEST(Advertisements, KeepTheTimeWithoutAds)
{
    Viewer viewer;
    const AdvertisementActionSettingId between = viewer.Make("Between", AdsImpressionType::Interstitial);
    viewer.Allow({true, true}); // the provider starts anew, for all that the settings name
    for (int battle = 0; battle < 2; ++battle) {
        viewer.game.Advance(3); // the next one loads by itself
        EXPECT_TRUE(viewer.End(viewer.ads->Show(between)));
    }
    const auto& data = viewer.game.UserData<AdvertisementUserData>();
    EXPECT_EQ(data.GetImpression(AdsImpressionType::Interstitial), 2);
    const auto& viewport = viewer.game.Service<ViewportService>();
    const float whole = viewport.State().Pixels.height;
    viewer.ads->ShowBanner(viewer.Make("Below", AdsImpressionType::Banner));
    EXPECT_LT(viewport.State().Pixels.height, whole);

    const auto left = [&] {
        return (data.GetEndTimeNoAdsUTC() - viewer.game.Service<ITimeService>().UtcNow()).totalHours();
    };
    // SetNoAds adds to what is left, 2 + 24 = 26 hours, while KeepNoAds just makes sure of a
    // minimum, so its 24 change nothing.
    viewer.ads->SetNoAds(eng::TimeSpan::ofHours(2));
    viewer.ads->SetNoAds(eng::TimeSpan::ofHours(24));
    EXPECT_NEAR(left(), 26, 0.01);
    viewer.ads->KeepNoAds(eng::TimeSpan::ofHours(24));
    EXPECT_NEAR(left(), 26, 0.01) << "it is longer already";
    // The banner has to go at once, before any time passes.
    EXPECT_EQ(viewport.State().Pixels.height, whole);
    viewer.game.Advance(2);
    EXPECT_FALSE(viewer.ads->IsVideoAvailable(between));
    EXPECT_TRUE(viewer.ads->IsVideoAvailable(viewer.video)) << "players choose these";
    // 27 hours are more than the 26 left, so the time without ads is over, and both the
    // interstitial and the banner come back.
    viewer.ads->ReduceNoAds(eng::TimeSpan::ofHours(27));
    viewer.game.Advance(3);
    EXPECT_TRUE(viewer.ads->IsVideoAvailable(between));
    EXPECT_LT(viewport.State().Pixels.height, whole);
}

/// What was earned becomes the player's once, whatever fails on the way.
TEST(Advertisements, PayForOffersOnce)
{
    struct Case {
        OfferWallFault Fault;
        int Owed, OwedLater; // once all works again
    };
    // A visit earns ten. With a fault nothing is owed yet, but the earnings must not be lost.
    const Case cases[] = {{OfferWallFault::None, 10, 10}, {OfferWallFault::HidesBalance, 0, 10},
        {OfferWallFault::RefusesToPay, 0, 10}, {OfferWallFault::NeverTellsOfPayment, 0, 10}};
    for (const Case& c : cases) {
        SCOPED_TRACE(eng::nameOf(c.Fault));
        Viewer viewer;
        auto& settings = viewer.game.Add<OfferWallActionSetting>("Offers");
        const OfferWallActionSettingId offers(settings);
        auto& wall = dynamic_cast<SimulatedOfferWall&>(viewer.game.Service<IOfferWallProvider>());
        const auto& data = viewer.game.UserData<AdvertisementUserData>();
        wall.Fault = c.Fault;
        EXPECT_TRUE(viewer.End(viewer.ads->ShowOfferWall(offers)));
        viewer.game.Advance(65);
        EXPECT_EQ(data.GetOfferWallOwed(), c.Owed);
        wall.Fault = OfferWallFault::None;
        // The first look collects what is outstanding, and the second proves that it isn't
        // credited again.
        for (int look = 0; look < 2; ++look) {
            viewer.ads->OfferWallCheckRewards();
            viewer.game.Advance(1);
        }
        EXPECT_EQ(data.GetOfferWallOwed(), c.OwedLater);
    }
}

TEST(Advertisements, BringNewOffersAsSoonAsThePlayerIsBack)
{
    Viewer viewer;
    const OfferWallActionSettingId offers(viewer.game.Add<OfferWallActionSetting>("Offers"));
    viewer.Allow({true, true}); // the wall looks for them anew
    viewer.game.Advance(2);
    EXPECT_TRUE(viewer.End(viewer.ads->ShowOfferWall(offers)));
    viewer.game.Advance(2);
    EXPECT_TRUE(viewer.ads->IsOfferWallAvailable(offers));
}

TEST(Advertisements, CanBeAskedForByConditions)
{
    Viewer viewer;
    const auto holds = [&](const char* condition) {
        // Reads the condition as the operand of an ANDCondition, so that $type picks its class as
        // in a list of conditions. With a single operand, the result is that of the condition
        // itself.
        ANDCondition asked;
        eng::fromJson(
            eng::Json::object({{"m_Operands", eng::Json::list({eng::Json::parse(condition)})}}), asked);
        return IsTrue(&asked, viewer.game.Context);
    };
    // One of the listed types is enough: this holds after a video, though no banner was shown.
    constexpr const char* seen = R"({"$type": "ConditionAdsImpressions", "It": ["Banner", "RewardedVideo"]})";
    constexpr const char* today = R"({"$type": "ConditionAdsImpressionsDaily", "It": ["RewardedVideo"]})";
    constexpr const char* longAgo = R"({"$type": "ConditionAdsLastSeen", "It": "RewardedVideo"})";
    constexpr const char* without = R"({"$type": "ConditionIsNoAds"})";
    EXPECT_FALSE(holds(seen));
    EXPECT_FALSE(holds(today));
    EXPECT_TRUE(holds(longAgo)) << "never";
    // A show that fails to open must not count as the last one seen.
    viewer.provider->Fault = AdsFault::FailsToOpen;
    EXPECT_FALSE(viewer.End(viewer.ads->Show(viewer.video)));
    EXPECT_TRUE(holds(longAgo)) << "nobody has seen it";
    viewer.provider->Fault = AdsFault::None;
    viewer.game.Advance(5); // the next one loads
    EXPECT_TRUE(viewer.End(viewer.ads->Show(viewer.video)));
    EXPECT_TRUE(holds(seen));
    EXPECT_TRUE(holds(today));
    EXPECT_FALSE(holds(longAgo));
    // A time in the future counts as long ago. Otherwise a clock that was set back could keep the
    // condition from holding for a year.
    viewer.game.UserData<AdvertisementUserData>().SetImpressionTime(AdsImpressionType::RewardedVideo,
        viewer.game.Service<ITimeService>().UtcNow() + eng::TimeSpan::ofDays(365));
    EXPECT_TRUE(holds(longAgo)) << "the clock ran ahead then";

    EXPECT_FALSE(holds(without));
    viewer.ads->SetNoAds(eng::TimeSpan::ofHours(1));
    EXPECT_TRUE(holds(without));
}

} // namespace
} // namespace Corvane
