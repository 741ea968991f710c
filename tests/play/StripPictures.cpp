/*
 * Plays to chosen moments of the game and films them into picture sheets, which the register at
 * the end lists by name. A drawing makes a Director, brings the game to its moment with taps,
 * waits or a fight, films rows and saves the sheet. The game moves on while it is filmed, so the
 * rows follow one another in game time. What happens in the plain waits between them isn't in the
 * pictures.
 */
#include "Pictures.h"
#include "abilities/bonus/BonusAbilityService.h"
#include "abilities/loot/ChestService.h"
#include "battle/agents/AgentService.h"
#include "battle/agents/enemies/EnemyBase.h"
#include "battle/run/StagePlayer.h"
#include "castle/campaign/StageSetting.h"
#include "castle/wall/WallSkinSetting.h"
#include "designer/Album.h"
#include "events/dungeon/DungeonEventBehaviour.h"
#include "events/eventery/EventeryService.h"
#include "inventory/IInventoryController.h"
#include "minigames/core/MiniGamesService.h"
#include "minigames/dice/MiniGameDiceBehaviour.h"
#include "minigames/orbs/MiniGameOrbBehaviour.h"
#include "quests/LevelUpInfo.h"
#include "ui/sceneries/ISceneryService.h"
#include "userdata/time/ITimeService.h"

namespace Corvane {
namespace {

/// Films moments of the game, frame beside frame: one row of the sheet each.
struct Director : StagePlayer {
    // Drawings that cut out a part of the window pass 2 here in place of 3. The album has the same
    // size as the phone's window.
    explicit Director(int smaller = 3)
        : StagePlayer(Phone{{540, 960}})
        , Pictures({540, 960}, smaller)
    {
    }
    void Film(double step)
    {
        // Twelve frames, so a step of 0.1 films 1.2 seconds. The album lets the game go on through
        // the Wait that it is handed.
        Pictures.Film(Frames * step, step, [this](double seconds) { Wait(seconds); });
    }
    void Look(eng::Int2 corner, eng::Int2 size) { Pictures.CutOut(corner, size); } // at a part of the window
    void TapAndFilm(const char* button, double step)
    {
        Tap(button);
        Film(step);
    }
    // Screens are answered before the moment is looked at, so a moment that is itself such a
    // screen may be gone by then.
    void FightUntil(const std::function<bool()>& moment)
    {
        WaitUntil(
            [&] {
                AnswerScreens();
                Aim();
                return moment();
            },
            "the moment", 600);
    }
    /// Whoever comes falls at once.
    void WinUntil(const std::function<bool()>& moment)
    {
        WaitUntil(
            [&] {
                if (IsChoosing())
                    TakeCard();
                // Without a battle there is no run and nobody to fell, and the wait simply goes
                // on. So the moment may lie in a later battle or in a scenery after it.
                if (FindRun())
                    for (const eng::Handle<EnemyBase>& enemy : InBattle<AgentService>().ActiveEnemies())
                        Kill(*enemy);
                return moment();
            },
            "the moment", 900);
    }
    static void Kill(EnemyBase& enemy)
    {
        // Takes a million health by way of the enemy's agent instead of removing him, which leaves
        // a fall to film.
        enemy.AttackActionAgent().DirectResourceEffect(
            Named<ResourceGroupId>("AttributeSystem/Common#Health"), -1e6);
    }
    /// One of the fair's, with tickets for a while.
    BaseMiniGameBehaviour& OpenGame(const char* event, const char* scenery)
    {
        ComeTo("Hub");
        const auto id = Named<EventeryEventSettingId>("Eventery/Events/" + std::string(event));
        Service<EventeryService>().StartEvent(
            id, Service<ITimeService>().GetTime(id->TimeType) + eng::TimeSpan::ofHours(62));
        auto& game = *Service<MiniGamesService>().Find<BaseMiniGameBehaviour>(id);
        Service<IInventoryController>().ClaimReward({{game.BaseSettings().m_CurrencySettingId, 38}});
        // Opening isn't awaited here; ComeTo waits for the scenery instead.
        eng::detach(Service<MiniGamesService>().Open(id));
        ComeTo(scenery);
        Wait(2);
        return game;
    }
    // Closes just the scenery on top, here that of the fair's game. The next OpenGame goes to the
    // Hub by itself.
    void CloseGame() { eng::detach(Service<ISceneryService>().CloseTopScenery()); }

    // SaveSheet gets the same number, so that one Film fills one row.
    static constexpr int Frames = 12;
    Album Pictures;
};

/// From the tap to the first ones who fall, for somebody new.
void DrawStart(const std::filesystem::path& file)
{
    Director player;
    player.ComeTo("Hub");
    player.TapAndFilm("Battle", 0.4);
    // With the row of the tap this makes four rows, or 19.2 seconds.
    for (int row = 0; row < 3; ++row)
        player.Film(0.4);
    player.Pictures.SaveSheet(file, Director::Frames);
}

/// The kill that earns a card, the cards, the one that is taken, and who comes with it.
void DrawChoice(const std::filesystem::path& file)
{
    Director player;
    player.OfferFirst({"Archer"});
    player.Begin();
    auto& cards = player.InBattle<BonusAbilityService>();
    // Waits for the service's word and not for the cards on the screen: FightUntil answers screens
    // and might deal with the cards before they are filmed.
    player.FightUntil([&] { return cards.ShouldSwitchToRollState(); });
    player.Film(0.04);
    player.Film(0.1);
    player.Tap("Offered card");
    player.Wait(0.5);
    player.TapAndFilm("Take", 0.06);
    player.Film(0.06);
    player.Film(0.06);
    player.Pictures.SaveSheet(file, Director::Frames);
}

void DrawDefeat(const std::filesystem::path& file)
{
    Director player;
    player.Begin();
    player.FightUntil([&] { return player.Run().GetWaveNumber() == 2; });
    // The shares add up to 1.1: the first three take 0.8 of the wall, and the fourth is more than
    // what is left.
    for (const double share : {0.3, 0.2, 0.3, 0.3}) {
        player.HurtWall(share);
        player.Film(0.1);
    }
    player.Film(0.1);
    player.Pictures.SaveSheet(file, Director::Frames);
}

/// Who comes with a card, and how all stand and fall on the wall.
void DrawWall(const std::filesystem::path& file)
{
    Director player(2);
    player.Look({0, 640}, {540, 240});
    player.OfferFirst({"Archer", "Priest", "Mage"});
    player.Begin();
    for (int choice = 0; choice < 2; ++choice) {
        // Not FightUntil, which answers screens by itself: this aims and leaves the choice to
        // ChooseCard. The comma makes IsChoosing the result.
        player.WaitUntil([&] { return player.Aim(), player.IsChoosing(); }, "the cards", 600);
        player.ChooseCard();
        player.Film(0.04);
        player.Film(0.04);
    }
    player.Film(0.1);
    // Of a whole wall, 0.9 leaves a tenth standing. The 0.2 after the pause is more than that, so
    // the last row shows the fall.
    player.HurtWall(0.9);
    player.Wait(1.5);
    player.HurtWall(0.2);
    player.Film(0.1);
    player.Pictures.SaveSheet(file, Director::Frames);
}

void DrawCastle(const std::filesystem::path& file)
{
    Director player(2);
    player.Look({0, 80}, {540, 440});
    player.ComeTo("Hub");
    player.Film(0.2);
    player.Pictures.SaveSheet(file, Director::Frames);
}

void DrawVictory(const std::filesystem::path& file)
{
    Director player;
    player.Begin();
    player.FightUntil([&] { return player.Run().GetEnemiesLeft() == 0; });
    for (int row = 0; row < 4; ++row)
        player.Film(0.1);
    player.Pictures.SaveSheet(file, Director::Frames);
}

/// From his announcement to what his fall brings.
void DrawBoss(const std::filesystem::path& file)
{
    Director player;
    player.Stage = StageNamed("10 Raiders Camp");
    // This much more health helps the wall to stand while the boss walks in.
    Change(Named<WallSkinSettingsId>("Castle Wall/Wall/Wall Skins/Stone"))
        .AttributeData.Attributes.push_back(
            {Named<AttributeSettingId>("AttributeSystem/Attributes/Max Health"), 100'000});
    auto& waves = Change(player.Stage->SpawnPreset).Waves;
    // A copy, since resize destroys the wave that it comes from. The stage needs at least seven
    // waves for this, the seventh with a block in it.
    const EnemyWaveBlockParallel boss = waves[6].Blocks.back();
    waves.resize(2);
    waves.front().SpawnTime = 1;
    // The first wave is reduced to the boss's block, so that the first active enemy below is him.
    waves.front().Blocks = {boss};
    player.Begin();
    player.Film(0.5);
    player.Film(0.5);
    player.Film(0.12);
    // He has to be on the field by now, 13.44 seconds of film after Begin. The reference is used
    // up to Kill, so he must live through the fight until then.
    EnemyBase& warlord = *player.InBattle<AgentService>().ActiveEnemies().front();
    constexpr float MidField = 26;
    player.FightUntil([&] { return warlord.GetPosition().z < MidField; });
    player.Film(0.2);
    Director::Kill(warlord);
    player.Film(0.08);
    player.Film(0.08);
    player.Film(0.08);
    player.Pictures.SaveSheet(file, Director::Frames);
}

void DrawPages(const std::filesystem::path& file)
{
    Director player;
    player.ComeTo("Hub");
    // The order is a path: Back leaves what Castle opened, and Close what Options opened. The wait
    // lets one change end before the next tap.
    for (const char* button : {"Castle", "Back", "Options", "Close", "Tabs > Cards", "Tabs > Home"}) {
        player.TapAndFilm(button, 0.04);
        player.Wait(1);
    }
    player.Pictures.SaveSheet(file, Director::Frames);
}

void DrawGames(const std::filesystem::path& file)
{
    struct Game {
        const char *Event, *Scenery, *Button;
    };
    constexpr Game Games[] = {{"Dice Feast", "DiceGame", "Throw"}, {"Lantern Night", "LanternGame", "Light"},
        {"Harvest Wheel", "WheelGame", "Spin"}, {"Buried Cards", "CardGame", "Card 2"}};
    Director player;
    for (const Game& game : Games) {
        player.OpenGame(game.Event, game.Scenery);
        player.TapAndFilm(game.Button, 0.1);
        player.Film(0.1);
        player.Film(0.1);
        player.CloseGame();
    }
    player.Pictures.SaveSheet(file, Director::Frames);
}

/// What the golden one of the holidays' lanterns sets off.
void DrawGolden(const std::filesystem::path& file, const char* event, const char* scenery)
{
    Director player;
    // The cast throws if the event's game is of another kind.
    const auto& game = dynamic_cast<MiniGameOrbBehaviour&>(player.OpenGame(event, scenery));
    const int wins = game.GetProgress();
    // The loop ends right after the tap that changes the progress, without another wait, so the
    // film starts at that tap.
    for (player.Tap("Light"); game.GetProgress() == wins; player.Tap("Light"))
        player.Wait(3);
    for (int row = 0; row < 4; ++row)
        player.Film(0.15);
    player.Pictures.SaveSheet(file, Director::Frames);
}

/// The game that a tile of the Dice Feast opens.
void DrawBonus(const std::filesystem::path& file, EDiceGameTileType type)
{
    Director player;
    auto& game = dynamic_cast<MiniGameDiceBehaviour&>(player.OpenGame("Dice Feast", "DiceGame"));
    const auto& tiles = game.Setting().m_TileSetup;
    const auto tile = std::ranges::find(tiles, type, &MiniGameDiceTileSetup::m_TileType);
    // The first number is the tile's place in the list: a tile at index 7 gives 7 steps. The type
    // has to be among the tiles, or this would be their count.
    const int steps = static_cast<int>(tile - tiles.begin());
    game.Data().m_Numbers = {steps, 2, 1, 5};
    player.Tap("Rules");
    player.Wait(1);
    player.Tap("All right");
    player.WaitUntil([&] { return player.Sees("Spin"); }, "the bonus");
    player.Wait(1);
    player.TapAndFilm("Spin", 0.1);
    for (int row = 0; row < 3; ++row)
        player.Film(0.1);
    player.Pictures.SaveSheet(file, Director::Frames);
}

/// Into the depths, and from one floor to the next.
void DrawDungeon(const std::filesystem::path& file)
{
    Director player;
    // The date is set before the wins and the wait, so that the events that begin are those of
    // this day.
    player.Service<ITimeService>().SetServerTimeUtc({2027, 1, 7, 15, 20});
    player.HasWon(16);
    player.Wait(4); // events begin
    const auto& dungeon = *player.Service<IEventeryService>().GetBehaviour<DungeonEventBehaviour>(
        Named<EventeryEventSettingId>("Eventery/Events/Hollow Depths"));
    eng::detach(player.Service<IEventeryService>().PlayBehaviour(dungeon.EventId()));
    player.Film(0.2);
    player.Film(0.2);
    // Noted before the fight, so the wait ends at the next floor whatever number this one has.
    const int floor = dungeon.GetFloorNumber();
    player.WinUntil([&] { return dungeon.GetFloorNumber() > floor; });
    player.Film(0.1);
    player.Film(0.1);
    player.Pictures.SaveSheet(file, Director::Frames);
}

void DrawArena(const std::filesystem::path& file)
{
    Director player;
    player.HasWon(12);
    player.Wait(4); // events begin
    player.ComeTo("ActUnlocked");
    player.Tap("Later");
    player.ComeTo("Hub");
    player.Tap("Events");
    player.Wait(1);
    player.TapAndFilm("Fight", 0.06);
    player.ComeTo("Arena");
    player.Wait(1);
    // A second button of the same name, this one in the Arena. The ComeTo before it keeps the tap
    // from landing on the page of events.
    player.TapAndFilm("Fight", 0.06);
    player.ComeTo("ArenaLineUp");
    player.Wait(1);
    player.TapAndFilm("Start", 0.1);
    player.Film(0.1);
    player.Film(0.1);
    player.WinUntil([&] { return player.Scenery() == "ArenaWin"; });
    for (int row = 0; row < 3; ++row)
        player.Film(0.1);
    player.Pictures.SaveSheet(file, Director::Frames);
}

/// What was in chests, and what a new level brings.
void DrawPrizes(const std::filesystem::path& file)
{
    Director player;
    player.ComeTo("Hub");
    // Held and not awaited, since the taps below are what brings its screens further.
    const eng::Task<RewardInfo> opened = player.Service<ChestService>().CollectRewardAndShow(
        Named<ChestSettingId>("Items/Chests/Golden Chest"), ChestService::Nested::Open, {});
    player.ComeTo("Reward");
    player.Wait(1);
    player.TapAndFilm("Go on", 0.1);
    player.Film(0.1);
    player.Film(0.1);
    player.TakeRewards();
    player.ComeTo("Hub");
    const auto level = Named<ScenerySettingId>("Sceneries/LevelUp");
    RewardInfo reward;
    for (const char* item : {"Coins", "Gems"})
        reward.Rewards.push_back({Named<ItemSettingsID>("Items/Currencies/" + std::string(item)), 50});
    // Nobody has earned this level: the scenery is shown directly, with made-up values.
    LevelUpInfo info;
    info.LevelToAnnounce = 3;
    player.Service<ISceneryService>().Show(level, {info, reward});
    player.Film(0.06);
    player.Pictures.SaveSheet(file, Director::Frames);
}

// Building this object registers the drawings, so nothing here has to call it. The lambdas supply
// the further arguments of drawings that need more than the file.
const pictures::Register All{{"strip-start", DrawStart}, {"strip-choice", DrawChoice},
    {"strip-defeat", DrawDefeat}, {"strip-victory", DrawVictory}, {"strip-wall", DrawWall},
    {"strip-castle", DrawCastle}, {"strip-boss", DrawBoss}, {"strip-pages", DrawPages},
    {"strip-games", DrawGames},
    {"strip-dragon", [](auto& file) { DrawGolden(file, "Night of Masks", "DragonGame"); }},
    {"strip-fireworks", [](auto& file) { DrawGolden(file, "Midsummer", "FireworksGame"); }},
    {"strip-dice-wheel", [](auto& file) { DrawBonus(file, EDiceGameTileType::Wheel); }},
    {"strip-dice-slot", [](auto& file) { DrawBonus(file, EDiceGameTileType::Slot); }},
    {"strip-dice-roulette", [](auto& file) { DrawBonus(file, EDiceGameTileType::Roulette); }},
    {"strip-dungeon", DrawDungeon}, {"strip-arena", DrawArena}, {"strip-prizes", DrawPrizes}};

} // namespace
} // namespace Corvane
