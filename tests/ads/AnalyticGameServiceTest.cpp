/*
 * Reads the analytics back from the log: EventsOf plays something and gathers the lines that begin
 * with "analytics: ", and the tests compare names, fields and their order. How much goes out
 * depends on the player's consent, so OpenGame keeps a yes and resolves it before a test asks for
 * a service. One test starts from a game without an answer instead, to see when the player is
 * introduced.
 */
#include "ads/IAnalyticGameService.h"
#include "ads/IEconomyAnalytics.h"

#include "TestGame.h"
#include "ads/privacy/ConsentForm.h"
#include "core/Lifecycle.h"
#include "engine/base/Log.h"
#include "platform/IAnalyticService.h"
#include "platform/IPrivacyService.h"
#include "shop/PurchasesRecordData.h"
#include "userdata/CommonData.h"

using namespace Corvane;

namespace {

/// A game whose player has said yes to everything.
struct OpenGame : TestGame {
    OpenGame()
    {
        // The answer has to be kept first, as resolving the start is what turns it into
        // permissions.
        ConsentForm::Keep({.AllowsAnalytics = true, .AllowsPersonalAds = true});
        Run(Service<IPrivacyService>().ResolveStartupAsync(Context));
    }
};

/// The events as the log tells them, without the line's beginning.
std::vector<std::string> EventsOf(const std::function<void()>& play)
{
    std::vector<std::string> events;
    // Setting a listener hands back the one before, which is put back after the play so that the
    // log doesn't call into a list that is gone.
    const auto before = eng::setLogListener([&](eng::LogLevel, const std::string& text) {
        constexpr std::string_view Beginning = "analytics: ";
        if (text.starts_with(Beginning))
            events.push_back(text.substr(Beginning.size()));
    });
    play();
    eng::setLogListener(before);
    return events;
}

} // namespace

TEST(AnalyticGameService, JoinsTheStartAndTheEndOfABattle)
{
    OpenGame game;
    auto& analytics = game.Service<IAnalyticGameService>();
    const std::vector<std::string> events = EventsOf([&] {
        analytics.StageStart({3, "hard", "Mill", {"Keep", "Stone", "Commander", 2}, true});
        analytics.StageEnd({3, "hard", false, 7, 900, 0, 1, "{}", "Ballista"});
        analytics.StageStart({4, "normal", "Mill", {"Keep", "Stone", "Commander", 2}, false});
    });
    ASSERT_EQ(events.size(), 3u);
    // The field that joins start and end is the last one, so whatever follows the last '=' is its
    // value. It differs from battle to battle, so its length and equality are compared, and the
    // full text is checked without it.
    const auto pairOf = [](const std::string& event) { return event.substr(event.rfind('=') + 1); };
    EXPECT_EQ(pairOf(events[0]).size(), 22u);
    EXPECT_EQ(pairOf(events[0]), pairOf(events[1]));
    EXPECT_NE(pairOf(events[0]), pairOf(events[2]));
    EXPECT_EQ(events[0].substr(0, events[0].rfind(' ')),
        "stage_start number=3 mode=hard spawn_preset=Mill "
        R"(skins={"castle_skin":"Keep","wall_skin":"Stone","character_skin":"Commander"} wall_level=2 cleared=true)");
}

TEST(AnalyticGameService, IntroducesPlayersOnlyOnceTheyAllowIt)
{
    TestGame game;
    auto& privacy = game.Service<IPrivacyService>();
    auto& analytics = dynamic_cast<IStarteableWithContext&>(game.Service<IAnalyticService>());
    const auto areIntroduced = [&](const std::function<void()>& play) {
        const std::vector<std::string> events = EventsOf(play);
        return std::ranges::any_of(
            events, [](const std::string& event) { return event.starts_with("player user_id="); });
    };
    // Starting without an answer must not tell who the player is; after the yes, word of the
    // change is enough, without another start.
    EXPECT_FALSE(areIntroduced([&] { analytics.OnStart(game.Context); }));
    ConsentForm::Keep({.AllowsAnalytics = true, .AllowsPersonalAds = false});
    game.Run(privacy.ResolveStartupAsync(game.Context));
    EXPECT_TRUE(areIntroduced([&] { privacy.Changed.tell(); }));
}

TEST(AnalyticGameService, TellsWhatWasEarnedAndWhatIsThere)
{
    OpenGame game;
    auto& analytics = game.Service<IEconomyAnalytics>();
    const std::vector<std::string> events = EventsOf([&] {
        // Names come out in small letters, and a balance is what the caller says is there: 40
        // earned, 90 in all. An empty source is told as UNDEFINED.
        analytics.EarnVirtualCurrency({{"Coins", 40}}, {{"Coins", 90}, {"Gems", 2}}, {"Battle", "Victory"});
        analytics.SpendVirtualCurrency({{"Gems", 1}}, {{"Gems", 1}}, {});
    });
    EXPECT_EQ(events,
        (std::vector<std::string>{"earn_virtual_currency coins=40 coins_balance=90 gems_balance=2 "
                                  "source_group=battle source=victory",
            "spend_virtual_currency gems=1 gems_balance=1 source_group=UNDEFINED source=UNDEFINED"}));
}

TEST(AnalyticGameService, DescribesAPlayerWhoComesBackOnce)
{
    OpenGame game;
    auto& analytics = game.Service<IAnalyticGameService>();
    const auto start = [&] { dynamic_cast<IStarteableWithContext&>(analytics).OnStart(game.Context); };
    EXPECT_TRUE(EventsOf(start).empty()) << "the first session";
    game.UserData<CommonData>().NewSession();
    ProductRecord purchase;
    purchase.m_TransId = "1";
    // As a float this is about 4.98999977, and yet the event has to say 4.99.
    purchase.m_PurchasePriceUsd = 4.99f;
    purchase.Time = eng::DateTime(2026, 3, 9);
    game.UserData<PurchasesRecordData>().AddRecord(purchase);
    const std::vector<std::string> events = EventsOf(start);
    ASSERT_EQ(events.size(), 1u);
    EXPECT_TRUE(events[0].starts_with("player_snapshot first_app_start=")) << events[0];
    EXPECT_NE(events[0].find(" session_count=2 is_payer=true total_purchases=1 total_spend_usd=4.99 "
                             "first_purchase_date=09-03-2026 last_purchase_date=09-03-2026 "),
        std::string::npos)
        << events[0];
    // The second session has been described, so a further start within it stays silent.
    EXPECT_TRUE(EventsOf(start).empty());
}
