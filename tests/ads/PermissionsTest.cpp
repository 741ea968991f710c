/*
 * Checks what leaves the game under the answers a player can give, from the raw consent strings to
 * the lines that the collectors write to the log. An answer is kept with ConsentForm,
 * ResolveStartupAsync turns it into what IPrivacyService allows, and the analytics go by that when
 * an event is logged. Two tests put a failing service into the table of makers before they build
 * the game, and restore the table when they end. They show that a form that can't be shown doesn't
 * take back an earlier yes, and that one broken collector doesn't silence the others.
 */
#include "platform/Permissions.h"

#include "TestGame.h"
#include "ads/analytics/IAnalyticModule.h"
#include "ads/privacy/ConsentForm.h"
#include "desktop/ads/SimulatedAds.h"
#include "engine/app/App.h"
#include "engine/base/Log.h"
#include "engine/data/Files.h"
#include "engine/tasks/Promise.h"
#include "framework/RegisterService.h"
#include "platform/IAnalyticService.h"
#include "platform/IConsentPlatform.h"
#include "platform/IPrivacyService.h"
#include "play/Player.h"
#include "ui/dialogs/IDialogService.h"

namespace Corvane {
namespace {

TEST(ConsentSnapshot, ReadsWhatAdvertisersHaveAgreedOn)
{
    struct Case {
        const char* Why;
        int Status, GdprApplies;
        const char *Mode, *Purposes, *Partners, *UsPrivacy, *Gpp;
        bool Denies1301, Denies1046;
    };
    // Partners are judged one by one where a list is readable: "2~1301.1985~dv.7" names 1301 and
    // not 1046, so only 1046 is denied. With "11011" the third purpose is refused, and being named
    // no longer helps. A missing answer, an unknown version or an unreadable list denies nobody.
    const Case cases[] = {
        {"all is said, and 1046 isn't named", 3, 1, "", "1111", "2~1301.1985~dv.7", "", "", false, true},
        {"nobody is named", 3, 1, "", "1111", "2~", "", "", true, true},
        {"not answered: the list counts for nothing", 1, 1, "", "1111", "2~", "", "", false, false},
        {"a version that isn't known", 3, 1, "", "1111", "3~", "", "", false, false},
        {"a list that can't be read", 3, 1, "", "1111", "2~12.x.40", "", "", false, false},
        {"no personal ads", 3, 1, "", "11011", "2~1301.1046", "", "", true, true},
        {"nothing needs to be asked", 2, -1, "", "", "", "", "", false, false},
        {"no sale, by the old letters", 2, 0, "", "", "", "1YYN", "", true, true},
        {"no sale, by the new ones", 2, 0, "", "", "", "", "DBABLA~BAAV", true, true},
        {"sale is fine", 2, 0, "", "", "", "", "DBABLA~BAAq", false, false},
        {"a strange beginning says nothing", 2, 0, "", "", "", "", "DBAB~BAAV", false, false},
        {"ad storage is denied", 3, 0, "2111", "", "", "", "", true, true},
    };
    for (const Case& c : cases) {
        ConsentSnapshot consent;
        consent.Status = c.Status;
        consent.GdprApplies = c.GdprApplies;
        consent.ConsentMode = c.Mode;
        consent.PurposeConsents = c.Purposes;
        consent.AdditionalConsent = c.Partners;
        consent.UsPrivacy = c.UsPrivacy;
        consent.Gpp = c.Gpp;
        EXPECT_EQ(consent.DeniesAdvertisingPartner(1301), c.Denies1301) << c.Why;
        EXPECT_EQ(consent.DeniesAdvertisingPartner(1046), c.Denies1046) << c.Why;
    }
}

/// Every answer against everybody who wants to know something.
TEST(Permissions, LetOutWhatThePlayerAllowsAndNothingElse)
{
    using Answer = ConsentForm::Answer;
    struct Case {
        const char* Why;
        std::optional<Answer> Said;
        // What is heard from each collector, with every line closed by '|'; an empty text means
        // that nothing may go out.
        const char *Analytics, *Attribution;
        bool Ads, PersonalAds;
    };
    const char* whole = "analytics: battle user_id=7 stage=3|";
    // A no to analytics still lets the event out, but stripped of user_id; attribution gets the
    // whole event or none of it, depending on personal ads. "Only ads" shows both at once: the
    // same event loses its user_id on one side and keeps it on the other. Without any answer,
    // nothing goes out at all.
    const Case cases[] = {
        {"no answer means no", {}, "", "", false, false},
        {"no to both", Answer{false, false}, "analytics: battle stage=3|", "", true, false},
        {"only analytics", Answer{true, false}, whole, "", true, false},
        {"only ads", Answer{false, true}, "analytics: battle stage=3|",
            "attribution: battle user_id=7 stage=3|", true, true},
        {"yes to both", Answer{true, true}, whole, "attribution: battle user_id=7 stage=3|", true, true},
    };
    for (const Case& c : cases) {
        SCOPED_TRACE(c.Why);
        TestGame game;
        if (c.Said)
            ConsentForm::Keep(*c.Said);
        auto& privacy = game.Service<IPrivacyService>();
        game.Run(privacy.ResolveStartupAsync(game.Context));
        EXPECT_EQ(privacy.Allows().CanRequestAds(), c.Ads);
        EXPECT_EQ(privacy.Allows().HasConsent(), c.PersonalAds);

        std::string sent;
        const auto before = eng::setLogListener([&](eng::LogLevel, const std::string& text) {
            // Both collectors are heard throughout, so an event that reaches the wrong one spoils
            // the comparison.
            if (text.starts_with("analytics: ") || text.starts_with("attribution: "))
                sent += text + "|";
        });
        auto& analytics = game.Service<IAnalyticService>();
        const AnalyticEvent event{"battle", {{"user_id", int64_t(7)}, {"stage", int64_t(3)}}};
        analytics.LogEvent(AnalyticModuleType::Game, event);
        EXPECT_EQ(std::exchange(sent, ""), c.Analytics);
        analytics.LogEvent(AnalyticModuleType::MMP, event);
        EXPECT_EQ(std::exchange(sent, ""), c.Attribution);
        analytics.LogEvent(AnalyticModuleType::None, event);
        EXPECT_EQ(sent, "");
        eng::setLogListener(before);
    }
}

/// Software of the platform's that can't show its form just now, and then forgets what it knew.
struct BrokenPlatform final : IConsentPlatform {
    eng::Task<ConsentSnapshot> Request(ConsentRequest request) override
    {
        // The start succeeds with the kept answer; any other request fails with a snapshot in
        // which nothing but the error is set.
        if (request == ConsentRequest::AtStart)
            co_return ConsentForm::GetAnswer();
        ++Tries;
        ConsentSnapshot failure;
        failure.ErrorStage = "presentation";
        failure.ErrorCode = 5;
        co_return failure;
    }
    int Tries = 0;
};

TEST(Permissions, StayWhenTheFormCantBeShown)
{
    auto& maker = AllServiceMakers().at("ConsentPlatform");
    const eng::Subscription atEnd([&maker, before = maker] { maker = before; });
    maker = []() -> std::unique_ptr<Locatable> { return std::make_unique<BrokenPlatform>(); };
    TestGame game;
    ConsentForm::Keep({.AllowsAnalytics = true, .AllowsPersonalAds = true});
    auto& privacy = game.Service<IPrivacyService>();
    game.Run(privacy.ResolveStartupAsync(game.Context));
    EXPECT_TRUE(privacy.Allows().HasConsent());
    dynamic_cast<SimulatedAds&>(game.Service<IAdsProvider>()).Fault = AdsFault::FailsToOpen; // no help
    const int& tries = dynamic_cast<BrokenPlatform&>(game.Service<IConsentPlatform>()).Tries;

    const eng::Promise<> signedIn;
    const eng::Task<> signIn
        = game.Service<IDialogService>().StartAction("Sign-in", [&] { return signedIn.task(); });
    // The sign-in holds the dialogs until its promise is settled, so this request has to wait its
    // turn.
    const eng::Task<> asking = privacy.ShowPrivacyOptionsAsync();
    game.Advance(0.1);
    EXPECT_EQ(tries, 0) << "two prompts would lie over each other";
    // Focus goes before the sign-in ends, so the form gets its turn while nobody looks: the first
    // try fails, and the next two wait until the focus is back, which makes three.
    eng::App::current().setFocus(false);
    signedIn.succeed();
    game.Advance(10);
    EXPECT_EQ(tries, 1) << "nobody looks";
    eng::App::current().setFocus(true);
    game.Run(asking);
    EXPECT_EQ(tries, 3);
    // The failed snapshots carry no consent, and taking one over would have lost the earlier yes.
    EXPECT_TRUE(privacy.Allows().HasConsent());
    EXPECT_TRUE(privacy.CanShowPrivacyOptions()) << "the player can try again";
}

TEST(AnalyticService, IntroducesThePlayerBeforeAnythingIsToldOfHim)
{
    Player player;
    ConsentForm::Keep({.AllowsAnalytics = true, .AllowsPersonalAds = true});
    // The first game is closed with the answer kept, and the listener comes in before the next one
    // opens, so that start is heard from its first line.
    player.CloseGame();
    std::string first;
    const auto before = eng::setLogListener([&](eng::LogLevel, const std::string& text) {
        if (first.empty() && text.starts_with("analytics: "))
            first = text;
    });
    player.OpenGame();
    player.WaitForFirstScenery();
    eng::setLogListener(before);
    EXPECT_TRUE(first.starts_with("analytics: player user_id=")) << first;
}

// Throws on whatever it is told, Forget included, so both logging and forgetting have to get past
// it.
class BrokenCollector final : public IAnalyticModule {
    AnalyticModuleType GetModuleType() const override { return AnalyticModuleType::All; }
    void LogEvent(const AnalyticEvent&) override { Fail(); }
    void SetUserProperty(std::string_view, std::string_view) override { Fail(); }
    void Forget() override { Fail(); }
    [[noreturn]] static void Fail() { throw eng::Error(eng::ErrorKind::Network, "nobody collects this"); }
};

TEST(AnalyticService, AFailureHoldsUpNeitherTheGameNorTheOthers)
{
    auto& maker = AllServiceMakers().at("FirebaseAnalytic"); // the first that is told
    const eng::Subscription atEnd([&maker, before = maker] { maker = before; });
    maker = []() -> std::unique_ptr<Locatable> { return std::make_unique<BrokenCollector>(); };
    TestGame game;
    ConsentForm::Keep({.AllowsAnalytics = true, .AllowsPersonalAds = true});
    auto& privacy = game.Service<IPrivacyService>();
    game.Run(privacy.ResolveStartupAsync(game.Context));
    std::string sent;
    const auto before = eng::setLogListener([&](eng::LogLevel, const std::string& text) {
        if (text.starts_with("attribution: "))
            sent += text + "|";
    });
    game.Service<IAnalyticService>().LogEvent(AnalyticModuleType::All, {"battle", {}});
    eng::setLogListener(before);
    // The broken collector was told before attribution, so this line is there only if its error
    // was stopped on the way.
    EXPECT_EQ(sent, "attribution: battle|");

    // The file has to be there first, or its absence at the end would prove nothing.
    game.Advance(5);
    EXPECT_TRUE(eng::dataFiles().exists("attribution.txt"));
    privacy.DisableFirebaseCollection();
    privacy.Changed.tell();
    EXPECT_FALSE(eng::dataFiles().exists("attribution.txt")) << "it was asked to forget, too";
}

} // namespace
} // namespace Corvane
