/*
 * Brings the game into chosen states and takes pictures of them, under the names in the table at
 * the end. The functions go much the same way: set the server's clock, win some stages, wait, show
 * a scenery, wait until it has come and take the picture. Pictures of battles need a StagePlayer,
 * the others a Player. The order matters, since what can be seen depends on the clock and the
 * stages won before. Some functions write further pictures beside the file they are given.
 */
#include "Pictures.h"
#include "battle/run/StagePlayer.h"
#include "events/IEventeryService.h"
#include "events/arena/ArenaService.h"
#include "events/eventery/EventData.h"
#include "events/leagues/LeaderboardsService.h"
#include "events/leagues/LeaguesService.h"
#include "inventory/IInventoryController.h"
#include "inventory/ItemSettingsCollection.h"
#include "ui/sceneries/ISceneryService.h"
#include "userdata/time/ITimeService.h"

namespace Corvane {
namespace {

/// Somebody who has come far enough for all events, on a Thursday.
void Draw(const std::filesystem::path& file, const char* scenery)
{
    Player player;
    // 7 January 2027 is a Thursday. With a fixed clock the picture doesn't depend on the day on
    // which it is taken.
    player.Service<ITimeService>().SetServerTimeUtc({2027, 1, 7, 15, 20});
    player.HasWon(14); // the temple opens last
    player.Wait(4); // events begin
    player.Service<ISceneryService>().Show(Named<ScenerySettingId>(std::string("Sceneries/") + scenery));
    player.Wait(1);
    // Asks for readiness and not for a name, because news may lie on top of the scenery that was
    // shown. The loop below taps it away.
    player.WaitUntil([&] { return player.Service<ISceneryService>().IsTopSceneryReady(); }, "the scenery");
    player.Wait(0.5);
    while (player.Scenery() == "ArenaNews") { // of the season that has begun
        player.Tap("Continue");
        player.Wait(1);
    }
    player.TakePicture(file);
}

/// The events of one place, as a page of their own.
void DrawGroup(const std::filesystem::path& file)
{
    Player player;
    player.Service<ITimeService>().SetServerTimeUtc({2027, 1, 7, 15, 20});
    player.HasWon(16);
    player.Wait(4);
    // This page needs to be told which group it shows, so it can't go through Draw, which passes a
    // name alone.
    player.Service<ISceneryService>().Show(Named<ScenerySettingId>("Sceneries/EventGroup"),
        {EventGroupData(Named<EventeryGroupSettingId>("Eventery/EventGroups/Empire"))});
    player.ComeTo("EventGroup");
    player.Wait(0.5);
    player.TakePicture(file);
}

/// On the day on which nobody may go down.
void DrawClosedDungeon(const std::filesystem::path& file)
{
    Player player;
    // A Monday, unlike the Thursday of most other pictures here.
    player.Service<ITimeService>().SetServerTimeUtc({2027, 1, 4, 15, 20});
    player.HasWon(14);
    player.Wait(4);
    player.Service<ISceneryService>().Show(Named<ScenerySettingId>("Sceneries/Dungeon"));
    player.ComeTo("Dungeon");
    player.Wait(1);
    player.TakePicture(file);
}

/// The pause of a battle, with a blessing in force.
void DrawBlessings(const std::filesystem::path& file)
{
    StagePlayer player;
    player.Service<ITimeService>().SetServerTimeUtc({2027, 1, 7, 15, 20});
    player.HasWon(14); // the temple is open
    player.Wait(4);
    player.Begin();
    player.Wait(2);
    player.Tap("Pause");
    // Pause leads to a scenery with a name of its own. The list of blessings is opened from there.
    player.ComeTo("ExitGameplay");
    player.Wait(0.5);
    player.Tap("Blessing");
    player.Wait(1);
    player.TakePicture(file);
}

/// A blessing was lit this very moment.
void DrawAltar(const std::filesystem::path& file)
{
    Player player;
    player.HasWon(14);
    player.Wait(4);
    // Given before the temple is shown, so that the stardust is there when Light and Pay are
    // tapped.
    player.Service<IInventoryController>().ClaimReward(
        {{Named<ItemSettingsID>("Items/Currencies/Stardust"), 25}});
    player.Service<ISceneryService>().Show(Named<ScenerySettingId>("Sceneries/Temple"));
    player.ComeTo("Temple");
    player.Tap("Light");
    player.ComeTo("BuyProduct");
    player.Tap("Pay");
    player.ComeTo("Temple");
    // Kept this short to catch the page just after the blessing was lit. The other pictures wait
    // until things have settled.
    player.Wait(0.1);
    player.TakePicture(file);
}

/// What is told of a game that comes later.
void DrawDetail(const std::filesystem::path& file)
{
    Player player;
    player.Service<ITimeService>().SetServerTimeUtc({2027, 1, 7, 15, 20});
    player.HasWon(12);
    player.Wait(4);
    player.Service<ISceneryService>().Show(Named<ScenerySettingId>("Sceneries/Calendar"));
    player.ComeTo("Calendar");
    player.Wait(0.5);
    // Tapped by the label that the calendar shows, so this needs a date on which the calendar
    // lists that game.
    player.Tap("Harvest Wheel");
    player.ComeTo("EventDetail");
    player.Wait(0.5);
    player.TakePicture(file);
}

/// The arena without tickets, and what can be opened there.
void DrawArenaWays(const std::filesystem::path& file)
{
    Player player;
    player.Service<ITimeService>().SetServerTimeUtc({2027, 1, 7, 15, 20});
    player.HasWon(12);
    player.Wait(4);
    // Takes the tickets away, so that Fight leads to ArenaTickets further down and not into a
    // battle.
    player.Service<IInventoryController>().Consume(
        {{Named<ItemSettingsID>("Items/Currencies/Arena Ticket"), 5}});
    // League, leaderboard and arena each keep their own count, so all three are told. The trophies
    // have to be the same 130 in the first two.
    player.Service<LeaguesService>().AddTrophies(130);
    player.Service<LeaderboardsService>().AddBattle(
        Named<LeaderboardSettingId>("Gameplay/Leaderboards/Arena"), true, 130);
    player.Service<ArenaService>().CountBattle();
    // Puts the suffix between stem and extension: "ways.png" with "-climb" becomes
    // "ways-climb.png" in the same folder.
    const auto picture = [&](const char* what) {
        player.Wait(0.4);
        player.TakePicture(file.parent_path() / (file.stem().string() + what + ".png"));
    };
    player.Service<ISceneryService>().Show(Named<ScenerySettingId>("Sceneries/Leagues"));
    player.ComeTo("Leagues");
    // Taken before the second of rest, while the page has only just come.
    picture("-climb");
    player.Wait(1);
    player.Tap("Back");
    player.Service<ISceneryService>().Show(Named<ScenerySettingId>("Sceneries/Arena"));
    player.ComeTo("Arena");
    player.Wait(2);
    // Taken before the loop below taps any news away, so it shows what lies on top after two
    // seconds.
    player.TakePicture(file);
    while (player.Scenery() == "ArenaNews") {
        player.Tap("Continue");
        player.Wait(1);
    }
    player.Tap("Fight");
    player.ComeTo("ArenaTickets");
    picture("-tickets");
    player.Tap("Close");
    player.ComeTo("Arena");
    player.Wait(1);
    player.Tap("All spoils");
    player.ComeTo("ArenaSpoils");
    picture("-spoils");
    player.Tap("Close");
    // 31 days later in one step, so that the arena has news to tell when it is entered again.
    player.Service<ITimeService>().SetServerTimeUtc({2027, 2, 7, 15, 20});
    const auto items = SettingsManager::Get<ItemSettingsCollection>();
    player.Service<ArenaService>().AddPromotion(
        {{items->CoinID, 150}, {items->EnergyID, 5}, {Named<ItemSettingsID>("Items/Currencies/Gems"), 45},
            {Named<ItemSettingsID>("Items/Currencies/Stardust"), 14},
            {Named<ItemSettingsID>("Items/Currencies/Metal Dust"), 4},
            {Named<ItemSettingsID>("Items/Scrolls/Ring Scroll"), 3},
            {Named<ItemSettingsID>("Items/Chests/Royal Chest"), 1}});
    // The suffixes follow the order in which the news is expected. Which page is really there
    // isn't looked at, so a change of that order needs a change here.
    for (const char* news : {"-promoted", "-day", "-season", "-winner", "-new-season"}) {
        if (player.Scenery() != "ArenaNews") { // it comes when the player does
            // Closes everything above the hub but leaves the hub itself, from where the arena can
            // be entered once more. The call isn't waited for, which is why two seconds follow.
            eng::detach(player.Service<ISceneryService>().CloseUntil(
                Named<ScenerySettingId>("Sceneries/Hub"), ISceneryService::Included::No));
            player.Wait(2);
        }
        if (player.Scenery() == "Hub") {
            player.Service<ISceneryService>().Show(Named<ScenerySettingId>("Sceneries/Arena"));
            player.Wait(2);
        }
        // No more news, so the remaining names get no picture.
        if (player.Scenery() != "ArenaNews")
            return;
        picture(news);
        player.Tap("Continue");
        player.Wait(1);
    }
}

// Plays an event of the arena up to ten seconds into its battle. An event may open with a line-up
// or with a choice of cards, and both ways end in the same scenery.
void DrawBattle(const std::filesystem::path& file, const char* event)
{
    StagePlayer player;
    player.Service<ITimeService>().SetServerTimeUtc({2027, 1, 8, 15, 20}); // both arenas are open
    player.HasWon(12);
    player.Wait(4);
    eng::detach(player.Service<IEventeryService>().PlayBehaviour(
        Named<EventeryEventSettingId>(std::string("Eventery/Events/") + event)));
    // Waits for whichever comes first. The branch below then asks again which one it was.
    player.WaitUntil([&] { return player.Scenery() == "ArenaLineUp" || player.IsChoosing(); }, "cards");
    player.Wait(1);
    if (player.IsChoosing()) {
        player.ChooseCard();
    } else {
        // The line-up is seen on this way only, so it gets a picture of its own beside that of the
        // battle.
        player.TakePicture(file.parent_path() / (file.stem().string() + "-line-up.png"));
        player.Tap("Start");
    }
    player.ComeTo("Battle");
    player.Wait(10);
    // Choices that came up meanwhile would cover the battle. There may be several in a row, hence
    // the loop.
    while (player.IsChoosing()) // the wave has also brought more time
        player.TakeCard();
    player.TakePicture(file);
}

// Functions that take just a file stand here as they are. Those that also need a scenery or an
// event are wrapped, which lets one function serve several names.
const pictures::Moments All{
    {"events-arena-battle", [](auto& file) { DrawBattle(file, "Elements Arena"); }},
    {"events-arena-elite", [](auto& file) { DrawBattle(file, "Elite Arena"); }},
    {"events", [](auto& file) { Draw(file, "Events"); }},
    {"events-calendar", [](auto& file) { Draw(file, "Calendar"); }},
    {"events-temple-lit", DrawAltar},
    {"events-temple", [](auto& file) { Draw(file, "Temple"); }},
    {"events-arena", [](auto& file) { Draw(file, "Arena"); }},
    {"events-detail", DrawDetail},
    {"events-group", DrawGroup},
    {"events-dungeon-closed", DrawClosedDungeon},
    {"events-blessings", DrawBlessings},
    {"events-ways", DrawArenaWays},
    {"events-leagues", [](auto& file) { Draw(file, "Leagues"); }},
    {"events-board", [](auto& file) { Draw(file, "ArenaBoard"); }},
};

} // namespace
} // namespace Corvane
