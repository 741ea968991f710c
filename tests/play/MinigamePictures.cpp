#include "Pictures.h"
#include "events/eventery/EventeryService.h"
#include "inventory/IInventoryController.h"
#include "minigames/core/MiniGamesService.h"
#include "minigames/dice/MiniGameDiceBehaviour.h"
#include "minigames/orbs/MiniGameOrbBehaviour.h"
#include "offers/special/SpecialOfferService.h"
#include "play/Player.h"
#include "ui/sceneries/ISceneryService.h"
#include "userdata/time/ITimeService.h"

namespace Corvane {
namespace {

/// Somebody in whose hub a game of the fair runs.
struct Visitor : Player {
    explicit Visitor(const std::string& event)
    {
        const auto id = Named<EventeryEventSettingId>("Eventery/Events/" + event);
        Service<EventeryService>().StartEvent(
            id, Service<ITimeService>().GetTime(id->TimeType) + eng::TimeSpan::ofHours(62));
        auto& game = *Service<MiniGamesService>().Find<BaseMiniGameBehaviour>(id);
        Service<IInventoryController>().ClaimReward({{game.BaseSettings().m_CurrencySettingId, 38}});
        game.BaseData().AddBigRewardProgress(3);
        Service<EventeryService>().Changed.tell();
        eng::sharedRandom().seed(4);
        Wait(2); // its quests come, and its guest
    }
    Visitor(const std::string& event, const char* scenery)
        : Visitor(event)
    {
        eng::detach(
            Service<MiniGamesService>().Open(Named<EventeryEventSettingId>("Eventery/Events/" + event)));
        ComeTo(scenery);
    }
};

/// Taps one after the other, with seconds to wait after each.
struct Step {
    const char* Tap;
    double Wait;
};

void Draw(const std::string& event, const char* scenery, std::initializer_list<Step> steps,
    const std::filesystem::path& file)
{
    Visitor visitor(event, scenery);
    if (steps.size() > 0)
        visitor.Wait(2); // until all lies there
    for (const Step& step : steps) {
        visitor.Tap(step.Tap);
        visitor.Wait(step.Wait);
    }
    visitor.TakePicture(file);
}

/// The games within the Dice Feast, by the tile that opens them.
void DrawBonus(EDiceGameTileType type, const char* scenery, const std::filesystem::path& file)
{
    Visitor visitor("Dice Feast", "DiceGame");
    auto& game = *visitor.Service<MiniGamesService>().Find<MiniGameDiceBehaviour>({});
    const auto& tiles = game.Setting().m_TileSetup;
    const auto tile = std::ranges::find(tiles, type, &MiniGameDiceTileSetup::m_TileType);
    game.Data().m_Numbers = {static_cast<int>(tile - tiles.begin()), 2, 1, 5};
    visitor.Tap("Rules");
    visitor.Wait(1);
    visitor.Tap("All right");
    visitor.ComeTo(scenery);
    visitor.TakePicture(file);
    visitor.Tap("Spin");
    visitor.WaitUntil([&] { return visitor.Sees("won"); }, "the prize");
    visitor.TakePicture(file.parent_path() / (file.stem().string() + "-won.png"));
}

void DrawHub(const char* event, const std::filesystem::path& file)
{
    Visitor(event).TakePicture(file);
}

/// The last prize of a festival, from the hub on.
void DrawFestival(const std::filesystem::path& file)
{
    Player player;
    player.HasWon(9);
    player.Service<ITimeService>().SetServerTimeUtc({2027, 12, 21, 12});
    player.Wait(4);
    const auto picture = [&](const char* what) {
        player.TakePicture(file.parent_path() / (file.stem().string() + what + ".png"));
    };
    picture("-hub");
    player.Tap("Festival");
    player.ComeTo("WinterWheelGame");
    player.Wait(1);
    player.TakePicture(file);
    player.Tap("Chest 5");
    player.ComeTo("CastleSkins");
    player.Wait(2);
    picture("-castle");
}

/// The luck of the holidays: some moments of the first golden lantern.
void DrawGolden(const std::string& event, const char* scenery, const std::filesystem::path& file)
{
    Visitor visitor(event, scenery);
    visitor.TakePicture(file);
    auto& game = *visitor.Service<MiniGamesService>().Find<MiniGameOrbBehaviour>({});
    const int wins = game.GetProgress();
    for (visitor.Tap("Light"); game.GetProgress() == wins; visitor.Tap("Light"))
        visitor.Wait(3);
    for (int moment = 0; moment < 8; ++moment) {
        visitor.Wait(0.8);
        visitor.TakePicture(
            file.parent_path() / (file.stem().string() + "-won" + std::to_string(moment) + ".png"));
    }
}

/// With its offer.
void DrawFeast(const std::filesystem::path& file)
{
    Visitor visitor("Dice Feast", "DiceGame");
    visitor.Service<SpecialOfferService>().StartNewOfferNow(
        Named<SpecialOfferSettingID>("SpecialOffer/Full Oven"));
    visitor.Wait(0.5);
    visitor.TakePicture(file);
    visitor.Tap("Full Oven");
    visitor.ComeTo("Offer");
    visitor.Wait(1);
    visitor.TakePicture(file.parent_path() / (file.stem().string() + "-offer.png"));
}

void DrawAgainAndAgain(const std::filesystem::path& file)
{
    Visitor visitor("Dice Feast", "DiceGame");
    visitor.Hold(visitor.PixelOf("Throw"));
    visitor.Wait(1.2);
    visitor.LetGo();
    visitor.TakePicture(file);
}

void DrawLeftovers(const std::filesystem::path& file)
{
    Player player;
    player.Service<IInventoryController>().ClaimReward(
        {{Named<ItemSettingsID>("Items/Currencies/Rockets"), 55}});
    player.Tap("Options");
    player.ComeTo("Options");
    player.Tap("Close");
    player.ComeTo("MiniGameLeftovers");
    player.Wait(2);
    player.TakePicture(file);
}

void DrawHolidayStart(const std::filesystem::path& file)
{
    Visitor visitor("Night of Masks");
    visitor.Service<ISceneryService>().Show(Named<ScenerySettingId>("Sceneries/HolidayStart"));
    visitor.Wait(2);
    visitor.TakePicture(file);
}

/// What somebody meets who has just come far enough.
void DrawFirstVisit(const std::filesystem::path& file)
{
    Player player;
    player.HasWon(9);
    player.Wait(3);
    player.TakePicture(file);
    player.Tap("Minigame");
    player.Wait(3);
    player.TakePicture(file.parent_path() / (file.stem().string() + "-game.png"));
}

/// And what he has looked forward to.
void DrawLocked(const std::filesystem::path& file)
{
    Player player;
    player.HasWon(6);
    player.Wait(3);
    player.Tap("Minigame");
    player.Wait(1);
    player.TakePicture(file);
}

// clang-format off
const pictures::Moments All{
    {"game-first", DrawFirstVisit},
    {"game-locked", DrawLocked},
    {"game-festival", DrawFestival},
    {"game-hub-wheel", [](const auto& file) { DrawHub("Harvest Wheel", file); }},
    {"game-hub-dice", [](const auto& file) { DrawHub("Dice Feast", file); }},
    {"game-hub-lanterns", [](const auto& file) { DrawHub("Lantern Night", file); }},
    {"game-hub-cards", [](const auto& file) { DrawHub("Buried Cards", file); }},
    {"game-wheel", [](const auto& file) { Draw("Harvest Wheel", "WheelGame", {}, file); }},
    {"game-wheel-spins", [](const auto& file) { Draw("Harvest Wheel", "WheelGame", {{"Spin", 3.2}}, file); }},
    {"game-lanterns", [](const auto& file) { Draw("Lantern Night", "LanternGame", {}, file); }},
    {"game-lanterns-light", [](const auto& file) { Draw("Lantern Night", "LanternGame", {{"Light", 4}, {"Light", 0.75}}, file); }},
    {"game-hub-dragon", [](const auto& file) { DrawHub("Night of Masks", file); }},
    {"game-hub-fireworks", [](const auto& file) { DrawHub("Midsummer", file); }},
    {"game-dragon", [](const auto& file) { DrawGolden("Night of Masks", "DragonGame", file); }},
    {"game-fireworks", [](const auto& file) { DrawGolden("Midsummer", "FireworksGame", file); }},
    {"game-holiday-start", DrawHolidayStart},
    {"game-leftovers", DrawLeftovers},
    {"game-cards", [](const auto& file) { Draw("Buried Cards", "CardGame", {}, file); }},
    {"game-cards-turned", [](const auto& file) { Draw("Buried Cards", "CardGame", {{"Card 2", 2}, {"Card 8", 2}}, file); }},
    {"game-dice", DrawFeast},
    {"game-dice-thrown", [](const auto& file) { Draw("Dice Feast", "DiceGame", {{"Bet", 0.5}, {"Throw", 2.2}}, file); }},
    {"game-dice-again", DrawAgainAndAgain},
    {"game-dice-rules", [](const auto& file) { Draw("Dice Feast", "DiceGame", {{"Rules", 1}}, file); }},
    {"game-market", [](const auto& file) { Draw("Harvest Wheel", "WheelGame", {{"More tickets", 4}}, file); }},
    {"game-swap", [](const auto& file) { Draw("Dice Feast", "DiceGame", {{"Swap", 1}}, file); }},
    {"game-quests", [](const auto& file) { Draw("Harvest Wheel", "WheelGame", {{"Quests", 1}}, file); }},
    {"game-prizes", [](const auto& file) { Draw("Harvest Wheel", "WheelGame", {{"All prizes", 1}}, file); }},
    {"game-prizes-festival", [](const auto& file) { Draw("Midwinter", "WinterWheelGame", {{"All prizes", 1}}, file); }},
    {"game-dice-walk", [](const auto& file) { Draw("Dice Feast", "DiceGame", {{"Throw", 1.25}}, file); }},
    {"game-cards-won", [](const auto& file) { Draw("Buried Cards", "CardGame", {{"Card 2", 1}}, file); }},
    {"game-rules", [](const auto& file) { Draw("Harvest Wheel", "WheelGame", {{"Rules", 1}}, file); }},
    {"game-bonus-wheel", [](const auto& file) { DrawBonus(EDiceGameTileType::Wheel, "DiceWheel", file); }},
    {"game-bonus-slot", [](const auto& file) { DrawBonus(EDiceGameTileType::Slot, "DiceSlot", file); }},
    {"game-bonus-roulette", [](const auto& file) { DrawBonus(EDiceGameTileType::Roulette, "DiceRoulette", file); }},
};
// clang-format on

} // namespace
} // namespace Corvane
