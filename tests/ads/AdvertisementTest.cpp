#include "TestGame.h"
#include "ads/AdvertisementSettings.h"
#include "ads/IAdvertisementService.h"
#include "ads/OfferWallActionSetting.h"
#include "ads/privacy/ConsentForm.h"
#include "ads/simulated/SimulatedAds.h"
#include "engine/audio/Audio.h"
#include "engine/data/DescribedJson.h"
#include "platform/IPrivacyService.h"
#include "ui/sceneries/IInputBlockingService.h"
#include "userdata/time/ITimeService.h"

namespace Corvane {
namespace {

struct Advertisement : testing::Test {
    TestGame game;
    const AdvertisementActionSettingId video{game.Add<AdvertisementActionSetting>("Video")};
    IAdvertisementService* ads = nullptr;
    SimulatedAds* provider = nullptr;
    int Seen = 0;

    void Start(const ConsentForm::Answer& answer = {true, true})
    {
        ConsentForm::Keep(answer);
        game.Run(game.Service<IPrivacyService>().ResolveStartupAsync(game.Context));
        game.Service<IPrivacyService>().Changed.tell();
        ads = &game.Service<IAdvertisementService>();
        provider = &dynamic_cast<SimulatedAds&>(game.Service<IAdsProvider>());
        game.Advance(2);
    }
    AdvertisementActionSettingId Make(const char* name, AdsImpressionType type)
    {
        auto& action = game.Add<AdvertisementActionSetting>(name);
        action.Type = type;
        return AdvertisementActionSettingId(action);
    }
    void OnSeen(const AdvertisementActionSettingId&) { ++Seen; }
    /// Waits as long as it takes.
    bool Watch(const AdvertisementActionSettingId& action)
    {
        const eng::Task<bool> seen = ads->Show(action);
        for (int seconds = 0; seconds < 400 && seen.pending(); ++seconds)
            game.Advance(1);
        return game.Run(seen);
    }
};

TEST_F(Advertisement, GivesSoundAndInputBackWhateverTheProviderDoes)
{
    Start();
    struct Case {
        AdsFault Fault;
        bool Pays;
    };
    const Case cases[] = {{AdsFault::None, true}, {AdsFault::Throws, false}, {AdsFault::NeverOpens, false},
        {AdsFault::FailsToOpen, false}, {AdsFault::BreaksOff, false}, {AdsFault::NeverEnds, false},
        {AdsFault::NeverPays, false}, {AdsFault::PaysTwice, true}, {AdsFault::PaysLate, true}};
    Messages::Subscribe(AdvertisementMessages::ADS_SEEN_ACTION, {this, &Advertisement::OnSeen});
    for (const Case& c : cases) {
        SCOPED_TRACE(eng::nameOf(c.Fault));
        ASSERT_TRUE(ads->IsVideoAvailable(video));
        provider->Fault = c.Fault;
        Seen = 0;
        const eng::Task<bool> seen = ads->Show(video);
        if (c.Fault != AdsFault::Throws) {
            EXPECT_TRUE(eng::Audio::current().isPaused());
            EXPECT_TRUE(game.Service<IInputBlockingService>().IsInputBlocked());
            EXPECT_FALSE(ads->IsVideoAvailable(video)) << "one at a time";
        }
        for (int seconds = 0; seconds < 400 && seen.pending(); ++seconds)
            game.Advance(1);
        EXPECT_EQ(game.Run(seen), c.Pays);
        EXPECT_EQ(Seen, c.Pays);
        provider->Fault = AdsFault::None;
        ads->IsVideoAvailable(video); // lets the next one load
        game.Advance(2);
        EXPECT_FALSE(eng::Audio::current().isPaused());
        EXPECT_FALSE(game.Service<IInputBlockingService>().IsInputBlocked());
    }
}

TEST_F(Advertisement, AsksNobodyUnlessThePlayerAllowsIt)
{
    ads = &game.Service<IAdvertisementService>();
    game.Advance(2);
    EXPECT_FALSE(ads->IsVideoAvailable(video)) << "no answer means no";
    EXPECT_FALSE(game.Run(ads->Show(video)));

    auto& offers = game.Add<OfferWallActionSetting>("Offers");
    const OfferWallActionSettingId offerWall(offers);
    for (const bool isPersonal : {false, true}) {
        Start({true, isPersonal});
        EXPECT_EQ(provider->IsPersonal(), isPersonal);
        EXPECT_TRUE(ads->IsVideoAvailable(video));
        ads->IsOfferWallAvailable(offerWall); // lets it load
        game.Advance(2);
        EXPECT_EQ(ads->IsOfferWallAvailable(offerWall), isPersonal) << "offers need to know the player";
    }
}

TEST_F(Advertisement, KeepsTheTimeWithoutAds)
{
    Start();
    const AdvertisementActionSettingId interstitial = Make("Between", AdsImpressionType::Interstitial);
    ads->IsVideoAvailable(interstitial);
    game.Advance(2);
    EXPECT_TRUE(Watch(interstitial));
    EXPECT_EQ(game.UserData<AdvertisementUserData>().GetImpression(AdsImpressionType::Interstitial), 1);

    const auto left = [this] {
        return (game.UserData<AdvertisementUserData>().GetEndTimeNoAdsUTC()
            - game.Service<ITimeService>().UtcNow())
            .totalHours();
    };
    ads->SetNoAds(eng::TimeSpan::ofHours(2));
    ads->SetNoAds(eng::TimeSpan::ofHours(24));
    EXPECT_NEAR(left(), 26, 0.01);
    game.Advance(2);
    EXPECT_FALSE(ads->IsVideoAvailable(interstitial));
    EXPECT_TRUE(ads->IsVideoAvailable(video)) << "players choose these";
    ads->ReduceNoAds(eng::TimeSpan::ofHours(27));
    EXPECT_TRUE(ads->IsVideoAvailable(interstitial));
}

TEST_F(Advertisement, CanBeAskedForByConditions)
{
    Start();
    const auto holds = [this](const char* condition) {
        ANDCondition asked;
        eng::fromJson(
            eng::Json::object({{"m_Operands", eng::Json::list({eng::Json::parse(condition)})}}), asked);
        return IsTrue(&asked, game.Context);
    };
    constexpr const char* seen = R"({"$type": "ConditionAdsImpressions", "It": ["Banner", "RewardedVideo"]})";
    constexpr const char* today = R"({"$type": "ConditionAdsImpressionsDaily", "It": ["RewardedVideo"]})";
    constexpr const char* longAgo = R"({"$type": "ConditionAdsLastSeen", "It": "RewardedVideo"})";
    constexpr const char* without = R"({"$type": "ConditionIsNoAds"})";
    EXPECT_FALSE(holds(seen));
    EXPECT_FALSE(holds(today));
    EXPECT_TRUE(holds(longAgo)) << "never";
    EXPECT_TRUE(Watch(video));
    EXPECT_TRUE(holds(seen));
    EXPECT_TRUE(holds(today));
    EXPECT_FALSE(holds(longAgo));

    EXPECT_FALSE(holds(without));
    ads->SetNoAds(eng::TimeSpan::ofHours(1));
    EXPECT_TRUE(holds(without));
}

} // namespace
} // namespace Corvane
