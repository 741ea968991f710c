/*
 * Starts the whole game under awkward conditions and checks that it gets going, refuses or tells
 * why it can't. A plain Player has started once it is constructed, while one made with Phone is
 * still starting, so its tests choose how many frames pass. Errors collects what was reported on
 * the way.
 */
#include "ads/age/AgeAssurance.h"
#include "device/content/IPackStore.h"
#include "framework/RegisterService.h"
#include "platform/IConsentPlatform.h"
#include "play/Player.h"

namespace Corvane {
namespace {

TEST(Game, RefusesASecondRoot)
{
    Player player;
    // A handle, so that the test can ask whether the second root is still there after the next
    // frame.
    const eng::Handle<Game> second(&eng::create("Another").add<Game>());
    player.Wait(0.02);
    EXPECT_FALSE(second.exists());
    EXPECT_TRUE(player.Root->IsStarted());
    EXPECT_NE(player.Errors.find("already exist"), std::string::npos) << player.Errors;
}

TEST(Game, NamesWhatKeepsItFromStarting)
{
    // The folder stays empty, so the first settings file looked for is missing. Both the log and
    // the app's own failure text must say so.
    const TemporaryFolder noSettings;
    HeadlessGame game({.Assets = noSettings.Path()});
    game.Wait(1);
    EXPECT_FALSE(game.Root->IsStarted());
    EXPECT_NE(game.Errors.find("loading the settings"), std::string::npos) << game.Errors;
    const std::string& told = eng::App::current().failure();
    EXPECT_NE(told.find("SettingsManager.json is missing"), std::string::npos) << told;
}

TEST(Game, EndsCleanlyInTheMiddleOfItsStart)
{
    // Closes the game after 0 to 7 frames, to meet a different stage of the start each time.
    for (int frames = 0; frames < 8; ++frames) {
        Player player{Player::Phone()};
        player.Wait(0.02 * frames);
        player.CloseGame();
        EXPECT_EQ(player.Errors, "") << "after " << frames << " frames";
    }
}

TEST(Game, FollowsTheWindowWhileItStarts)
{
    Player player{Player::Phone()};
    eng::Camera::setWindowSize({1600, 1000}); // broader than the game's broadest shape
    player.Wait(0.02);
    EXPECT_FALSE(player.Root->IsStarted());
    // The picture is 800 wide, 0.8 of the height of 1000, and centred: (1600 - 800) / 2 = 400 on
    // each side. This must hold before the game has started.
    EXPECT_EQ(eng::Canvases::current().screen(), (eng::Rect{400, 0, 800, 1000}));
}

// Throws a standard exception, which a handler for eng::Error alone might miss. As it never
// returns, the callers need no return value.
[[noreturn]] void Break()
{
    throw std::logic_error("software of others doesn't know our errors");
}

struct BrokenConsent final : IConsentPlatform {
    // Not a coroutine: it throws from the call itself, before there is a task that could carry the
    // error.
    eng::Task<ConsentSnapshot> Request(ConsentRequest) override { Break(); }
};

struct BrokenAges final : IAgeBridge {
    eng::Task<AgeAssuranceResult> RequestAgeRange(std::vector<int>) override { Break(); }
};

/// It works at the second attempt.
struct BrokenPacks final : IPackStore {
    // Mutable because the question is const. The exchange sets it and returns the old value, so
    // only the first call throws.
    mutable bool HasFailed = false;
    std::vector<std::string> MissingPacks() const override
    {
        if (!std::exchange(HasFailed, true))
            Break();
        return {};
    }
    void Fetch(const std::vector<std::string>&) override { }
    void StopFetching() override { }
    eng::Task<> AskForMobileData() override { return eng::finished(); }
    bool HasNetwork() const override { return true; }
    std::optional<uint64_t> FreeBytes() const override { return {}; }
};

TEST(Game, StartsWhateverOthersSoftwareThrows)
{
    // Must be replaced before the Player is made, as the game starts while it is constructed.
    auto& makers = AllServiceMakers();
    makers.at("ConsentPlatform")
        = []() -> std::unique_ptr<Locatable> { return std::make_unique<BrokenConsent>(); };
    makers.at("AgeBridge") = []() -> std::unique_ptr<Locatable> { return std::make_unique<BrokenAges>(); };
    makers.at("PackStore") = []() -> std::unique_ptr<Locatable> { return std::make_unique<BrokenPacks>(); };
    EXPECT_TRUE(Player().Root->IsStarted());
}

TEST(Game, GreetsNewPlayersAndThoseWhoComeBack)
{
    Player player{Player::Phone()};
    player.WaitUntil([&] { return player.Sees("Welcome to the wall, commander!"); }, "a welcome");
    player.WaitForFirstScenery();
    // The same player opens the game again, so it finds what the first run left behind and greets
    // instead of welcoming.
    player.CloseGame();
    player.OpenGame();
    player.WaitUntil([&] { return player.Sees("Good to see you back on the wall."); }, "a greeting");
}

} // namespace
} // namespace Corvane
