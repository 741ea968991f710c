/*
 * Checks the services around the device: how it is rated by its memory, the debug views and
 * console, and the volumes. The console tests go the way of a player: Type opens the screen, feeds
 * text and Enter to the input and lets frames pass, and the result is read from the inventory, the
 * log or a view's label. The rating needs no game, just a service made by its registered name and
 * given a context.
 */
#include "TestGame.h"
#include "device/IDebugService.h"
#include "device/IPerformanceService.h"
#include "device/OptionsService.h"
#include "device/debug/DebugScreen.h"
#include "engine/app/App.h"
#include "engine/audio/Audio.h"
#include "engine/input/Input.h"
#include "engine/ui/Label.h"
#include "framework/RegisterService.h"
#include "inventory/IInventoryController.h"
#include "inventory/items/CurrencySettings.h"
#include "ui/conditions/ConditionWrapperSetting.h"
#include "userdata/time/ITimeService.h"

using namespace Corvane;

TEST(PerformanceService, RatesDevicesByTheirMemory)
{
    // The cases stand on both sides of each limit. Up to 100 the number says nothing and the
    // device counts as medium, from there it is low below 3500, medium below 8200 and high from
    // 8200 on.
    const std::pair<int, PerformanceDetails> cases[] = {{0, PerformanceDetails::Medium}, // unknown
        {100, PerformanceDetails::Medium}, {101, PerformanceDetails::Low}, {3499, PerformanceDetails::Low},
        {3500, PerformanceDetails::Medium}, {8199, PerformanceDetails::Medium},
        {8200, PerformanceDetails::High}};
    eng::Engine engine({});
    for (const auto& [megabytes, expected] : cases) {
        engine.advance(0.02);
        eng::App::current().setMemory(megabytes);
        DependencyLocator services;
        Context context;
        context.SetServices(&services);
        // A new service is made for each case after the memory is set, so none keeps the rating of
        // the case before.
        const auto service = AllServiceMakers().find("PerformanceService")->second();
        dynamic_cast<IInitializeWithContext&>(*service).Initialize(context);
        EXPECT_EQ(dynamic_cast<IPerformanceService&>(*service).Details(), expected) << megabytes;
    }
}

/// What the view of that name says.
std::string TextOf(const char* view)
{
    for (const eng::Object* root : eng::Scenes::current().kept().roots())
        if (root->name() == view && root->below<eng::Label>())
            return root->below<eng::Label>()->text();
    return "";
}

TEST(DebugService, ShowsHowFastTheGameRuns)
{
    TestGame game;
    game.Service<IDebugService>().ToggleFPSView();
    game.Advance(1);
    // 50 frames a second are steps of 0.02 seconds. All of them are equally long, so the lowest
    // and highest are the same.
    EXPECT_EQ(TextOf("FPSDebugView"), "FPS: 50.00 Min: 50.00 max: 50.00");
}

// Time passes after each part: the screen has to be open before it is fed text, and the text has
// to be in before Enter sends it. The last second is for the command itself.
void Type(const std::string& command, TestGame& game)
{
    game.Service<IDebugService>().ShowScreen();
    game.Advance(0.1);
    eng::Input::current().feedText(command);
    game.Advance(0.1);
    eng::Input::current().feedKey(eng::Key::Enter, true);
    game.Advance(1);
}

TEST(DebugConsole, GivesAndTakesItemsByTheirIdOrPath)
{
    TestGame game;
    const ItemSettingsID coin(game.Add<CurrencySettings>("Coin").GetGuid());
    const auto count = [&] { return game.Service<IInventoryController>().GetItemsCountByID(coin); };
    Type("give 500 " + coin.toText(), game);
    EXPECT_EQ(count(), 500);
    // Taking 501 from 500 is refused as a whole: the count stays at 500 and doesn't drop to 0.
    Type("give -501 " + coin.toText(), game);
    EXPECT_EQ(count(), 500) << "nobody has fewer than none";
    Type("give -200 " + coin.toText(), game);
    EXPECT_EQ(count(), 300);
}

TEST(DebugConsole, TellsWhyAConditionDoesNotHold)
{
    std::string told;
    // The listener writes to a local text, so the one from before has to be set again before the
    // test ends.
    const eng::LogListener before
        = eng::setLogListener([&told](eng::LogLevel, const std::string& line) { told += line + "\n"; });
    { // the console gives the listener back that it has found
        TestGame game;
        auto& conditions = game.Settings<ConditionWrapperSettingCollection>();
        game.Add<ConditionWrapperSetting>("Noon", conditions).m_Condition
            = std::make_unique<FalseCondition>();
        Type("condition Noon", game);
        Type("condition Midnight", game);
    }
    eng::setLogListener(before);
    EXPECT_NE(told.find("FalseCondition: False\n"), std::string::npos) << told;
    EXPECT_NE(told.find("there is no such condition: Midnight"), std::string::npos) << told;
}

TEST(DebugConsole, HasAPageForCommandsThatWantMoreThanTheirName)
{
    // The example after the colon makes the difference: "give" has one and becomes a page whose
    // last entry is that example, while "clock" runs by its name alone. The nodes don't keep the
    // order in which the commands were given.
    const DebugNode root
        = PagesOf({{"give", "adds an item: give 500 Coins", {}}, {"clock", "shows the game's time", {}}});
    ASSERT_EQ(root.Children.size(), 2u);
    EXPECT_EQ(root.Children[0].Line, "clock");
    EXPECT_EQ(root.Children[1].Line, "") << "it opens a page";
    EXPECT_EQ(root.Children[1].Children.back().Line, "give 500 Coins");
}

TEST(DebugConsole, ShowsTheGamesTime)
{
    TestGame game;
    Type("clock", game);
    // The last second of a leap day. Half a second more lets the view catch up but doesn't reach
    // the next day.
    game.Service<ITimeService>().SetServerTimeUtc({2040, 2, 29, 23, 59, 59});
    game.Advance(0.5);
    EXPECT_EQ(TextOf("TimeDebugger"), "Time: 02/29/2040 23:59:59");
}

TEST(OptionsService, SetsVolumesInDecibels)
{
    TestGame game;
    auto& options = game.Service<OptionsService>();
    EXPECT_EQ(eng::Audio::current().volume("Music"), 0) << "a new player hears everything";
    options.SetLevel(OptionLevel::Music, 0);
    options.SetLevel(OptionLevel::Sound, 0.5f);
    // 0 decibels leave the sound as it is. Silence would be minus infinity, so level 0 becomes
    // -80, and half the level is 20 * log10(0.5), about -6.02.
    EXPECT_EQ(eng::Audio::current().volume("Music"), -80);
    EXPECT_NEAR(eng::Audio::current().volume("Sound"), -6.02f, 0.01f);
}
