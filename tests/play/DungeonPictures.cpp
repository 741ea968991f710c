#include "Pictures.h"
#include "battle/run/StagePlayer.h"
#include "castle/wall/WallSkinSetting.h"
#include "events/IEventeryService.h"
#include "events/dungeon/DungeonEventBehaviour.h"
#include "inventory/IInventoryController.h"
#include "play/EasyDungeon.h"
#include "ui/sceneries/ISceneryService.h"
#include "userdata/time/ITimeService.h"

namespace Corvane {
namespace {

/// Somebody who has come far enough for dungeons, on a Thursday, and to their twelfth floor.
struct Climber : StagePlayer {
    Climber()
    {
        Service<ITimeService>().SetServerTimeUtc({2027, 1, 7, 15, 20});
        HasWon(16);
        Wait(4); // events begin
        for (int i = 0; i < 12; ++i)
            Dungeon().Data().WinFloor();
    }
    DungeonEventBehaviour& Dungeon() const
    {
        return *Service<IEventeryService>().GetBehaviour<DungeonEventBehaviour>(
            Named<EventeryEventSettingId>("Eventery/Events/Hollow Depths"));
    }
    void Show(const char* scenery)
    {
        Service<ISceneryService>().Show(Named<ScenerySettingId>(std::string("Sceneries/") + scenery));
        WaitUntil([&] { return Service<ISceneryService>().IsTopSceneryReady(); }, "the scenery");
        Wait(1);
    }
};

void Draw(const std::filesystem::path& file, const char* scenery)
{
    Climber player;
    player.Show(scenery);
    player.TakePicture(file);
}

void DrawRules(const std::filesystem::path& file)
{
    Climber player;
    player.Show("Dungeon");
    player.Tap("Rules");
    player.Wait(1);
    player.TakePicture(file);
}

void DrawBattle(const std::filesystem::path& file, int floorsBefore)
{
    Climber player;
    auto& wall
        = Change(Named<WallSkinSettingsId>("Castle Wall/Wall/Wall Skins/Stone")).AttributeData.Attributes;
    wall.push_back({Named<AttributeSettingId>("AttributeSystem/Attributes/Max Health"), 100'000});
    eng::detach(player.Service<IEventeryService>().PlayBehaviour(player.Dungeon().EventId()));
    const int goal = player.Dungeon().GetFloorNumber() + floorsBefore;
    const auto play = [&] {
        if (player.IsChoosing())
            player.TakeCard();
        if (player.FindRun())
            player.Aim();
    };
    const auto waitForWave = [&](int wave) {
        player.WaitUntil(
            [&] {
                play();
                return player.Scenery() == "Battle" && player.Dungeon().GetFloorNumber() == goal
                    && player.FindRun() && player.Run().GetWaveNumber() == wave;
            },
            "the floor", 3000);
    };
    waitForWave(1);
    waitForWave(5);
    const double end = eng::gameTime() + 7; // the boss has been announced
    player.WaitUntil([&] { return play(), eng::gameTime() >= end; }, "the moment", 600);
    player.TakePicture(file);
}

void DrawCards(const std::filesystem::path& file)
{
    Climber player;
    player.Show("Dungeon");
    player.Tap("Enter");
    player.ComeTo("CardChoice");
    player.Wait(1);
    player.TakePicture(file);
}

/// After the last floor, or the first one.
void DrawResult(const std::filesystem::path& file, bool win)
{
    Climber player;
    EasyDungeon::Make();
    player.Show("Dungeon");
    player.Tap("Enter");
    player.WaitUntil(
        [&] {
            if (player.IsChoosing())
                player.TakeCard();
            if (!win && player.FindRun() && player.Dungeon().GetFloorNumber() == 14)
                player.Run().LeaveGameplay();
            return player.Scenery() == (win ? "DungeonWin" : "Lose");
        },
        "the result", 600);
    player.Wait(4);
    player.TakePicture(file);
}

/// Without tickets on Thursday, or before it opens on Tuesday.
void DrawWaiting(const std::filesystem::path& file, eng::DateTime now)
{
    Climber player;
    const auto& ticket = player.Dungeon().Setting().Ticket;
    player.Service<IInventoryController>().Consume({{ticket.Sid, 3}});
    player.Service<ITimeService>().SetServerTimeUtc(now);
    player.Wait(3);
    player.Show("Dungeon");
    player.TakePicture(file);
}

const pictures::Moments All{
    {"dungeon", [](auto& file) { Draw(file, "Dungeon"); }},
    {"dungeon-no-ticket", [](auto& file) { DrawWaiting(file, {2027, 1, 7, 15, 21}); }},
    {"dungeon-closed", [](auto& file) { DrawWaiting(file, {2027, 1, 11, 15, 20}); }},
    {"dungeon-rules", DrawRules},
    {"dungeon-events", [](auto& file) { Draw(file, "Events"); }},
    {"dungeon-cards", [](auto& file) { DrawCards(file); }},
    {"dungeon-battle", [](auto& file) { DrawBattle(file, 0); }},
    {"dungeon-battle-blue", [](auto& file) { DrawBattle(file, 1); }},
    {"dungeon-boss", [](auto& file) { DrawBattle(file, 2); }},
    {"dungeon-won", [](auto& file) { DrawResult(file, true); }},
    {"dungeon-lost", [](auto& file) { DrawResult(file, false); }},
};

} // namespace
} // namespace Corvane
