/*
 * Runs RateUsService through its dialogs inside a running game, with a platform stub that counts
 * requested reviews. The service gets a locator of its own, in which the stub stands beside the
 * scenery service of the player's game. Its dialogs therefore open on that game's screens, where
 * the tests can tap them.
 */
#include "quests/RateUsService.h"

#include "framework/Context.h"
#include "platform/IPlatformUtilities.h"
#include "play/Player.h"
#include "ui/sceneries/ISceneryService.h"

namespace Corvane {
namespace {

struct Store final : IPlatformUtilities {
    bool OpenLink(const std::string&) override { return false; }
    std::string GetPlatformName() const override { return {}; }
    std::string GetThisAppIdentifier() const override { return {}; }
    void OpenThisAppStorePage() override { }
    void OpenAppStorePage(const std::string&) override { }
    void Share(const eng::Callback<>&) override { }
    void ShareMail(const Mail&) override { }
    void SendToMail(const std::string&, const std::string&) override { }
    bool CanAskForReview() const override { return IsThere; }
    void AskForReviewNow() override { ++Reviews; }
    bool IsThere = true;
    int Reviews = 0;
};

struct RateUsTest : testing::Test {
    // Someone comes first, because the constructor takes the scenery service, the user data and
    // the scenery root from it. RateUs comes last, so it is destroyed before the things its
    // context points to.
    Player Someone;
    Store TheStore;
    DependencyLocator Services;
    Corvane::Context Context;
    RateUsService RateUs;

    RateUsTest()
    {
        Services.Register(TheStore);
        Services.Register(Someone.Service<ISceneryService>());
        Context.SetServices(&Services);
        Context.SetSettings(&SettingsManager::Locator());
        Context.SetUserData(&Someone.Root->GetContext().UserData());
        RateUs.SetContext(Context);
    }
    void Answer(const char* opinion, const char* thanks)
    {
        // The task stays pending while its dialogs wait for taps, so it is awaited only after both
        // buttons were pressed.
        const eng::Task<> asked = RateUs.ShowRateUs();
        for (const char* button : {opinion, thanks}) {
            Someone.WaitUntil([&] { return Someone.Sees(button); }, button);
            Someone.Wait(0.5);
            Someone.Tap(button);
        }
        Someone.WaitFor(asked);
    }
};

TEST_F(RateUsTest, TakesTheSecondNoForAnAnswer)
{
    Answer("Not really", "All right");
    // One refusal leaves the question open for another time; the second sets RateUsDone without a
    // review.
    EXPECT_FALSE(RateUs.RateUsDone());
    Answer("Not really", "All right");
    EXPECT_TRUE(RateUs.RateUsDone());
    EXPECT_EQ(TheStore.Reviews, 0);
}

TEST_F(RateUsTest, LeadsThoseToTheStoreWhoLikeTheGame)
{
    TheStore.IsThere = false;
    // Nothing is tapped here: with IsThere false the task must end by itself.
    Someone.WaitFor(RateUs.ShowRateUs());
    EXPECT_EQ(Someone.Scenery(), "Hub") << "nobody is asked where no store takes stars";
    TheStore.IsThere = true;
    Answer("Very much", "Give stars");
    EXPECT_EQ(TheStore.Reviews, 1);
    EXPECT_TRUE(RateUs.RateUsDone());
}

} // namespace
} // namespace Corvane
