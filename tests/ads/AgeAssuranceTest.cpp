/*
 * Asks the age service on its own, under a platform whose answer the test holds in a promise, and
 * looks at the result that remains. Ask runs the service's step before the start, which ends up in
 * the platform's RequestAgeRange; Result then reads what the service made of the answer. The
 * promise may be settled before the asking, or left open to let the service run into its time
 * limit.
 */
#include "ads/age/AgeAssurance.h"
#include "ads/age/AgeAssuranceSettings.h"

#include "TestGame.h"
#include "core/ICrashService.h"
#include "core/Lifecycle.h"
#include "engine/data/Preferences.h"
#include "engine/tasks/Promise.h"
#include "framework/RegisterService.h"
#include "framework/UsesContext.h"
#include "ui/dialogs/IDialogService.h"

namespace Corvane {
namespace {

using Status = AgeAssuranceStatus;

/// A platform that says what the test wants, when it wants.
struct Platform final : IAgeBridge {
    eng::Promise<AgeAssuranceResult> Answer;
    int Requests = 0;
    eng::Task<AgeAssuranceResult> RequestAgeRange(std::vector<int>) override
    {
        ++Requests;
        return Answer.task();
    }
};

/// The service by itself, under a platform of the test's own.
struct AgeAssurance : testing::Test {
    AgeAssurance()
    {
        // The test's platform takes the place of a real bridge, while dialogs and crash reports
        // come from the game. All of it is in the locator before the service is made and given its
        // context.
        services.Register(platform);
        services.Register(game.Service<IDialogService>());
        services.Register(game.Service<ICrashService>());
        context.SetServices(&services);
        context.SetSettings(&game.Context.Settings());
        service = AllServiceMakers().find("AgeAssuranceService")->second();
        dynamic_cast<UsesContext&>(*service).SetContext(context);
    }
    eng::Task<> Ask() { return dynamic_cast<IBeforeServiceStartAsync&>(*service).OnBeforeStart(context); }
    const AgeAssuranceResult& Result() { return dynamic_cast<IAgeAssuranceService&>(*service).LastResult(); }

    TestGame game;
    Platform platform;
    DependencyLocator services;
    Context context;
    std::unique_ptr<Locatable> service;
};

TEST_F(AgeAssurance, TakesOnlyWhatMakesSense)
{
    struct Case {
        const char* Why;
        AgeAssuranceResult Answer;
        Status Expected;
        bool IsKept; // on the device
    };
    const Case cases[] = {
        {"grown", {Status::Success, AgeRange{18, {}}}, Status::Success, true},
        {"a child, from any age on", {Status::Success, AgeRange{{}, 12}}, Status::Success, true},
        {"the ends are swapped", {Status::Success, AgeRange{16, 12}}, Status::Unavailable, false},
        {"no end at all", {Status::Success, AgeRange{}}, Status::Unavailable, false},
        {"before birth", {Status::Success, AgeRange{-1, 12}}, Status::Unavailable, false},
        {"nobody knows", {Status::Unavailable}, Status::Unavailable, false},
    };
    for (const Case& c : cases) {
        SCOPED_TRACE(c.Why);
        // The first two cases leave this key behind, and the next one expects to find none.
        eng::Preferences::current().remove("AgeAssurance.AgeAskedAt");
        platform.Answer = {};
        platform.Answer.succeed(c.Answer);
        game.Run(Ask());
        EXPECT_EQ(Result().Status, c.Expected);
        EXPECT_EQ(eng::Preferences::current().has("AgeAssurance.AgeAskedAt"), c.IsKept);
    }
}

TEST_F(AgeAssurance, NeverAsksAgainWhoHasDeclined)
{
    platform.Answer.succeed({Status::Declined});
    game.Run(Ask());
    game.Run(Ask()); // the next start
    EXPECT_EQ(platform.Requests, 1);
    EXPECT_EQ(Result().Status, Status::Declined);
}

TEST_F(AgeAssurance, LetsTheGameStartThoughNobodyAnswers)
{
    const eng::Task<> asked = Ask();
    // The two steps close in on the limit: still waiting after 7.9 seconds, done by 8.1.
    game.Advance(7.9);
    EXPECT_TRUE(asked.pending());
    game.Advance(0.2);
    EXPECT_FALSE(asked.pending());
    EXPECT_EQ(Result().Status, Status::TimedOut);
    // A later prompt must still get its turn, so the one without an answer may not keep the
    // dialogs occupied.
    game.Run(game.Service<IDialogService>().StartAction("the next prompt", [] { return eng::finished(); }));
}

} // namespace
} // namespace Corvane
